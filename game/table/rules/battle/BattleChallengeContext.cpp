/*
 * Gives the fields of a battle rack, its shots and a player's saved progress the names they are
 * described by, and works out the values that follow from the list of shots. The rack keeps no
 * separate count of balls left, so that number can't drift from the shots it is derived from.
 */
#include "game/table/rules/battle/BattleChallengeContext.h"

#include "engine/types/TypeDescription.h"
#include "game/online/models/PoolBattleClientProgress.h"

using Context = BattleChallengeContext;

void Context::ShotStats::describe(TypeDescription<ShotStats>& type) {
    // The first four fields come from PotCounts. The two properties at the end are computed from
    // the pocketed counts and have no storage of their own.
    type.field("bank", &ShotStats::bank)
        .field("combo", &ShotStats::combo)
        .field("carom", &ShotStats::carom)
        .field("kick", &ShotStats::kick)
        .field("targetBallsPocketed", &ShotStats::targetBallsPocketed)
        .field("nothingBallsPocketed", &ShotStats::nothingBallsPocketed)
        .field("targetHitCount", &ShotStats::targetHitCount)
        .field("bullsEyeCount", &ShotStats::bullsEyeCount)
        .field("elapsedTimeAtShotStart", &ShotStats::elapsedTimeAtShotStart)
        .field("fouled", &ShotStats::fouled)
        .field("points", &ShotStats::points)
        .field("krellShot", &ShotStats::krellShot)
        .property("numValidBallsPocketed", &ShotStats::numValidBallsPocketed)
        .property("isASuccessfulShot", &ShotStats::isASuccessfulShot);
}
void BattleChallengeContext::describe(TypeDescription<BattleChallengeContext>& type) {
    // Described through lastShot and not through the method currentShot, which needs at least one
    // shot; lastShot gives an empty optional before the first.
    type.property("currentShot", &Context::lastShot)
        .field("elapsedTimeTaken", &Context::elapsedTimeTaken)
        .field("numTargetBalls", &Context::numTargetBalls)
        .property("targetBallsRemaining", &Context::targetBallsRemaining)
        .property("numShots", &Context::numShots)
        .field("shotStats", &Context::shotStats);
}
void PoolBattleClientProgress::describe(TypeDescription<PoolBattleClientProgress>& type) {
    type.field("progressData", &PoolBattleClientProgress::progressData)
        .field("pocketedBalls", &PoolBattleClientProgress::pocketedBalls)
        .field("consecutiveShotsMade", &PoolBattleClientProgress::consecutiveShotsMade)
        .field("currentBallGroupIndex", &PoolBattleClientProgress::currentBallGroupIndex);
}
void PoolBattleClientProgress::ProgressData::describe(TypeDescription<ProgressData>& type) {
    type.field("context", &ProgressData::context).field("ballMechStates", &ProgressData::ballMechStates);
}

UserShotTakenAction::ShotStats Context::ShotStats::getShotTakenActionShotStats() const {
    // The krell flag isn't part of PotCounts, so it is added by hand.
    UserShotTakenAction::ShotStats stats = potStats();
    stats.isKrellShot = krellShot;
    return stats;
}

int BattleChallengeContext::targetBallsRemaining() const {
    // With 6 target balls and shots that pocketed 2 and 1, 3 remain. The start value must include
    // balls pocketed earlier in the rack, as their shots are subtracted too.
    int remaining = numTargetBalls;
    for (const ShotStats& shot : shotStats) remaining -= shot.targetBallsPocketed;
    return remaining;
}
std::optional<BattleChallengeContext::ShotStats> BattleChallengeContext::lastShot() const {
    return shotStats.empty() ? std::nullopt : std::optional(shotStats.back());
}
