/*
 * Keeps a history for each joined channel and passes it to the channel's subscribers. Messages
 * pushed by the server are translated, added without duplicates and announced once per update.
 * Outgoing messages first pass the spam limits: one within them goes to the server and isn't added
 * here, while one over them goes straight into the local history. Server configuration decides
 * which kinds of chat are enabled, and changes to that are published as an event.
 */
#include "game/features/chat/service/ChatService.h"

#include <algorithm>

#include "engine/types/Json.h"
#include "game/core/errors/Rejected.h"
#include "game/core/text/NumberedTexts.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/chat/api/AntiSpamParams.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/assets/PictureAddress.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"

namespace {

// A setting that the server hasn't given is an empty list.
template<class T>
std::vector<T> setting(std::vector<T> (GlobalGameData::*read)() const) {
    try {
        // Without game data there is nothing to read from; a reader that throws is treated in the
        // same way below.
        return currentGameData() ? (*currentGameData().*read)() : std::vector<T>();
    } catch (const Exception&) {
        return {};
    }
}

// Numbers the phrases from 1: two texts under "chat-text-" get the ids "chat-text-1" and
// "chat-text-2". translatePhrase depends on this form, so the order of the texts mustn't differ
// between languages.
void addPhrases(std::vector<std::shared_ptr<InGameChatItem>>& items, const std::string& prefix) {
    int number = 0;
    for (const std::string& text : localizedList("ingamechat." + prefix))
        items.push_back(std::make_shared<PreCannedTextChatItem>(prefix + std::to_string(++number), text));
}

// Everybody reads a ready-made phrase in his own language.
void translatePhrase(ChatMessage& message) {
    // Null for a text message and for other kinds of item, which are left as they are.
    auto* const phrase = dynamic_cast<PreCannedTextChatItem*>(message.inGameChatItem());
    if (!phrase) return;
    const std::string key = "ingamechat." + phrase->id;
    // The text that came with the message is always replaced. An id outside the two families, or
    // one without a translation here, leaves the phrase empty.
    const bool isPhrase = phrase->id.starts_with("chat-text-") || phrase->id.starts_with("private-chat-text-");
    phrase->text = isPhrase && LocManager::instance()->hasTranslation(key) ? localized(key) : "";
}

}  // namespace

ChatService::ChatService() {
    // The function builds the event from the set as it stands when called, so the set must be
    // updated before republishing. The first braces are for the event's base.
    publishes<ChatDisabledUpdatedEvent>([this] { return ChatDisabledUpdatedEvent{{}, chatChannelsDisabled}; });
    onLogin([this](User& user) { chatUser = {user.id, user.username, user.profilePicURL}; });
    subscribe<CurrentUserSocialInfoUpdatedEvent>([this](const auto& event) {
        // The social info supplies name and picture only, so the id from the login is kept.
        if (const auto& info = event.socialUserInfo) chatUser = {chatUser.id, info->name, info->imageUrl};
    });
    subscribe<VantelUpdatedEvent>([this](const auto& event) { takeConfiguration(event); });
    onPush<ChatTopic, ChatChannelUpdatedMessage>([this](const auto& update) { receive(update); });
}

// ---- channels ----

void ChatService::registerSubscription(Subscription subscription) {
    // Only the first subscription creates the entry, and only then is the start command sent;
    // later ones share the channel and its history.
    const auto [entry, isNew] = channels.try_emplace(subscription->channelId);
    entry->second.subscriptions.add(subscription);
    if (isNew)  // a channel that is refused stays silent
        runCommand(StartChatChannelSubscriptionCommand({subscription->channelId}))
            .done(*this, [](const auto&) {}, [](std::exception_ptr) {});
    // A later subscriber gets the lines collected so far at once, instead of waiting for the next
    // message. For a new channel the list is empty.
    if (subscription->messagesUpdatedHandler) subscription->messagesUpdatedHandler(entry->second.chatHistory);
}

void ChatService::unregisterSubscription(const Subscription& subscription) {
    const auto entry = channels.find(subscription->channelId);
    if (entry == channels.end()) return;
    entry->second.subscriptions.remove(subscription);
    // The channel stays joined as long as somebody else listens.
    if (!entry->second.subscriptions.isEmpty()) return;
    runCommand(StopChatChannelSubscriptionCommand({subscription->channelId}))
        .done(*this, [](const auto&) {}, [](std::exception_ptr) {});
    // The history goes with the entry, so joining again starts from an empty one.
    channels.erase(entry);
}

void ChatService::receive(const ChatChannelUpdatedMessage& update) {
    const auto entry = channels.find(update.channelId);
    // An update can still arrive after the channel has been left; it is dropped.
    if (entry == channels.end()) return;
    for (const auto& message : update.messages) {
        if (!message) continue;
        translatePhrase(*message);
        entry->second.addMessageToHistory(message);
    }
    entry->second.notifySubscribers();
}

void ChatService::ChatChannel::addMessageToHistory(std::shared_ptr<ChatMessage> message) {
    // Done here because received and device-only messages both pass through this method.
    if (message->sender) message->sender->imageUrl = securedPictureAddress(message->sender->imageUrl);
    // A message that is delivered again keeps its first place and isn't shown twice.
    if (std::ranges::find(chatHistory, message->id, &ChatMessage::id) != chatHistory.end()) return;
    chatHistory.push_back(std::move(message));
    // Each call adds at most one message, so removing the oldest is enough to stay within the
    // limit.
    if (chatHistory.size() > MAX_PAST_MESSAGES) chatHistory.erase(chatHistory.begin());
}

