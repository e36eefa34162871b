// Takes part in the server's chat channels: of a match, a club, a battle's lobby. A channel is joined with its first
// subscription and left with its last.
#pragma once
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/canvas/text/Emojis.h"
#include "game/core/events/EventHubChannel.h"
#include "game/core/text/LocManager.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"

using ChatMessages = std::vector<std::shared_ptr<ChatMessage>>;

class ChatChannelSubscription {
public:
    const std::string channelId;
    // Gets the channel's last 50 messages, oldest first: inside the registration, and in the frame after each change.
    std::function<void(const ChatMessages&)> messagesUpdatedHandler = {};
};

// What can be said in a match.
struct InGameChatData {
    std::vector<std::shared_ptr<InGameChatItem>> allowableChatItems;
    std::vector<std::shared_ptr<InGameChatItem>> filteredAllowableChatItems;  // those that the player may pick
};

struct ChatDisabledUpdatedEvent : EventHubEvent {
    std::set<std::string> channelsDisabled;  // "battle", "guilds"
};

enum class ViewContext { BATTLE, GUILDS, ALL };
enum class DefaultViewState { OPEN, CLOSED };

class ChatServiceApi {
public:
    using Subscription = std::shared_ptr<ChatChannelSubscription>;
    virtual ~ChatServiceApi() = default;

    // Both throw when it is registered already, or isn't.
    virtual void registerSubscription(Subscription subscription) = 0;
    virtual void unregisterSubscription(const Subscription& subscription) = 0;
    // The server's refusal is in the result. The message comes back through the channel; one of too many in a short
    // time is shown on this device alone.
    virtual Promise<SendChatMessageResult> sendMessage(const Subscription& subscription, ChatMessage message) = 0;

    virtual bool isChatChannelEnabled(ViewContext viewContext) const = 0;
    virtual bool isChatEmojiDisabled() const = 0;
    // What somebody has written, as chats show it. Computer players write in every language.
    std::string shownText(const std::string& written) const {
        const std::string text = LocManager::getStringFromJson(written);
        return isChatEmojiDisabled() ? withoutEmojis(text) : text;
    }
    virtual void setAnitSpamChecking(bool enforce) = 0;
    virtual void setDefaultViewState(DefaultViewState state) = 0;
    virtual DefaultViewState getDefaultViewState() const = 0;
    virtual InGameChatData getInGameChatData() const = 0;  // made anew, in the language of the moment
};
