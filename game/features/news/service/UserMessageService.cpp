/*
 * Publishes the user's inbox, and replaces it whole when the server sends a new one. Clearing a
 * message only sends the command; nothing is removed here until the server's data arrives.
 */
#include "game/features/news/service/UserMessageService.h"

#include "game/features/news/api/UserMessageCommands.h"
#include "game/online/CommandResults.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

UserMessageService::UserMessageService() {
    publishesOfUser<UserMessagingUpdatedEvent>(
        [](User& user) { return UserMessagingUpdatedEvent{{}, user.userMessageData->messages}; });
    // The inbox is stored before the republish, because the event is built from the user.
    onSideband(&SidebandData::userMessageData, [this](User& user, const auto& inbox) {
        user.userMessageData = inbox;
        republish<UserMessagingUpdatedEvent>();
    });
}

Promise<> UserMessageService::clearUserMessage(const std::string& messageId) {
    return completionOf(*this, ClearUserMessageItemCommand({messageId}));
}
