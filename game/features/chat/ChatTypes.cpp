/*
 * Makes the chat's types known to the type system and its topic to the network layer. Each
 * concrete item and payload has a line here, beside the commands and the pushed message, so a new
 * kind belongs in this list as well.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"

void registerChatTypes() {
    registerType<EmojiChatItem>();
    registerType<PreCannedTextChatItem>();
    registerType<GuildUserJoinedChatItem>();
    registerType<GuildUserLeftChatItem>();
    registerType<GuildUserKickedChatItem>();
    registerType<GuildUserInvitedChatItem>();
    registerType<GuildUserAcceptedChatItem>();
    registerType<GuildUserDeclinedChatItem>();
    registerType<GuildUserRoleChangedChatItem>();
    registerType<ChatMessage::TextPayload>();
    registerType<ChatMessage::InGameChatItemPayload>();
    registerType<StartChatChannelSubscriptionCommand>();
    registerType<StopChatChannelSubscriptionCommand>();
    registerType<SendChatMessageCommand>();
    registerType<ChatChannelUpdatedMessage>();
    registerTopic<ChatTopic>();
}
