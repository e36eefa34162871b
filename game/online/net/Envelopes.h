// The messages that belong to no topic, and the envelope of every answer over HTTP.
#pragma once
#include "engine/data/Instant.h"
#include "engine/types/JsonValue.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ClientCommand.h"
#include "game/online/net/OOSCode.h"

// An error of the server that answers no command.
struct ServerErrorMessage : ApplicationMessage {
    static void describe(TypeDescription<ServerErrorMessage>& type);
    std::optional<ServiceException> exception;
};

struct ClientCommandRequest : ApplicationMessage {
    static void describe(TypeDescription<ClientCommandRequest>& type);
    std::string toString() const override;
    std::shared_ptr<SerializableClientCommand> command;
};

struct ClientCommandResponse : ApplicationMessage {
    static void describe(TypeDescription<ClientCommandResponse>& type);
    std::string toString() const override;

    std::string commandMessageId;  // the id of the request, not that of its command
    OOSCode oosCode = OOSCode::NONE;
    RawJson result;  // missing counts as an error, also for a command that returns nothing
    std::optional<ServiceException> exception;
    RawJson sideband;  // what has changed of the user
};

struct ServiceResponse {
    static void describe(TypeDescription<ServiceResponse>& type);

    OOSCode oosCode = OOSCode::NONE;
    RawJson result;
    std::optional<ServiceException> exception;
    Instant serverTime;
};
