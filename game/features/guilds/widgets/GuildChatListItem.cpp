/*
 * Turns chat messages into rows for the guild chat and shows them. `GuildChatListItemData::of`
 * chooses text, type and template from the payload, and `GuildChatListItem` later writes that row
 * into its fields. The row keeps the message itself, from which the widget takes the time and the
 * sender, and a periodic ping renews the age shown.
 */
#include "game/features/guilds/widgets/GuildChatListItem.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/guilds/widgets/GuildUtils.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/ProfilePicController.h"

using enum GuildChatListItemData::GuildMessageType;

// Returns null when there is nothing to show, so callers must check. That covers blank text and
// also a payload that is neither an event nor written text, since no branch then fills `message`.
std::shared_ptr<GuildChatListItemData> GuildChatListItemData::of(std::shared_ptr<ChatMessage> message,
                                                                 const GuildInfo& guild) {
    const auto row = std::make_shared<GuildChatListItemData>();
    const std::optional<ChatUser>& sender = message->sender;
    row->username = sender ? NameUtil::trimToLength(sender->name) : localized("common.unknown");
    row->isLocalPlayer = sender && sender->id == currentUser()->id;
    if (const InGameChatItem* const event = message->inGameChatItem()) {
        // The name is escaped because it stands inside markup: a name containing tags would
        // otherwise alter the line's format.
        row->message = event->getChatLoc("<b><color=ink>" + Text::escape(row->username) + "</color></b>");
        row->messageType = ChatItem_Automated;
        row->templateName = "ui_clubs_chat_item_systemMessage";
    } else if (const auto* const written = dynamic_cast<const ChatMessage::TextPayload*>(message->payload.get())) {
        row->message = service<ChatServiceApi>().shownText(written->text);
        if (sender) row->senderRole = guild.getGuildMemberRole(sender->id);
        row->messageType = row->isLocalPlayer ? ChatItem_User : ChatItem_Other;
        row->templateName = row->isLocalPlayer ? "ui_clubs_chat_item_userSelf" : "ui_clubs_chat_item_otherUser";
    }
    // Moved only now, since `sender` and the payload pointers above are reached through `message`.
    // They point into the object that the row now owns.
    row->messageData = std::move(message);
    return isBlank(row->message) ? nullptr : row;
}

void GuildChatListItem::describe(TypeDescription<GuildChatListItem>& type) {
    using C = GuildChatListItem;
    type.name("GuildChatListItem")
        .base<Component>()
        .field("userNameField", &C::userNameField)
        .field("timestampField", &C::timestampField)
        .field("messageField", &C::messageField, required)
        .field("userClubRoleField", &C::userClubRoleField)
        .field("profilePic", &C::profilePic);
}

void GuildChatListItem::onWake() {
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { showAge(); });
}

// Runs on each ping as well as from `setData`, so it must cope with a widget that has no message
// yet: an empty `sent` clears the text.
void GuildChatListItem::showAge() {
    if (timestampField)
        timestampField->setText(sent ? TimeUtilFormatter::timeElapsedFormat(TimeUtil::now() - *sent) : "");
}

void GuildChatListItem::setData(LazyGeneralItemModel& model) {
    const auto& data = dynamic_cast<const GuildChatListItemData&>(model);
    const bool isAutomated = data.messageType == ChatItem_Automated;
    // Automated lines carry the markup added by `of` and need it interpreted. Players' text is set
    // literally, so tags that they type have no effect.
    isAutomated ? messageField->setText(data.message) : messageField->setLiteralText(data.message);
    if (userNameField)
        userNameField->setLiteralText(isAutomated ? localized("guilds.chat-automated-title") : data.username);
    // Set before `showAge`, which would otherwise show the age of the message this widget held
    // before.
    sent = data.messageData->timestamp;
    showAge();
    if (userClubRoleField) {
        userClubRoleField->setText(GuildUtils::getGuildRoleName(data.senderRole));
        userClubRoleField->setColor(GuildUtils::getGuildRoleColor(data.senderRole));
    }
    const std::optional<ChatUser>& sender = data.messageData->sender;
    if (profilePic) profilePic->setUserAndImage(sender ? sender->id : "").done();
}
