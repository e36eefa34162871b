// A cohort's three standings: the leaders of each, and the rows around one player.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct CorvaneCupLeaderboard {
    static void describe(TypeDescription<CorvaneCupLeaderboard>& type);

    struct Entry {
        static void describe(TypeDescription<Entry>& type);
        // A tournament that counted for him.
        struct TournamentEntry {
            static void describe(TypeDescription<TournamentEntry>& type);
            std::string tournamentId;
            int stageIndex = 0, rank = 0, tournamentScore = 0, tiebreakerPoints = 0;
            std::string name, displayName, imageUrl;
            int numStages = 0, tournamentCorvaneCupPoints = 0;
        };

        std::string userId;
        std::optional<int> corvaneCupRank, tournamentRank, battleRank;  // none where he has no place
        std::optional<int> corvaneCupScore, tournamentScore, battleScore;
    };

    std::vector<Entry> topCorvaneCupPlayers, userLocalCorvaneCupPlayers;
    std::vector<Entry> topTournamentPlayers, userLocalTournamentPlayers;
    std::vector<Entry> topBattlePlayers, userLocalBattlePlayers;
};
