// What the server tells of a match. Each kind of match adds events of its own to these.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/UserMatchAction.h"

struct MatchEvent {
    static void describe(TypeDescription<MatchEvent>& type);
    virtual ~MatchEvent() = 0;

    std::string matchId;
    Instant timestamp;
};
using MatchEvents = std::vector<std::shared_ptr<MatchEvent>>;

// What another player has reported.
struct UserMatchActionEvent : MatchEvent {
    static void describe(TypeDescription<UserMatchActionEvent>& type);
    std::shared_ptr<UserMatchAction> action;
};

// The same on the event bus, from tournaments and battles.
struct GameUserMatchActionEvent {
    std::shared_ptr<UserMatchActionEvent> userMatchActionEvent;
};

struct UserConnectionStatusEvent : MatchEvent {
    static void describe(TypeDescription<UserConnectionStatusEvent>& type);
    std::string userId;
    bool connected = false;
    std::optional<Instant> reconnectExpireTime;  // until when he may come back, also if he left only now
};

struct MatchPlayerStateUpdatedEvent : MatchEvent {
    static void describe(TypeDescription<MatchPlayerStateUpdatedEvent>& type);
    MatchPlayerStateUpdate update;
};
