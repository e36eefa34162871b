// What the server tells of a head-to-head match: its stages, and within them each player's turns.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/h2h/api/EndState.h"
#include "game/features/h2h/api/H2HMatchResults.h"
#include "game/features/match/api/Encoded.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"

struct H2HMatchEvent : MatchEvent {
    static void describe(TypeDescription<H2HMatchEvent>& type);
    ~H2HMatchEvent() override = 0;
};

struct H2HMatchStartedEvent : H2HMatchEvent {
    static void describe(TypeDescription<H2HMatchStartedEvent>& type);
};

struct H2HMatchCompleteEvent : H2HMatchEvent {
    static void describe(TypeDescription<H2HMatchCompleteEvent>& type);
    struct PlayerStats {
        static void describe(TypeDescription<PlayerStats>& type);
        int totalBallsSunk = 0;
    };

    std::vector<MatchLeaderboardEntry> results;        // the winner first
    OrderedMap<std::string, PlayerStats> playerStats;  // by user id
};

struct H2HStageEvent : H2HMatchEvent {
    static void describe(TypeDescription<H2HStageEvent>& type);
    static constexpr int REGULAR_STAGE_INDEX = 0, TIE_BREAK_STAGE_INDEX = 1;
    ~H2HStageEvent() override = 0;

    int stageIndex = 0;

    bool isTieBreaker() const { return stageIndex > REGULAR_STAGE_INDEX; }
};

// How far one player of fast break has come.
struct PlayerState {
    static void describe(TypeDescription<PlayerState>& type);
    Encoded<EndState> endState;
    std::optional<int> lastShotTakenActionIndex;
    std::vector<FastBreakShotInfo> fastbreakShotInfo;

    bool hasStateChanged() const { return !fastbreakShotInfo.empty(); }
    // His table, with the turns that ran out since his last shot; null when it is of another kind. If all his turns
    // ran out they are added to the default table instead, and without any turn it is null.
    template<class T>
    std::shared_ptr<T> getEndState(std::shared_ptr<EndState> defaultEndState = nullptr) const {
        return std::dynamic_pointer_cast<T>(endStateWithMissedShots(std::move(defaultEndState)));
    }

private:
    std::shared_ptr<EndState> endStateWithMissedShots(std::shared_ptr<EndState> defaultEndState) const;
};

// A stage begins, or goes on after a restart.
struct H2HStageStartedEvent : H2HStageEvent {
    static void describe(TypeDescription<H2HStageStartedEvent>& type);
    Encoded<EndState> endState;  // none: from its layout
    std::optional<int> lastShotTakenActionIndex;
    std::optional<std::string> lastShotTakenActionUserId;
    std::optional<OrderedMap<std::string, PlayerState>> playerStates;  // in fast break, by user id
    std::string activeUserId;
    Instant clientReadyTimeout;
    OrderedSet<std::string> readyOrTimedOutUserIds;
    int turnNumber = 0;

    bool isStageBeingResumed() const;
};

struct H2HStageCompleteEvent : H2HStageEvent {
    static void describe(TypeDescription<H2HStageCompleteEvent>& type);
    std::vector<H2HMatchResultEntry> results;
};

struct H2HPlayerEvent : H2HStageEvent {
    static void describe(TypeDescription<H2HPlayerEvent>& type);
    ~H2HPlayerEvent() override = 0;
    std::string userId;
};

struct H2HPlayerShotEvent : H2HPlayerEvent {
    static void describe(TypeDescription<H2HPlayerShotEvent>& type);
    int shotIndex = 0;

    bool isFirstShot() const { return shotIndex == 0; }
};

// It is his turn.
struct H2HInputStartedEvent : H2HPlayerShotEvent {
    static void describe(TypeDescription<H2HInputStartedEvent>& type);
    static constexpr Duration MAX_DURATION = Duration::fromNanoseconds(20'000'000'000);

    std::optional<Instant> timerStartTime;
    bool ballInHand = false;
    std::optional<int> calledPocketIndex;

    Instant inputTimerStartTime(Instant now) const { return timerStartTime.value_or(now + MAX_DURATION); }
};

// It comes again when the player was away: his clock has stood, and goes on with the rest.
struct H2HInputTimerStartedEvent : H2HPlayerShotEvent {
    static void describe(TypeDescription<H2HInputTimerStartedEvent>& type);
    Instant inputStartTime, inputEndTime;
};

struct H2HInputCompleteEvent : H2HPlayerShotEvent {
    static void describe(TypeDescription<H2HInputCompleteEvent>& type);
    bool receivedShot = false;  // false: his turn ended without one
};
