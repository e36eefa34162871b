/*
 * Binds the members of the chat's commands, results and pushed message to the names they have in
 * the data exchanged with the server. The names are plain strings, so renaming a member doesn't
 * change the format, while changing a string does.
 */
#include "game/features/chat/api/ChatCommands.h"

#include "engine/types/TypeDescription.h"

void ChatChannelParams::describe(TypeDescription<ChatChannelParams>& type) {
    type.field("channelId", &ChatChannelParams::channelId);
}

void StartChatChannelSubscriptionResult::describe(TypeDescription<StartChatChannelSubscriptionResult>& type) {
    type.field("exception", &StartChatChannelSubscriptionResult::exception);
}

void SendChatMessageParams::describe(TypeDescription<SendChatMessageParams>& type) {
    type.field("channelId", &SendChatMessageParams::channelId)
        .field("payload", &SendChatMessageParams::payload)
        .field("metadata", &SendChatMessageParams::metadata);
}

void SendChatMessageResult::describe(TypeDescription<SendChatMessageResult>& type) {
    type.field("sentMessageId", &SendChatMessageResult::sentMessageId)
        .field("sentMessageTimestamp", &SendChatMessageResult::sentMessageTimestamp)
        .field("exception", &SendChatMessageResult::exception);
}

// The variant's name tells this message from other application messages, so it is as much a part
// of the format as the field names.
void ChatChannelUpdatedMessage::describe(TypeDescription<ChatChannelUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("ChatChannelUpdatedMessage")
        .field("channelId", &ChatChannelUpdatedMessage::channelId)
        .field("messages", &ChatChannelUpdatedMessage::messages)
        .field("exception", &ChatChannelUpdatedMessage::exception);
}
