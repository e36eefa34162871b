// Keeps the server's list of messages, and passes on its word that there is new content to download.
#pragma once
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/online/FeatureService.h"

struct MessagesUpdatedMessage;

class MessagingService : public FeatureService, public MessagingServiceApi {
public:
    MessagingService();

    bool isInitialized() const override { return messagesCache.has_value(); }
    Promise<> updateMessagingState(const std::vector<std::string>& messageIds) override;
    Promise<GrantRewardsResponse> claimNewsRewardItem(const std::string& messageId) override;
    std::vector<Motd> getMotds() const override;
    OfferState getContextualOfferState(const User& user, const std::string& storeItemId) const override;

private:
    void handleMessages(const MessagesUpdatedMessage& update);
    void prefetchPictures() const;

    std::optional<std::vector<std::shared_ptr<MessageItem>>> messagesCache;
};
