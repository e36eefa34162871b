// Removes a message from the player's inbox.
#pragma once
#include "game/online/net/ClientCommand.h"

struct ClearUserMessageItemParams {
    static void describe(TypeDescription<ClearUserMessageItemParams>& type);
    std::string messageId;
};
struct ClearUserMessageItemCommand : ClientCommand<ClearUserMessageItemParams> {
    using ClientCommand::ClientCommand;
};
