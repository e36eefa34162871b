// Joining a chat channel and writing to it. Its last lines, and then each new one, come on the topic.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/JsonValue.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ClientCommand.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// Shared by the start and the stop command, which need nothing but the channel.
struct ChatChannelParams {
    static void describe(TypeDescription<ChatChannelParams>& type);
    std::string channelId;
};
// Carries no messages, only a possible refusal. ChatService doesn't act on it: a refused channel
// simply gets no lines.
struct StartChatChannelSubscriptionResult {
    static void describe(TypeDescription<StartChatChannelSubscriptionResult>& type);
    std::optional<ServiceException> exception;
};
struct StartChatChannelSubscriptionCommand
    : ClientCommand<ChatChannelParams, StartChatChannelSubscriptionResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
// Has an empty result, and ChatService forgets the channel without waiting for the answer.
struct StopChatChannelSubscriptionCommand : ClientCommand<ChatChannelParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct SendChatMessageParams {
    static void describe(TypeDescription<SendChatMessageParams>& type);
    std::string channelId;
    // Held through the base type, so a text and a ready-made item travel in the same command.
    std::shared_ptr<ChatMessage::Payload> payload;
    std::optional<OrderedMap<std::string, JsonValue>> metadata = std::nullopt;
};
// A refusal arrives as a value in exception while the promise still resolves, so callers must look
// there before taking the message as sent. For a message kept on this device, ChatService fills in
// a negative id and the local time itself.
struct SendChatMessageResult {
    static void describe(TypeDescription<SendChatMessageResult>& type);
    std::int64_t sentMessageId = 0;
    Instant sentMessageTimestamp;
    std::optional<ServiceException> exception;
};
struct SendChatMessageCommand : ClientCommand<SendChatMessageParams, SendChatMessageResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct ChatChannelUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<ChatChannelUpdatedMessage>& type);
    // All channels share one topic, so this id decides whose history the messages join.
    // ChatService drops an update for a channel it hasn't joined.
    std::string channelId;
    // Entries can be null, and the receiver skips those.
    std::vector<std::shared_ptr<ChatMessage>> messages;
    std::optional<ServiceException> exception;
};

struct ChatTopic : GameServerTopic {
    explicit ChatTopic(ServerProxy& proxy) : GameServerTopic(proxy, "chat") {}
};
