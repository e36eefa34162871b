// What the head-to-head service tells screens and drivers.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/core/events/EventHubChannel.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TourEntry.h"

struct ChatMessage;
struct H2HMatchSession;
struct H2HPlayerShotEvent;
struct H2HUserShotTakenAction;
struct MatchEvent;
struct UserConnectionStatusEvent;
struct UserMatchActionEvent;

struct TourEntriesUpdatedEvent : EventHubEvent {
    std::vector<TourEntry> tourEntries;
    TourType tourType{};
};

// A match was made, or events other than a turn's have come. A new subscriber gets all of them so far.
struct H2HMatchSessionUpdatedEvent : EventHubEvent {
    std::shared_ptr<H2HMatchSession> matchSession;
    std::vector<std::shared_ptr<MatchEvent>> matchEvents;  // a null one stands for the making of the match
};

// What happens in the turns; exactly one of the three is set. A new subscriber gets all of the match so far.
struct H2HEvent : EventHubEvent {
    std::string matchId;
    std::shared_ptr<H2HPlayerShotEvent> shotEvent;
    std::shared_ptr<UserMatchActionEvent> userMatchActionEvent;
    std::shared_ptr<UserConnectionStatusEvent> userConnectionStatusEvent;
};

struct H2HChatMessagesUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<ChatMessage>> chatMessages;
};

// ---- on the event bus ----

struct H2HOpponentRematchStatusEvent {
    H2HOpponentRematchStatusMessage rematchStatusMessage;
};

// A shot is on its way to the server.
struct PoolH2HUserShotEvent {
    std::shared_ptr<H2HUserShotTakenAction> poolH2HUserShotAction;
};
