// The player's entries in tournaments, running and finished.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct TournamentConfigItem;

// The group that he is ranked in; its tier scales the prizes.
struct CohortInfo {
    static void describe(TypeDescription<CohortInfo>& type);
    std::string id;
    int tier = 0;
};

struct TournamentUserData {
    static void describe(TypeDescription<TournamentUserData>& type);

    struct StageData {
        static void describe(TypeDescription<StageData>& type);
        int roundsStarted = 0, roundsCompleted = 0;
        bool processed = false;  // the server has ranked it
    };
    struct ActiveMatchData {
        static void describe(TypeDescription<ActiveMatchData>& type);
        std::string matchToken;
        int stageIndex = 0;
        std::optional<int> consumedCueBallChallengeIndex;  // up to which the server knows the cue ball in use
        std::string consumedCueBallId;
    };

    struct TournamentEntry {
        static void describe(TypeDescription<TournamentEntry>& type);
        std::string tournamentId;  // "id" in JSON
        DivisionType division{};
        CohortInfo cohort;
        std::string tournamentInstanceId;
        std::int64_t rewardDefnId = 0;               // 0: none earned
        std::optional<ActiveMatchData> activeMatch;  // while a play is open
        OrderedMap<int, StageData> stages;
        std::optional<int> eliminatedStageIndex;

        int getStageRoundsCompleted(int stage) const;
        int getStageReplays(int stage) const;
        bool isStageRoundCompleted(int stage) const { return getStageRoundsCompleted(stage) > 0; }
        bool isWaitingForStageToProcess(int stage) const;
        bool isStageInProgress(int stage) const {
            return stages.contains(stage) && activeMatch && activeMatch->stageIndex == stage;
        }
        bool hasMissedCut(int stage) const;
        // While the stage is open, for who finished the one before it and was cut.
        bool canBuyBackIntoStage(int stage, const TournamentConfigItem& config, Instant now) const;
        int getStagesCompleted() const;

    private:
        bool wasCutBy(int stage) const;
    };

    struct CompletedDivisionStats {
        static void describe(TypeDescription<CompletedDivisionStats>& type);
        std::vector<TournamentEntry> recent;
    };
    struct DivisionRatingData {
        static void describe(TypeDescription<DivisionRatingData>& type);
        std::vector<float> finalPercentiles;
    };
    struct HistoryStats {
        static void describe(TypeDescription<HistoryStats>& type);
        int tournamentsEntered = 0, top10finishes = 0, tournamentsWon = 0;
    };

    OrderedMap<std::string, TournamentEntry> activeEntries;  // by tournament id
    OrderedMap<DivisionType, CompletedDivisionStats> completedSubset;
    OrderedMap<DivisionType, DivisionRatingData> ratingData;
    HistoryStats historyStats;
    std::vector<float> realMoneyTokens;  // the prices for which he holds an entry that is paid

    std::vector<TournamentEntry> completedEntries() const;
    // The active one, else a completed one, else null.
    const TournamentEntry* getEntry(const std::string& tournamentId) const;
    bool hasRealMoneyToken(float price) const;
};
