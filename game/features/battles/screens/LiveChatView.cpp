/*
 * Shows a battle's chat and lets the player write to it. init stores the channel and listens for
 * events, and refresh subscribes to the channel once chat is on. Each history the service then
 * delivers goes through handleChatMessagesUpdated, which adds a row for every message not seen
 * before. What the player types leaves through send, which uses the same subscription and so needs
 * it to exist. leave undoes all of this and must come before another battle is set up, since rows,
 * message IDs and subscription belong to one channel.
 */
#include "game/features/battles/screens/LiveChatView.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/data/Utf.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/ProfilePicController.h"

using Chat = LiveChatView;

namespace {

// A list scrolled to within 80 units of its end still counts as being at the end.
constexpr float nearTheBottom = 80, firstScrollSeconds = 0.1f, scrollSeconds = 0.5f;

ChatServiceApi& chatService() { return service<ChatServiceApi>(); }

}  // namespace

// ---- a row ----

void ChatListItem::describe(TypeDescription<ChatListItem>& type) {
    type.name("ChatListItem")
        .base<Component>()
        .field("nameField", &ChatListItem::nameField, required)
        .field("timestampField", &ChatListItem::timestampField, required)
        .field("messageField", &ChatListItem::messageField, required)
        .field("profilePic", &ChatListItem::profilePic, required);
}

// The sender must not be null; handleChatMessagesUpdated checks that before a row is made.
void ChatListItem::show(const ChatMessage& message) {
    // Trimming comes before escaping, so the cut cannot fall inside an escape sequence.
    nameField->setText(Text::escape(NameUtil::trimToLength(message.sender->name)));
    messageField->setText(Text::escape(chatService().shownText(message.payload->toString())));
    profilePic->setUserAndImage(message.sender->id).done();
    // A message without a timestamp counts as written now, so its age starts at zero.
    written = message.timestamp.value_or(TimeUtil::now());
    updateAge();
}

void ChatListItem::updateAge() {
    timestampField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::now() - written));
}

// ---- the panel ----

void LiveChatView::describe(TypeDescription<LiveChatView>& type) {
    type.name("LiveChatView")
        .base<Component>()
        .field("looks", &Chat::looks, required)
        .field("list", &Chat::list, required)
        .field("input", &Chat::input, required)
        .field("numCharacterField", &Chat::numCharacterField, required)
        .field("rowTemplate", &Chat::rowTemplate, required)
        .field("chatMessagePostedSfx", &Chat::chatMessagePostedSfx, required)
        .field("chatMessageSendSfx", &Chat::chatMessageSendSfx, required)
        .operation("sendChatMessage", &Chat::sendChatMessage);
}

void LiveChatView::onWake() {
    input->characterLimit = MAX_MESSAGE_LENGTH;
    input->onValueChanged.add(*this, [this](const std::string& text) { showCount(text); });
    input->onSubmit.add(*this, [this](const std::string&) { sendChatMessage(); });
}

void LiveChatView::init(const BattleConfig& battle) {
    // Clears what an earlier battle left, so a second init neither doubles the handlers nor mixes
    // two channels' rows.
    leave();
    chatChannelId = battle.chatChannelId;
    EventHub::instance()->subscribe<ChatDisabledUpdatedEvent>(*this, [this](const auto&) { refresh(); });
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) {
        for (const Ref<ChatListItem>& row : rows) row->updateAge();
    });
    // Comes last because it ends in refresh, which needs the new channel ID.
    disableChat(!battle.chatEnabled);
}

void LiveChatView::disableChat(bool chatDisabled) {
    isOnInBattle = !chatDisabled;
    refresh();
}

void LiveChatView::leave() {
    // This also runs on destruction, so the hub, the chat service and the input are each checked
    // before use.
    if (EventHub* const hub = EventHub::instance()) {
        hub->unsubscribe<ChatDisabledUpdatedEvent>(*this);
        hub->unsubscribe<PeriodicPingEvent>(*this);
    }
    auto* const chat = ServiceLocator::safeGetService<ChatServiceApi>();
    // The member is emptied before unregistering, so a repeated leave finds nothing to close.
    if (const auto open = std::exchange(chatChannelSubscription, nullptr); open && chat)
        chat->unregisterSubscription(open);
    for (const Ref<ChatListItem>& row : std::exchange(rows, {}))
        if (row) destroy(&row->object());
    // Without this, rejoining the same channel would treat its whole history as already shown and
    // leave the list empty.
    existingMessageIds.clear();
    if (input) input->cancel();
}

