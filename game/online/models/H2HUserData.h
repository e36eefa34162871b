// The player's tours of each kind, and the match that he is in.
#pragma once
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TourEntry.h"

struct H2HUserData {
    static void describe(TypeDescription<H2HUserData>& type);

    struct ActiveMatchData {
        static void describe(TypeDescription<ActiveMatchData>& type);
        std::string matchConfigId, matchToken;
        int escrow = 0;  // the coins that he has put up
        std::string consumedCueBallId;
    };

    struct TourData {
        static void describe(TypeDescription<TourData>& type);
        struct H2HRatingData {
            static void describe(TypeDescription<H2HRatingData>& type);
            int eloRating = 0, maxEloRating = 0, minEloRating = 0;
        };

        OrderedMap<int, TourEntry> entries;  // by tour number
        int longestWinningStreak = 0, longestLosingStreak = 0, currentStreak = 0;
        H2HRatingData ratingData;
        int winsPerLastFiveGames = 0, winsPerLastFifteenGames = 0;

        int getTotalTrophies() const;
        int getTotalMaxTrophies() const;
        int getTotalWins() const;
        int getTotalLosses() const;
        int getTotalMatchesPlayed() const { return getTotalWins() + getTotalLosses(); }
        int getTotalWinsAndLosses() const { return getTotalMatchesPlayed(); }
        int getNumberOfToursAttempted() const;
        // Adds an empty entry where there is none.
        TourEntry& getTourEntry(int tour);
        // -1 without an entry. The first match of tour 1, the tutorial's, is no attempt by itself.
        int getTotalAttemptsForLevel(int level) const;
    };

    std::optional<ActiveMatchData> activeMatch;
    OrderedMap<TourType, TourData> tours;
    bool eightballModeUnlocked = false;

    // Empty for a kind that he has no record of.
    TourData& getTour(TourType type) { return tours[type]; }
    const TourData& getTour(TourType type) const;
    int getAllTourTrophies() const;
    int getAllTourMaxTrophies() const;
    int getAllTourWins() const;
    int getAllTourLosses() const;
    // Nine ball doesn't count.
    int getTotalTrophies() const;
};
