// Keeps the history of each joined channel, and holds back a player who writes too fast.
#pragma once
#include <map>

#include "game/core/events/SubscriptionList.h"
#include "game/features/chat/api/ChatServiceApi.h"
#include "game/online/FeatureService.h"

struct VantelUpdatedEvent;

// Subscriptions, sent messages and pushed updates meet in `channels`, where one entry joins the
// past messages of a channel to those who listen to it.
class ChatService : public FeatureService, public ChatServiceApi {
public:
    static constexpr std::size_t MAX_PAST_MESSAGES = 50;
    ChatService();

    void registerSubscription(Subscription subscription) override;
    void unregisterSubscription(const Subscription& subscription) override;
    Promise<SendChatMessageResult> sendMessage(const Subscription& subscription, ChatMessage message) override;

    bool isChatChannelEnabled(ViewContext viewContext) const override;
    bool isChatEmojiDisabled() const override { return globalChatEmojiDisabled; }
    void setAnitSpamChecking(bool enforce) override { enforceAnitSpam = enforce; }
    void setDefaultViewState(DefaultViewState state) override { defaultViewState = state; }
    DefaultViewState getDefaultViewState() const override { return defaultViewState; }
    InGameChatData getInGameChatData() const override;

private:
    // History and listeners share an entry, so one look-up by the channel's key finds both what to
    // store into and whom to tell.
    struct ChatChannel {
        ChatMessages chatHistory;
        SubscriptionList<ChatChannelSubscription> subscriptions;

        // The message is shared, so the history can hold it beyond the call that brought it.
        void addMessageToHistory(std::shared_ptr<ChatMessage> message);
        void notifySubscribers() const;
    };

    void receive(const ChatChannelUpdatedMessage& update);
    void takeConfiguration(const VantelUpdatedEvent& configuration);
    // The caller passes the time in, so one reading of the clock can serve the whole check.
    bool isSpamMessage(Instant now);

    std::map<std::string, ChatChannel> channels;
    std::set<std::string> chatChannelsDisabled;
    // Until told otherwise emoji are allowed and the check against spam is enforced;
    // `setAnitSpamChecking(false)` lifts the second.
    bool globalChatEmojiDisabled = false, enforceAnitSpam = true;
    DefaultViewState defaultViewState = DefaultViewState::OPEN;
    std::vector<Instant> lastSubmitTimes;
    std::int64_t currentInvalidMessageId = 0;  // of the last message that stayed here
    ChatUser chatUser;
};