// A channel that has been joined is left only with the room.
void LiveChatView::refresh() {
    const bool isOn = isOnInBattle && !chatChannelId.empty() && chatService().isChatChannelEnabled(ViewContext::BATTLE);
    looks->show("unavailable", !isOn);
    looks->show("empty", rows.empty());
    // With a subscription in place only the looks change; switching chat off does not stop
    // messages from arriving, and switching it on again does not subscribe twice.
    if (!isOn || chatChannelSubscription) return;
    const auto show = [this](const ChatMessages& history) { handleChatMessagesUpdated(history); };
    chatChannelSubscription = std::make_shared<ChatChannelSubscription>(ChatChannelSubscription{chatChannelId, show});
    chatService().registerSubscription(chatChannelSubscription);
}

// The list follows new lines unless he has scrolled away from its end.
void LiveChatView::handleChatMessagesUpdated(const ChatMessages& history) {
    // Both answers are taken before rows are added, because new rows fill the list and lengthen
    // its range. With a range of 500, a position of 430 follows (at least 420) and 410 stays put.
    const bool isFirstFilling = rows.empty();
    const bool follows =
        !list->isDragged() && (list->isGliding() || list->scrolled().y >= list->range().y - nearTheBottom);
    const std::size_t known = existingMessageIds.size();
    for (const auto& message : history) {
        const auto* const written = dynamic_cast<const ChatMessage::TextPayload*>(message->payload.get());
        const bool isShown = written && !isBlank(chatService().shownText(written->text));
        // The ID is inserted last, so a message skipped for its text or missing sender is not
        // marked as seen and can still appear in a later history.
        if (isShown && message->sender && existingMessageIds.insert(message->id).second) addRow(*message);
    }
    looks->show("empty", rows.empty());
    // No new ID means no new row, so a repeated history neither plays a sound nor scrolls.
    if (existingMessageIds.size() == known) return;
    if (!isFirstFilling && list->object().isActiveSelf()) chatMessagePostedSfx->playClip();
    // The target is a function that reads the range when called, not a number fixed before the new
    // rows are laid out.
    if (isFirstFilling || follows)
        list->glideTo([view = list.get()] { return view->range().y; },
                      isFirstFilling ? firstScrollSeconds : scrollSeconds);
}

void LiveChatView::addRow(const ChatMessage& message) {
    GameAnalyticsUtils::sendAnalyticsBattleChatMessage(message);
    rows.emplace_back(instantiate(rowTemplate, &list->content->object())->getComponent<ChatListItem>())->show(message);
    // The 101st row pushes out the oldest. Its ID stays in existingMessageIds, otherwise the next
    // history would bring the row back at the bottom.
    if (rows.size() <= MOST_ROWS) return;
    destroy(&rows.front()->object());
    rows.pop_front();
}

// "hello" gives "5 / 140". Length is in UTF-16 units, so an emoji outside the basic plane counts
// as two. An empty input shows no count.
void LiveChatView::showCount(const std::string& text) {
    numCharacterField->setText(
        text.empty() ? "" : std::to_string(utf16Length(text)) + " / " + std::to_string(MAX_MESSAGE_LENGTH));
}

// A line that gets no answer is dropped.
Task<> LiveChatView::send() {
    const std::string text = input->text();
    // Only spaces count as blank here.
    if (!chatChannelSubscription || text.find_first_not_of(' ') == std::string::npos) co_return;
    input->deactivate();
    input->setText("");
    const auto sent = chatService().sendMessage(chatChannelSubscription, ChatMessage(text));
    // Waits for either outcome, so a rejected send is read from the state below instead of being
    // thrown here.
    co_await allSettled(std::vector{sent});
    // The view may have been destroyed during the wait, so no member may be touched before this
    // check.
    if (!isAlive() || sent.state() != PromiseState::resolved) co_return;
    // A resolved send can still carry a refusal. Only a muted player is told of it; other codes
    // end without sound or message.
    const auto& refusal = sent.value().exception;
    if (!refusal)
        chatMessageSendSfx->playClip();
    else if (refusal->errorCode == "USER_MUTED")
        tellPlayer("chat.message.muted", "common.alert").done();
}
