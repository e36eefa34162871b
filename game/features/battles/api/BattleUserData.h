// The battles that the player has joined, and his figures in each division.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct BattleUserData {
    static void describe(TypeDescription<BattleUserData>& type);

    struct ActiveMatchData {
        static void describe(TypeDescription<ActiveMatchData>& type);
        std::string matchToken;
        std::optional<int> consumedCueBallStageIndex;  // the stage and cue ball that were last reported
        std::string consumedCueBallId;
    };
    struct BattleEntry {
        static void describe(TypeDescription<BattleEntry>& type);
        std::string battleId, battleMatchId;
        DivisionType division{};
        Instant startTime;
        std::int64_t rewardDefnId = 0;               // 0: none yet
        std::optional<ActiveMatchData> activeMatch;  // once the server has placed him
        int rank = 0;
        bool reachedFinalRound = false;
    };
    struct BattleDivisionStats {
        static void describe(TypeDescription<BattleDivisionStats>& type);
        OrderedMap<int, int> finalRankCounts;  // how often he finished in each place
        int finalRoundCount = 0;
        std::int64_t coinsWon = 0;
        int attempts = 0;
        std::vector<int> challengeHighScores;
    };

    OrderedMap<std::string, BattleEntry> activeEntries;  // by battle id
    std::vector<BattleEntry> completedEntries;           // the oldest first
    bool modeUnlocked = false;
    std::vector<float> realMoneyTokens;  // the prices for which he holds an entry that is paid
    OrderedMap<DivisionType, BattleDivisionStats> stats;

    // The battle in which he still plays, whether he is at its table or not.
    std::optional<std::string> runningBattleId() const;
    bool hasRealMoneyToken(float price) const;
    int getTotalWins() const;
    int getTotalWinsAbove25() const;  // places 1 to 25
    int getCompletedCount() const;
    int getTotalAttempted() const { return getCompletedCount() + static_cast<int>(activeEntries.size()); }
    int getTotalAttemptedForDivision(DivisionType division) const;
    int getFinalRoundsReached() const;
    int getTotalEliminations() const;
};
