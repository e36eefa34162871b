// Where the player stands within a battle's stage. It travels with each shot, and comes back when he returns.
#pragma once
#include <memory>
#include <vector>

#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/rules/battle/BattleChallengeContext.h"

struct PoolBattleClientProgress {
    static void describe(TypeDescription<PoolBattleClientProgress>& type);

    struct ProgressData {
        static void describe(TypeDescription<ProgressData>& type);
        BattleChallengeContext context;                  // of the rack
        std::vector<BallMechanicalData> ballMechStates;  // in the order of the table's balls
    };

    std::shared_ptr<ProgressData> progressData;
    int pocketedBalls = 0, consecutiveShotsMade = 0, currentBallGroupIndex = 0;
};
