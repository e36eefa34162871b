// What the server tells of a battle: stage after stage, each with its time for shots and its results.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/features/battles/api/BattleStageLeaderboard.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/online/models/PoolBattleClientProgress.h"

// Gives the events of battles a common class, so that a dynamic_cast can tell them from other
// match events.
struct BattleMatchEvent : MatchEvent {
    static void describe(TypeDescription<BattleMatchEvent>& type);
};

// Also when he comes back into a battle that is running.
struct BattleMatchStartedEvent : BattleMatchEvent {
    static void describe(TypeDescription<BattleMatchStartedEvent>& type);
    std::vector<BattleStageLeaderboard> completedStageLeaderboards;
};

struct BattleMatchCompleteEvent : BattleMatchEvent {
    static void describe(TypeDescription<BattleMatchCompleteEvent>& type);
    bool cancelled = false;
};

// Stages count from zero. BattleMatchSession::getBattleStageEvent compares stageIndex, so it works
// just for classes derived from this one.
struct BattleStageEvent : BattleMatchEvent {
    static void describe(TypeDescription<BattleStageEvent>& type);
    int stageIndex = 0;
};

// Its timestamp is where analytics begin to measure the stage. A stage may start twice in the list
// of events; the search from the back then finds the later start.
struct BattleStageStartedEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageStartedEvent>& type);
    Instant inputReadyTime;
    std::optional<BattleStageLeaderboard::Row> userLeaderboardRow;  // none before his first shot
    std::optional<BattleStageLeaderboard> leaderboard;
    std::shared_ptr<PoolBattleClientProgress> userClientState;
};

// Shots have a window of their own inside the stage, which is why these times are apart from the
// timestamp of the stage's start.
struct BattleStageInputStartedEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageInputStartedEvent>& type);
    Instant inputStartTime;
    Instant inputEndTime;
};

// The board is a plain member here, while in BattleStageStartedEvent it is optional.
struct BattleStageResultsEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageResultsEvent>& type);
    BattleStageLeaderboard stageLeaderboard{};
};

// Until it arrives for a stage, analytics take the newest event as the end of that stage.
struct BattleStageCompleteEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageCompleteEvent>& type);
};

// The rank may be missing while the points are there, so test it before use.
struct BattleStageRankingUpdatedEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageRankingUpdatedEvent>& type);
    std::optional<int> rank;
    int points = 0;
};

struct BattleStageLeaderboardUpdatedEvent : BattleStageEvent {
    static void describe(TypeDescription<BattleStageLeaderboardUpdatedEvent>& type);
    BattleStageLeaderboard leaderboard{};
};
