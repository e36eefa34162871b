// How each player has come out of a stage, and of the match.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"

struct MatchResultRow {
    static void describe(TypeDescription<MatchResultRow>& type);
    using MatchStatus = MatchPlayerInfo::MatchStatus;

    std::string userId;
    MatchStatus matchStatus;

    bool forfeited() const { return matchStatus == MatchStatus::FORFEITED || matchStatus == MatchStatus::DISCONNECTED; }
    bool eliminated() const { return matchStatus != MatchStatus::ACTIVE; }
};

struct H2HMatchResultEntry : MatchResultRow {
    static void describe(TypeDescription<H2HMatchResultEntry>& type);
    float score = 0;
    bool objectivesComplete = false;
    std::vector<FastBreakShotInfo> fastbreakShots;
};

struct FastbreakStageResults {
    static void describe(TypeDescription<FastbreakStageResults>& type);
    int stageIndex = 0;
    bool tiebreaker = false;
    float score = 0;
    bool objectivesComplete = false;
    // One that comes without penalties is read as a turn that ran out; only a shot of the tie-break may cost nothing.
    std::vector<FastBreakShotInfo> fastbreakShots;
    float tieBreakerDistance = 0;

private:
    void afterRead();
};

struct MatchLeaderboardEntry : MatchResultRow {
    static void describe(TypeDescription<MatchLeaderboardEntry>& type);
    OrderedMap<int, FastbreakStageResults> fastbreakStageResults;  // by stage index
};
