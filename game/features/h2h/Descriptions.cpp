/*
 * Describes the result of a shot, the state of a table bonus and the statistics of a shot by
 * pairing names with values and members. The names are plain strings beside the C++ identifiers,
 * so renaming a member doesn't change the name that data is stored under.
 */
#include "engine/base/TypeDescription.h"
#include "game/features/h2h/H2HShotResult.h"
#include "game/features/h2h/TableBonusesManager.h"
#include "game/features/h2h/UserShotTakenAction.h"

void describe(EnumDescription<H2HShotResult>& type) {
    using enum H2HShotResult;
    // A result added to the enum needs a line here too, or it has no name.
    type.value("CONTINUE_TURN", CONTINUE_TURN)
        .value("END_TURN", END_TURN)
        .value("END_TURN_BALL_IN_HAND", END_TURN_BALL_IN_HAND)
        .value("WIN_GAME", WIN_GAME)
        .value("LOSE_GAME", LOSE_GAME)
        .value("OBJECTIVE_COMPLETE", OBJECTIVE_COMPLETE);
}

void TableBonusesManager::BonusState::describe(TypeDescription<BonusState>& type) {
    type.field("isEnabled", &BonusState::isEnabled);
}

// The counts and the yes-or-no facts of one shot lie side by side in a single flat record.
void UserShotTakenAction::ShotStats::describe(TypeDescription<ShotStats>& type) {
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