void ChatService::ChatChannel::notifySubscribers() const {
    // The handlers run in a later frame, when the channel may have changed or gone, so they get a
    // copy of the history.
    subscriptions.notifySubscribers([history = chatHistory](ChatChannelSubscription& subscription) {
        if (subscription.messagesUpdatedHandler) subscription.messagesUpdatedHandler(history);
    });
}

// ---- writing ----

Promise<SendChatMessageResult> ChatService::sendMessage(const Subscription& subscription, ChatMessage message) {
    // A missing subscription and one whose channel isn't joined end alike, in a rejected promise.
    const auto entry = subscription ? channels.find(subscription->channelId) : channels.end();
    if (entry == channels.end()) return rejectedWith<SendChatMessageResult>("Invalid chat subscription");
    const Instant now = TimeUtil::now();
    if (isSpamMessage(now)) {
        // Counting down gives each held-back message an id of its own; with a repeated one, the
        // history would discard the second as a duplicate.
        message.id = --currentInvalidMessageId;
        message.sender = chatUser;
        message.timestamp = now;
        entry->second.addMessageToHistory(std::make_shared<ChatMessage>(std::move(message)));
        entry->second.notifySubscribers();
        // Looks like a success to the caller: there is no exception, and the id is the local
        // negative one.
        return Promise<SendChatMessageResult>::resolved({currentInvalidMessageId, now, std::nullopt});
    }
    return runCommand(SendChatMessageCommand({subscription->channelId, message.payload, message.metadata}))
        .then(*this, [this](const SendChatMessageResult& result) {
            // Published even though the set of disabled channels hasn't changed here, so that
            // listeners look at the state again. The result goes on to the caller with its
            // exception.
            if (result.exception && result.exception->errorCode == "CHAT_DISABLED") republish<ChatDisabledUpdatedEvent>();
            return result;
        });
}

// Counts earlier messages within each rule's window. With 3 allowed in 10 seconds and messages at
// 0, 4 and 8, one at 9 is spam; at 11 the first has expired, two remain, and it passes. A message
// exactly 10 seconds old still counts. Refused messages aren't recorded, so trying again doesn't
// prolong the wait.
bool ChatService::isSpamMessage(Instant now) {
    // With checking switched off there are no rules, so every message passes, but its time is
    // still recorded.
    const auto rules = enforceAnitSpam ? setting(&GlobalGameData::chatAntiSpamSettings) : std::vector<AntiSpamParams>();
    const auto isWithin = [now](const AntiSpamParams& rule) {
        return [now, &rule](Instant sent) { return (now - sent).totalSeconds() <= rule.durationInSecs; };
    };
    // Times outside the last rule's window are dropped before any rule counts them, so the last
    // rule must have the longest window.
    if (!rules.empty()) std::erase_if(lastSubmitTimes, std::not_fn(isWithin(rules.back())));
    for (const AntiSpamParams& rule : rules)
        if (std::ranges::count_if(lastSubmitTimes, isWithin(rule)) >= rule.maxAllowed) return true;
    lastSubmitTimes.push_back(now);
    return false;
}

// ---- what is allowed ----

void ChatService::takeConfiguration(const VantelUpdatedEvent& configuration) {
    // A configuration without this key leaves the present value alone.
    if (configuration.configs.contains("chatAlphaNumericOnly"))
        globalChatEmojiDisabled = configuration["chatAlphaNumericOnly"].boolVal;
    const auto kinds = tryFromJson<std::vector<std::string>>(configuration["chatChannelsDisabled"].stringVal);
    // A list that can't be read changes nothing, whereas a readable empty one enables all channels
    // again.
    if (!kinds) return;
    const std::set<std::string> disabled(kinds->begin(), kinds->end());
    // The exchange stores the new set and yields the old one, so the event goes out only on a real
    // change. As these are sets, order and repeats in the list don't matter.
    if (std::exchange(chatChannelsDisabled, disabled) != disabled) republish<ChatDisabledUpdatedEvent>();
}

bool ChatService::isChatChannelEnabled(ViewContext viewContext) const {
    // ALL stays enabled even when both kinds are disabled.
    if (viewContext == ViewContext::ALL) return true;
    return !chatChannelsDisabled.contains(viewContext == ViewContext::BATTLE ? "battle" : "guilds");
}

InGameChatData ChatService::getInGameChatData() const {
    InGameChatData data;
    addPhrases(data.allowableChatItems, "chat-text-");
    // Copied before the private phrases are added, so those are allowed but not offered to the
    // player.
    data.filteredAllowableChatItems = data.allowableChatItems;
    addPhrases(data.allowableChatItems, "private-chat-text-");
    // Emojis are numbered by their place in the setting, and both lists share the same object.
    int id = 0;
    for (const std::string& url : setting(&GlobalGameData::inGameChatEmojis)) {
        const auto emoji = std::make_shared<EmojiChatItem>(id++, url);
        data.allowableChatItems.push_back(emoji);
        data.filteredAllowableChatItems.push_back(emoji);
    }
    return data;
}
