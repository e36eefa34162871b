// The standings of a battle's stage.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct BattleStageLeaderboard {
    static void describe(TypeDescription<BattleStageLeaderboard>& type);
    struct Row {
        static void describe(TypeDescription<Row>& type);
        std::string userId;
        std::optional<int> rank;
        int points = 0, maxAttemptPoints = 0, attemptsCount = 0;
        int consecutiveStreak = 0, maxConsecutiveStreak = 0;
        int pocketedBallsCount = 0, targetsHitCount = 0;
    };

    std::vector<Row> rows;
    int maxAdvancingRank = 0;  // the worst rank that goes on
};
