// Asks for an account to be deleted. When that happens is the server's to say.
#pragma once
#include "engine/data/Instant.h"
#include "game/online/net/ClientCommand.h"

enum class DeletionState { NONE, PENDING, DELETED };
void describe(EnumDescription<DeletionState>& type);

struct UserDeletionStatus {
    static void describe(TypeDescription<UserDeletionStatus>& type);
    DeletionState state{};
    std::optional<Instant> scheduledTime = {};
};

struct RequestAccountDeletionParams {
    static void describe(TypeDescription<RequestAccountDeletionParams>& type);
    bool doDeletion = false;  // false takes a request back
};
struct RequestAccountDeletionCommand : ClientCommand<RequestAccountDeletionParams> {
    using ClientCommand::ClientCommand;
};

struct GetAccountDeletionStatusResult {
    static void describe(TypeDescription<GetAccountDeletionStatusResult>& type);
    UserDeletionStatus status;
};
struct GetAccountDeletionStatusCommand : ClientCommand<Empty, GetAccountDeletionStatusResult> {
    using ClientCommand::ClientCommand;
};
