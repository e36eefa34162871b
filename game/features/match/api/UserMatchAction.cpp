/*
 * Describes the players' actions to the type system and names the concrete kinds as variants of
 * UserMatchAction. Each level adds its own field to those of its base: the ids and times, then
 * stageIndex, then shotIndex, then shotStats.
 */
#include "game/features/match/api/UserMatchAction.h"

#include "engine/types/TypeDescription.h"
#include "game/features/match/api/UserShotTakenAction.h"

void UserMatchAction::describe(TypeDescription<UserMatchAction>& type) {
    using Record = UserMatchAction;
    // The constructors set only the two ids, so an action made by the client leaves both times
    // empty.
    type.field("matchId", &Record::matchId)
        .field("userId", &Record::userId)
        .field("createdTime", &Record::createdTime)
        .field("processedTime", &Record::processedTime);
}

void UserMatchStageAction::describe(TypeDescription<UserMatchStageAction>& type) {
    type.base<UserMatchAction>().field("stageIndex", &UserMatchStageAction::stageIndex);
}

void UserShotAction::describe(TypeDescription<UserShotAction>& type) {
    type.base<UserMatchStageAction>().field("shotIndex", &UserShotAction::shotIndex);
}

void UserHoleReadyAction::describe(TypeDescription<UserHoleReadyAction>& type) {
    // Adds no field of its own: the variant's name is what tells it from other stage actions.
    type.base<UserMatchStageAction>().variantOf<UserMatchAction>("UserHoleReadyAction");
}

void UserShotReadyAction::describe(TypeDescription<UserShotReadyAction>& type) {
    type.base<UserShotAction>().variantOf<UserMatchAction>("UserShotReadyAction");
}

void UserForfeitMatchAction::describe(TypeDescription<UserForfeitMatchAction>& type) {
    type.variantOf<UserMatchAction>("UserForfeitMatchAction");
}

// Pure in the header, yet each derived destructor calls it, so it needs this body.
UserMatchAction::~UserMatchAction() = default;

void UserShotTakenAction::describe(TypeDescription<UserShotTakenAction>& type) {
    type.base<UserShotAction>().field("shotStats", &UserShotTakenAction::shotStats);
}

void UserShotTakenAction::ShotStats::describe(TypeDescription<ShotStats>& type) {
    // The first seven are counts that start at 0, the other five are flags that start at false.
    type.field("ballsPocketed", &ShotStats::ballsPocketed)
        .field("stripesPocketed", &ShotStats::stripesPocketed)
        .field("solidsPocketed", &ShotStats::solidsPocketed)
        .field("bankShots", &ShotStats::bankShots)
        .field("comboShots", &ShotStats::comboShots)
        .field("kickShots", &ShotStats::kickShots)
        .field("caromShots", &ShotStats::caromShots)
        .field("scratched", &ShotStats::scratched)
        .field("fouled", &ShotStats::fouled)
        .field("isBreak", &ShotStats::isBreak)
        .field("sunk8Ball", &ShotStats::sunk8Ball)
        .field("isKrellShot", &ShotStats::isKrellShot);
}
