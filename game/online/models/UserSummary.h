// What everybody may know of a player: the figures of his profile.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TourEntry.h"

// Holds the public statistics of a player as plain values, with a static `describe` on each record
// through which it is made known to the engine's type system. Tour figures are kept per
// `TourType`, and the getters at the end of `UserSummary` compute their answers on call instead of
// storing them. Counters start at zero and lists start empty, while a value that may be unknown,
// such as the joining date, is an optional.
enum class AchievementBadgeType {
    playedgamefor1year,
    playedgamefor2years,
    playedgamefor3years,
    // An enumerator can't begin with a digit, hence the leading underscore.
    _500H2HWins,
    _500H2HWins_Fastbreak,
    _1000H2HWins,
    _1000H2HWins_Fastbreak,
    _2000H2HWins,
    _2000H2HWins_Fastbreak,
    battleRoyale1stplacewin,
    battleRoyale10Top10wins,
    reachedVeteranDivision,
    reachedProDivision,
    reachedTourProDivision,
    reachedTour4,
    reachedTour5,
    reachedTour6,
    reachedTour7,
    reachedTour8,
    reachedTour9,
    fastBreakReachedTour4,
    fastBreakReachedTour5,
    fastBreakReachedTour6,
    fastBreakReachedTour7,
    fastBreakReachedTour8,
    fastBreakReachedTour9,
    completeCueSchool
};
// An enum can't have member functions, so its description stands beside it as a free function.
void describe(EnumDescription<AchievementBadgeType>& type);

struct UserSummary {
    static void describe(TypeDescription<UserSummary>& type);

    // The places of `battleChallengeHighScores`.
    enum class BattleChallengeHighScoreTypes { sixBallMania, targetChallenge, sixBallChallenge };

    struct TourStats {
        static void describe(TypeDescription<TourStats>& type);
        OrderedMap<int, TourEntry> tourEntries;
        // Wider than the counters around it, since an int ends at 2,147,483,647.
        std::int64_t coinsWon = 0;
        int h2hGamePlayed = 0, h2hGamesWon = 0;
        int h2hLongestWinningStreak = 0, h2hLongestLosingStreak = 0, h2hCurrentStreak = 0;
        int maxTotalTrophies = 0;
        int h2hCurrentEloRating = 0, h2hMaxEloRating = 0, h2hMinEloRating = 0;

        int totalTrophies() const;
    };
    struct TournamentBadge {
        static void describe(TypeDescription<TournamentBadge>& type);
        int rank = 0, score = 0;
        std::string imageUrl;
        Instant dateAwarded;
        DivisionType division{};  // not in JSON: the key of its list
    };
    struct TournamentStats {
        static void describe(TypeDescription<TournamentStats>& type);
        int roundsStarted = 0, roundsCompleted = 0, tournamentsEntered = 0;
        int singleRoundTournamentsCompleted = 0, multiRoundTournamentsCompleted = 0;
        int top10finishes = 0, tournamentsWon = 0;
        std::int64_t coinsWon = 0;
        // Each list stands under its division, and a badge's own `division` repeats that key: code
        // that adds or moves a badge must keep the two equal.
        OrderedMap<DivisionType, std::vector<TournamentBadge>> topBadges, recentBadges;

    private:
        void afterRead();
    };
    struct TournamentBannerSummary {
        static void describe(TypeDescription<TournamentBannerSummary>& type);
        std::string templateId;
    };
    struct UserGuildSummary {
        static void describe(TypeDescription<UserGuildSummary>& type);
        struct GuildLeagueRecord {
            static void describe(TypeDescription<GuildLeagueRecord>& type);
            std::string id, guildId;
            bool completedLeagueWithGuild = false;
            int division = 0;
            // Empty means that there is no rank, which is not the same as a rank of 0.
            std::optional<int> rank;
            Instant leagueEnd;

            // The comparison is strict: at the very instant of `leagueEnd` the league still counts
            // as running. `completedLeagueWithGuild` plays no part in it.
            bool isCompleted(Instant now) const { return now > leagueEnd; }
        };
        std::vector<GuildLeagueRecord> leagueRecords;
    };

    std::string id;
    GlobalProgress globalProgress;
    std::optional<Instant> dateJoined;
    int division = 0;
    int battleFinalRoundsReached = 0, battleAttempts = 0, battleWins = 0, battleWinsAbove25 = 0;
    // `targetChallenge` is at place 1. The list starts empty, so its size has to be checked before
    // a place is read.
    std::vector<int> battleChallengeHighScores;
    GameplayStats gameplayStats;
    int soloTotalStarsEarned = 0, solo3StarWinsFirstTry = 0;
    TournamentStats tournamentStats;
    std::vector<AchievementBadgeType> achievementBadges;
    std::vector<CorvaneCupEntry> corvaneCupEntries;
    std::string guildId;
    bool allowGuildInvitations = false;
    UserGuildSummary userGuildSummary;
    OrderedSet<std::string> tableBadges;
    int totalCueBallsUsed = 0;
    OrderedMap<TourType, TourStats> tourStats;
    // A level may be missing or be present with false, so test the value and not just the key.
    OrderedMap<std::string, bool> soloLevelsComplete;

    int getAllTourTrophies() const;
    int getMaxTourTrophies() const;
    int getAllTourGamesPlayed() const;
    int getAllTourWins() const;
    // Whatever isn't a win counts as a loss: 120 games with 75 wins give 45.
    int getAllTourLosses() const { return getAllTourGamesPlayed() - getAllTourWins(); }
    // The share of games won, 0 to 1.
    float getWinLossRatio() const;
};
