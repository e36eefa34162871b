/*
 * Describes the chat's items, payloads and messages for serialisation, and gives them their
 * behaviour. A message wraps its text or item in a payload when it is constructed, and
 * inGameChatItem() takes that wrapping off again. The kinds are told apart by dynamic_cast, both
 * for payloads and for items. Club events turn themselves into a localized line, given the
 * member's name.
 */
#include "game/features/chat/api/ChatMessage.h"

#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"

namespace {

// Builds the key from the event: "join" reads the text "guilds.chat-message-join" and puts the
// name in place of its user parameter.
std::string clubLine(const std::string& what, const std::string& user) {
    return localized("guilds.chat-message-" + what, {{"user", user}});
}

}  // namespace

// The base has no fields of its own; each kind attaches itself to it with variantOf.
void InGameChatItem::describe(TypeDescription<InGameChatItem>&) {}

void EmojiChatItem::describe(TypeDescription<EmojiChatItem>& type) {
    type.variantOf<InGameChatItem>("EmojiChatItem")
        .field("id", &EmojiChatItem::id)
        .field("imageUrl", &EmojiChatItem::imageUrl);
}

// The text travels along, but ChatService replaces it on receipt with the phrase in the reader's
// language, found by id.
void PreCannedTextChatItem::describe(TypeDescription<PreCannedTextChatItem>& type) {
    type.variantOf<InGameChatItem>("PreCannedTextChatItem")
        .field("id", &PreCannedTextChatItem::id)
        .field("text", &PreCannedTextChatItem::text);
}

// The event has no data, so the variant's name is all that tells it from the other kinds.
void GuildUserJoinedChatItem::describe(TypeDescription<GuildUserJoinedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserJoinedChatItem");
}

void GuildUserLeftChatItem::describe(TypeDescription<GuildUserLeftChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserLeftChatItem");
}

void GuildUserKickedChatItem::describe(TypeDescription<GuildUserKickedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserKickedChatItem");
}

void GuildUserInvitedChatItem::describe(TypeDescription<GuildUserInvitedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserInvitedChatItem");
}

void GuildUserAcceptedChatItem::describe(TypeDescription<GuildUserAcceptedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserAcceptedChatItem");
}

void GuildUserDeclinedChatItem::describe(TypeDescription<GuildUserDeclinedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserDeclinedChatItem");
}

void GuildUserRoleChangedChatItem::describe(TypeDescription<GuildUserRoleChangedChatItem>& type) {
    type.variantOf<InGameChatItem>("GuildUserRoleChangedChatItem")
        .field("oldRole", &GuildUserRoleChangedChatItem::oldRole)
        .field("newRole", &GuildUserRoleChangedChatItem::newRole);
}

void ChatUser::describe(TypeDescription<ChatUser>& type) {
    type.field("id", &ChatUser::id).field("name", &ChatUser::name).field("imageUrl", &ChatUser::imageUrl);
}

void ChatMessage::describe(TypeDescription<ChatMessage>& type) {
    type.field("id", &ChatMessage::id)
        .field("sender", &ChatMessage::sender)
        .field("payload", &ChatMessage::payload)
        .field("timestamp", &ChatMessage::timestamp)
        .field("metadata", &ChatMessage::metadata);
}

void ChatMessage::Payload::describe(TypeDescription<Payload>&) {}

void ChatMessage::TextPayload::describe(TypeDescription<TextPayload>& type) {
    type.variantOf<Payload>("TextPayload").field("text", &TextPayload::text);
}

// The name in the data is "JsonNodePayload", unlike the struct's. Changing it to match would break
// the exchange with whoever uses the present name.
void ChatMessage::InGameChatItemPayload::describe(TypeDescription<InGameChatItemPayload>& type) {
    type.variantOf<Payload>("JsonNodePayload").field("inGameChatItem", &InGameChatItemPayload::inGameChatItem);
}

// Relies on GuildRole's values rising with rank. Equal roles take the "Demoted" wording, since
// only a greater newRole counts as a promotion.
std::string GuildUserRoleChangedChatItem::toString() const {
    return (newRole > oldRole ? "Promoted to " : "Demoted to ") + enumName(newRole) + " role!";
}

// Sets the payload alone: id stays 0, and sender and timestamp stay empty.
ChatMessage::ChatMessage(std::string text) {
    const auto content = std::make_shared<TextPayload>();
    content->text = std::move(text);
    payload = content;
}

// A null item still gets a payload; inGameChatItem() then returns null and the payload's
// toString() an empty string.
ChatMessage::ChatMessage(std::shared_ptr<InGameChatItem> inGameChatItem) {
    const auto content = std::make_shared<InGameChatItemPayload>();
    content->inGameChatItem = std::move(inGameChatItem);
    payload = content;
}

// The pointer belongs to the payload, so it mustn't outlive it. A message without a payload gives
// null as well, since dynamic_cast passes null through.
InGameChatItem* ChatMessage::inGameChatItem() const {
    const auto* const content = dynamic_cast<InGameChatItemPayload*>(payload.get());
    return content ? content->inGameChatItem.get() : nullptr;
}

// Defined here and not in the class, because dynamic_cast needs the complete type and
// EmojiChatItem is only declared at that point in the header.
const EmojiChatItem* InGameChatItem::getEmojiChatItem() const { return dynamic_cast<const EmojiChatItem*>(this); }
const PreCannedTextChatItem* InGameChatItem::getPreCannedTextChatItem() const {
    return dynamic_cast<const PreCannedTextChatItem*>(this);
}

std::string GuildUserJoinedChatItem::getChatLoc(const std::string& user) const { return clubLine("join", user); }
std::string GuildUserLeftChatItem::getChatLoc(const std::string& user) const { return clubLine("leave", user); }
std::string GuildUserKickedChatItem::getChatLoc(const std::string& user) const { return clubLine("kicked", user); }
std::string GuildUserInvitedChatItem::getChatLoc(const std::string& user) const { return clubLine("invited", user); }
std::string GuildUserAcceptedChatItem::getChatLoc(const std::string& user) const { return clubLine("accepted", user); }
std::string GuildUserDeclinedChatItem::getChatLoc(const std::string& user) const { return clubLine("declined", user); }
// Picks the line by the same comparison as toString(). The role's own name is localized too, under
// "guilds.role-" and its enum name in lower case, so a new role needs a text with that key.
std::string GuildUserRoleChangedChatItem::getChatLoc(const std::string& user) const {
    return localized(newRole > oldRole ? "guilds.chat-message-role-up" : "guilds.chat-message-role-down",
                     {{"user", user}, {"newRole", localized("guilds.role-" + toLower(enumName(newRole)))}});
}
