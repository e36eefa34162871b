// The player's inbox: what the server has to tell him in person.
#pragma once
#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/online/models/UserMessageData.h"

struct UserMessagingUpdatedEvent : EventHubEvent {
    std::vector<UserMessageItem> messages;
};

class UserMessageServiceApi {
public:
    virtual ~UserMessageServiceApi() = default;
    virtual Promise<> clearUserMessage(const std::string& messageId) = 0;  // the new list follows as an event
};
