// The server's news, alerts and messages of the day, and which of them the player has seen.
#pragma once
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/models/MessageItem.h"
#include "game/online/models/MessagingUserState.h"

struct User;

// Also when only the user's states have changed.
struct MessagingUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<MessageItem>> messages;  // in the order in which they are shown
};

class MessagingServiceApi {
public:
    using Motd = std::shared_ptr<MOTDMessageItem>;
    using OfferState = std::pair<std::optional<MessagingUserState>, Motd>;
    virtual ~MessagingServiceApi() = default;

    virtual bool isInitialized() const = 0;                                                  // the first list has come
    virtual Promise<> updateMessagingState(const std::vector<std::string>& messageIds) = 0;  // marks them as seen
    virtual Promise<GrantRewardsResponse> claimNewsRewardItem(const std::string& messageId) = 0;
    virtual std::vector<Motd> getMotds() const = 0;
    // The first message that offers this item, if any, with his state of it.
    virtual OfferState getContextualOfferState(const User& user, const std::string& storeItemId) const = 0;
};
