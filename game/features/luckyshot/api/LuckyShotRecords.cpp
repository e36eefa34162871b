// The lucky shot's event and prizes, and the player's shots.
#include "engine/types/TypeDescription.h"
#include "game/features/luckyshot/api/LuckyShotData.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"

// Maps each data name to a member. ringRadiusSizes and ballGroup sit beside the difficulty level
// that setRewardItems compares with each prize.
void LuckyShotConfig::describe(TypeDescription<LuckyShotConfig>& type) {
    using Record = LuckyShotConfig;
    type.field("id", &Record::id)
        .field("sequenceNumber", &Record::sequenceNumber)
        .field("difficultyLevel", &Record::difficultyLevel)
        .field("ballGroup", &Record::ballGroup)
        .field("ringRadiusSizes", &Record::ringRadiusSizes);
}

// The config is nested under its own name, while maxTargetRings and layout stay beside it at the
// top level.
void LuckyShotData::describe(TypeDescription<LuckyShotData>& type) {
    type.field("config", &LuckyShotData::config)
        .field("maxTargetRings", &LuckyShotData::maxTargetRings)
        .field("layout", &LuckyShotData::layout);
}

// prizeNoteId is not listed because it is derived: instanceId "run7" with shotsTaken 3 gives
// "run7.3". A change to either field therefore changes which note is cleared.
void LuckyShotUserData::describe(TypeDescription<LuckyShotUserData>& type) {
    using Record = LuckyShotUserData;
    type.field("eventId", &Record::eventId)
        .field("instanceId", &Record::instanceId)
        .field("freeShotsRemaining", &Record::freeShotsRemaining)
        .field("paidShotsRemaining", &Record::paidShotsRemaining)
        .field("sequenceNumber", &Record::sequenceNumber)
        .field("eventEndTime", &Record::eventEndTime)
        .field("cooldownEndTime", &Record::cooldownEndTime)
        .field("shotsTaken", &Record::shotsTaken)
        .field("targetIndexesAchieved", &Record::targetIndexesAchieved)
        .field("isInActiveSession", &Record::isInActiveSession);
}

void describe(EnumDescription<LuckyShotType>& type) {
    using enum LuckyShotType;
    // Within this body free means the enumerator and hides the C library's function of the same
    // name.
    type.value("free", free).value("paid", paid);
}

// Difficulty level, ring index and shot type together select a prize in the modal, so a definition
// that lacks one of them falls back to level 0, ring 0 or free.
void LuckyShotRewardItemDefn::describe(TypeDescription<LuckyShotRewardItemDefn>& type) {
    using Record = LuckyShotRewardItemDefn;
    type.field("id", &Record::id)
        .field("difficultyLevel", &Record::difficultyLevel)
        .field("ringIndex", &Record::ringIndex)
        .field("shotType", &Record::shotType)
        .field("reward", &Record::reward)
        .field("rewardIds", &Record::rewardIds);
}

// The ring index decides whether there is anything to collect: 0 is already a hit, and a miss has
// to be negative.
void LuckyShotReward::describe(TypeDescription<LuckyShotReward>& type) {
    using Record = LuckyShotReward;
    type.field("ringIndex", &Record::ringIndex)
        .field("shotType", &Record::shotType)
        .field("rewardedItem", &Record::rewardedItem)
        .field("rewardedBagItems", &Record::rewardedBagItems);
}
