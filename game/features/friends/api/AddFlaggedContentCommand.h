// A player's report about another one.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/core/errors/ServiceException.h"
#include "game/online/net/ClientCommand.h"

// Defines the command that reports a player. The report names the player, one or more areas as
// reasons, and notes; a wrapper makes it the command's parameters, and the result says how it
// went.
enum class ReportedArea { PLAYER_PICTURE, PLAYER_NAME, GUILD_PICTURE, GUILD_NAME, CHAT };
void describe(EnumDescription<ReportedArea>& type);

struct FlaggedContentParams {
    static void describe(TypeDescription<FlaggedContentParams>& type);
    std::string flaggedUserId;
    std::vector<ReportedArea> reasons;
    std::string notes;
    // Optional, so a report without context differs from one whose context is an empty text.
    std::optional<std::string> context;
};
struct AddFlaggedContentParams {
    static void describe(TypeDescription<AddFlaggedContentParams>& type);
    FlaggedContentParams flaggedContentParams;
};
struct AddFlaggedContentResult {
    static void describe(TypeDescription<AddFlaggedContentResult>& type);
    // Starts as false, so a result that nobody has filled in doesn't pass for a success.
    bool success = false;
    std::optional<ServiceException> exception;
};
struct AddFlaggedContentCommand
    : ClientCommand<AddFlaggedContentParams, AddFlaggedContentResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
