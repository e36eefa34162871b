// The standings of one tournament, and of all tournaments together.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/tournaments/api/TournamentScorecard.h"

// The standings of one tournament, a row for each entry. `rank` is optional, so a row without one
// must not be shown as rank 0.
struct TournamentLeaderboard {
    static void describe(TypeDescription<TournamentLeaderboard>& type);
    struct Entry {
        static void describe(TypeDescription<Entry>& type);
        std::string userId;
        std::optional<int> rank;
        int score = 0, tiebreaker = 0;
        int thruChallenge = 0;
        bool roundFinal = false;
        std::optional<TournamentScorecard::PlayerScorecard> scorecard;
        // Kept beside the score and not added by the getters below: with `score` 40 and
        // `baseScore` 10, `getOverallScore()` gives 40.
        int baseScore = 0, baseTiebreaker = 0;
        // Optional because 0 is itself a stage index and could not stand for "none".
        std::optional<int> eliminatedStageIndex;

        int getOverallScore() const { return score; }
        int getOverallTiebreaker() const { return tiebreaker; }
    };
    std::vector<Entry> entries;
};

// A row of the board of coins won.
struct TournamentLeaderboardEntry {
    static void describe(TypeDescription<TournamentLeaderboardEntry>& type);
    std::string userId;
    // 64 bits wide, as a sum of coins may pass the 2,147,483,647 that a 32-bit int holds.
    std::int64_t coinsEarned = 0;
    int rank = 0;
    std::optional<SocialUserInfo> socialInfo;
};

struct TournamentLeaderboardResult {
    static void describe(TypeDescription<TournamentLeaderboardResult>& type);
    std::vector<TournamentLeaderboardEntry> topEntries, userLocalEntries;
};
