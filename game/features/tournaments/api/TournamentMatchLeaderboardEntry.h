// How the player stands within one play of a tournament.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/features/match/api/MatchInfo.h"

struct TournamentMatchLeaderboardEntry {
    static void describe(TypeDescription<TournamentMatchLeaderboardEntry>& type);
    using MatchStatus = MatchPlayerInfo::MatchStatus;

    std::string userId;
    MatchStatus matchStatus{};
    // Floats, where `TournamentLeaderboard::Entry` keeps the same two as ints; copying them across
    // drops any fraction.
    float score = 0, tiebreaker = 0;

    // A lost connection counts as giving up.
    bool forfeited() const { return matchStatus == MatchStatus::FORFEITED || matchStatus == MatchStatus::DISCONNECTED; }
    // Wider than `forfeited()`: any status but ACTIVE will do, so a DISCONNECTED player is both.
    bool eliminated() const { return matchStatus != MatchStatus::ACTIVE; }
};

struct TournamentChallengeMatchLeaderboardEntry : TournamentMatchLeaderboardEntry {
    static void describe(TypeDescription<TournamentChallengeMatchLeaderboardEntry>& type);
    bool challengeCompleted = false;
};
