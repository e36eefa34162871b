// Puts a line into the server's log.
#pragma once
#include <string>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/net/ClientCommand.h"

struct LogParams {
    static void describe(TypeDescription<LogParams>& type);
    std::string message;
    Instant clientTime;
};
// Its kind is given as concurrent, where `StartLocDataSubscriptionCommand` leaves the default. The
// result type is `Empty`, as the sender needs nothing back.
struct LogCommand : ClientCommand<LogParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
