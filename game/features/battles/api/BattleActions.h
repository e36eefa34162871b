// What the player reports of his play in a battle.
#pragma once
#include <string>
#include <vector>

#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/PoolBattleClientProgress.h"
#include "game/table/physics/simulation/FImpulse.h"

// The table on both sides of one shot, with the impulse that led from the first state to the
// second.
struct BattleShotData {
    static void describe(TypeDescription<BattleShotData>& type);
    std::vector<BallMechanicalData> ballsMechStateBeforeShot;
    std::vector<BallMechanicalData> ballsMechStateAfterShot;
    FImpulse fImpulse{};
    int turnNumber = 0;
};

// What a shot and a mere change of aim have in common; the score goes with both.
struct BattleUserInputAction : UserShotTakenAction {
    static void describe(TypeDescription<BattleUserInputAction>& type);
    int score = 0;
};

// A shot that was played. It is concrete and also a base, so a dynamic_cast to it matches a
// TargetChallengeUserShotAction too.
struct PoolBattleUserShotAction : BattleUserInputAction {
    static void describe(TypeDescription<PoolBattleUserShotAction>& type);
    std::string cueBallId;
    int pocketedBallsCount = 0;
    bool fouled = false;
    BattleShotData shotData{};
    bool krellShot = false;
    PoolBattleClientProgress userClientState{};
};

struct TargetChallengeUserShotAction : PoolBattleUserShotAction {
    static void describe(TypeDescription<TargetChallengeUserShotAction>& type);
    int targetsHitCount = 0;
    int bullsEyeCount = 0;
};

// It derives from BattleUserInputAction and not from the shot action, so it has no shot data, and
// code that looks for PoolBattleUserShotAction passes it by.
struct PoolBattleAimOrCueBallUpdatedAction : BattleUserInputAction {
    static void describe(TypeDescription<PoolBattleAimOrCueBallUpdatedAction>& type);
    std::string cueBallId;
};
