/*
 * Joins the channel of the player's club, turns incoming messages into list rows and sends what he
 * writes. setData fetches the club, joins or leaves by the chat setting, then subscribes to later
 * changes. A held chatChannelSubscription means that the chat is joined: joining, leaving and
 * sending all go by it. cleanup and onDestroy both end in leaveChat.
 */
#include "game/features/guilds/screens/GuildChatController.h"

#include "engine/canvas/EventSystem.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/guilds/widgets/GuildChatListItem.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

using namespace GuildUtils;

namespace {

constexpr std::size_t mostLines = 200;
constexpr float nearTheEnd = 200;  // units from it, within which the list follows new lines

ChatServiceApi& chat() { return service<ChatServiceApi>(); }

}  // namespace

void GuildChatController::describe(TypeDescription<GuildChatController>& type) {
    using C = GuildChatController;
    type.name("GuildChatController")
        .base<Component>()
        .field("adapter", &C::adapter, required)
        .field("sendButton", &C::sendButton, required)
        .field("onShowNoData", &C::onShowNoData)
        .field("onChatOn", &C::onChatOn)
        .field("onChatOff", &C::onChatOff)
        .operation("onChatBtn", &C::onChatBtn);
}

Task<> GuildChatController::setData() {
    const int request = newest.begin();
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    newest.require(*this, request);
    guildInfo = info;
    // guildInfo has to be set by now, as the handler reads the channel id from it; events are
    // followed only afterwards for the same reason.
    handleChatEnabledUpdatedEvent();
    followSettingAndRoles();
}

void GuildChatController::followSettingAndRoles() {
    EventHub::instance()->subscribe<ChatDisabledUpdatedEvent>(*this,
                                                              [this](const auto&) { handleChatEnabledUpdatedEvent(); });
    EventHub::instance()->subscribe<UserGuildUpdatedEvent>(*this, [this](const auto&) {
        // The new info serves rows built from later messages; the joined channel stays as it is.
        newest.follow(*this, getActiveGuildInfo(), [this](const GuildServiceApi::Info& info) { guildInfo = info; });
    });
}

void GuildChatController::cleanup() {
    GuildScreenStateController::cleanup();
    cancelKeyboard();
    EventHub::instance()->unsubscribe(*this);
    leaveChat();
}

void GuildChatController::handleChatEnabledUpdatedEvent() {
    const bool isEnabled = chat().isChatChannelEnabled(ViewContext::GUILDS) && !guildInfo->chatChannelId.empty();
    (isEnabled ? onChatOn : onChatOff).raise();
    if (isEnabled) return joinChat();
    leaveChat();
    adapter->data.Clear();
    onShowNoData.raise(false);
}

void GuildChatController::joinChat() {
    // Setting events can repeat, and a held subscription must not be doubled or its lines wiped.
    if (chatChannelSubscription) return;
    adapter->data.Clear();
    // The ids go with the lines: if kept, they would make messages delivered again after a rejoin
    // look known, and the list would stay without them.
    existingMessageIds.clear();
    chatChannelSubscription = std::make_shared<ChatChannelSubscription>(ChatChannelSubscription{
        guildInfo->chatChannelId, [this](const ChatMessages& messages) { handleChatMessagesUpdated(messages); }});
    chat().registerSubscription(chatChannelSubscription);
    if (adapter->data.Count() == 0) onShowNoData.raise(false);  // not before the server has said so
}

void GuildChatController::leaveChat() {
    // The member is emptied first, so a second call, as from onDestroy after cleanup, unregisters
    // nothing.
    const ChatServiceApi::Subscription subscription = std::exchange(chatChannelSubscription, nullptr);
    auto* const service = ServiceLocator::safeGetService<ChatServiceApi>();
    if (subscription && service) service->unregisterSubscription(subscription);
}

// Who has scrolled back to read stays there, unless the new line is his own.
void GuildChatController::handleChatMessagesUpdated(const ChatMessages& messages) {
    std::vector<std::shared_ptr<GuildChatListItemData>> rows;
    for (const std::shared_ptr<ChatMessage>& message : messages) {
        if (!existingMessageIds.insert(message->id).second) continue;
        if (auto row = GuildChatListItemData::of(message, *guildInfo)) rows.push_back(std::move(row));
    }
    // Sorts the new batch alone; equal timestamps keep their order of arrival, and lines already
    // shown aren't moved.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->messageData->timestamp; });
    auto& lines = adapter->data;
    if (!rows.empty()) {
        // Measured before the insertion lengthens the list: with a range of 1000, a scroll of 850
        // leaves 150 and follows, one of 700 leaves 300 and stays.
        const bool follows = adapter->range().y - adapter->scrolled().y < nearTheEnd || rows.back()->isLocalPlayer;
        lines.InsertItemsAtEnd(rows);
        // Drops lines from the front: 195 and 10 new ones make 205, so the first 5 go. Their ids
        // stay known, so they aren't added again.
        if (std::cmp_greater(lines.Count(), mostLines))
            lines.RemoveItems(0, lines.Count() - static_cast<int>(mostLines));
        if (follows) adapter->ScrollTo(lines.Count() - 1, false, true).done();
    }
    onShowNoData.raise(lines.Count() == 0);
}

void GuildChatController::onChatBtn() {
    askForMessage(*this, [this](std::string text) { sendChatMessage(std::move(text)); });
    // Read after askForMessage, which opens the keyboard; held weakly, so onFrame finds nothing
    // once it is gone.
    draft = device().keyboard.current();
}

// The keyboard locks the screen, and yet who presses the arrow means to send.
void GuildChatController::onFrame() {
    const auto open = draft.lock();
    const Input& input = gameInput();
    if (open && input.mouseDown(0) && contains(*sendButton, input.mousePosition(), canvasCamera(sendButton->object())))
        open->close(KeyboardStatus::Done);
}

void GuildChatController::sendChatMessage(std::string message) {
    // The chat may have been switched off while he was writing; the text is then dropped.
    if (!chatChannelSubscription) return;
    const auto tellIfMuted = [](const SendChatMessageResult& result) {
        if (result.exception && result.exception->errorCode == "USER_MUTED") showNotice("chat.message.muted");
    };
    chat().sendMessage(chatChannelSubscription, ChatMessage(std::move(message))).done(*this, tellIfMuted, [] {});
}
