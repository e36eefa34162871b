// A player's figures in the standings of one cup, and over all cups.
#pragma once
#include <cstdint>
#include <optional>

#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

// Battle figures; the ending screen takes them from a battle reward grant and shows a default
// record, all zeros, when it has no fitting grant.
struct BattleTrophyStats {
    static void describe(TypeDescription<BattleTrophyStats>& type);
    std::int64_t firstPlaceFinishes = 0, topTenFinishes = 0, finalRoundAppearances = 0, secondRoundAppearances = 0;
    double avgFinishPosition = 0, avgBattlesPerDay = 0, avgScore = 0;
    int totalBattles = 0;
};

struct TournamentTrophyStats {
    static void describe(TypeDescription<TournamentTrophyStats>& type);
    int totalTournaments = 0;
    std::int64_t firstPlaceFinishes = 0;
    double avgFinishPosition = 0, avgScore = 0;
    int cupPointsEarned = 0;
};

// Optionals keep "no figure" apart from zero. Unlike the two records above, this one has no
// describe.
struct CorvaneCupPlayerStats {
    std::optional<int> totalCups, bestFinish;
    std::optional<float> avgFinish;
    std::optional<CorvaneCupBracket> bracket;
};
