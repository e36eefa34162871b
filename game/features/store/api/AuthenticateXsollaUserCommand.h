// Turns what the web store's link has brought into a token by which the web store knows the player.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/online/net/ClientCommand.h"

struct AuthenticateXsollaUserParams {
    static void describe(TypeDescription<AuthenticateXsollaUserParams>& type);
    std::string operationPayload;
};
struct AuthenticateXsollaUserResult {
    static void describe(TypeDescription<AuthenticateXsollaUserResult>& type);
    std::string token;
};
struct AuthenticateXsollaUserCommand : ClientCommand<AuthenticateXsollaUserParams, AuthenticateXsollaUserResult> {
    using ClientCommand::ClientCommand;
};
