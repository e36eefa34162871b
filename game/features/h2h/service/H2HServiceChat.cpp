// The head-to-head service: the chat of its match.
#include <algorithm>
#include <limits>

#include "game/core/text/NumberedTexts.h"
#include "game/features/h2h/service/H2HService.h"
#include "game/table/hud/H2HChatBubble.h"

namespace {

// May be null, and the callers test for it. Joining and leaving a chat thus work without a chat
// service, whereas the functions that can't do without one use service<ChatServiceApi>().
ChatServiceApi* chatService() { return ServiceLocator::safeGetService<ChatServiceApi>(); }

}  // namespace

// Needs a session with its match info, as neither is tested. A second call for the same session
// returns early and so keeps the bubbles' history.
void H2HService::joinChat() {
    const std::string& channelId = session->matchInfo->chatChannelId;
    if (session->chatChannelSubscription() || channelId.empty() || !chatService()) return;
    // Before registering, so that no message of the new channel is measured against the old
    // history or wiped along with it.
    H2HChatBubble::resetChatMessageHistory();
    // The subscription can outlive the service, so the callback holds a Ref and tests it before
    // publishing.
    const auto tell = [service = Ref(this)](const ChatMessages& messages) {
        if (service) service->publish(H2HChatMessagesUpdatedEvent{{}, messages});
    };
    // Kept in the session because leaveChat() must unregister this very object.
    session->chatChannelSubscription() = std::make_shared<ChatChannelSubscription>(ChatChannelSubscription{channelId, tell});
    chatService()->registerSubscription(session->chatChannelSubscription());
}

void H2HService::leaveChat(const std::shared_ptr<H2HMatchSession>& matchSession) {
    // Emptying the slot first makes a second call harmless: it finds null and leaves the history
    // alone.
    const auto subscription = std::exchange(matchSession->chatChannelSubscription(), nullptr);
    if (!subscription) return;
    if (chatService()) chatService()->unregisterSubscription(subscription);
    H2HChatBubble::resetChatMessageHistory();
}

const InGameChatData& H2HService::getInGameChatData() {
    if (!inGameChatData) inGameChatData = service<ChatServiceApi>().getInGameChatData();
    return *inGameChatData;
}

void H2HService::sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& chatItem) {
    // Shared pointers are compared by address, so the item must be one out of the cached list; an
    // equal one made elsewhere is refused.
    if (!sessionCopy || !inGameChatData || std::ranges::count(inGameChatData->allowableChatItems, chatItem) == 0) return;
    service<ChatServiceApi>()
        .sendMessage(sessionCopy->chatChannelSubscription(), ChatMessage(chatItem))
        .done(*this, [](const auto&) {}, [](std::exception_ptr) {});  // a lost greeting is no reason for a popup
}

// Under a number that no message of the channel has, or a bubble would take it for one that it has shown.
void H2HService::fakeUserRematch() {
    showLineOf({currentUser()->id, currentUser()->username, ""}, requestedRematchChatId,
               std::numeric_limits<std::int64_t>::min());
}

void H2HService::rejectBotRematch() {
    // Uses sessionCopy, which is still there once the match is over.
    if (sessionCopy) showLineOf({sessionCopy->opponentUserId, "bot", ""}, rejectedRematchChatId, 0);
}

// Publishes the line as the same event that real chat messages cause, so subscribers handle both
// alike. Nothing is sent to the channel.
void H2HService::showLineOf(ChatUser sender, const char* phraseId, std::int64_t messageId) {
    const std::string words = localizedInAnyWords(LocManager::getKey("ingamechat", phraseId));
    const auto message = std::make_shared<ChatMessage>(std::make_shared<PreCannedTextChatItem>(phraseId, words));
    message->id = messageId;
    message->sender = std::move(sender);
    publish(H2HChatMessagesUpdatedEvent{{}, {message}});
}
