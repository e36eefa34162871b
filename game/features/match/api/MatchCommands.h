// The commands of the match service. None but a shot and a forfeit wait for another command.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/net/ClientCommand.h"

struct MatchIdParams {
    static void describe(TypeDescription<MatchIdParams>& type);
    std::string matchId;
};

struct MatchProcessedResult {
    static void describe(TypeDescription<MatchProcessedResult>& type);
    bool processed = false;  // false: it didn't fit the state of the match
};

struct GetMatchInfoCommand : ClientCommand<MatchIdParams, MatchInfo, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The server begins with the events that tell how the match stands.
struct StartMatchSubscriptionCommand : ClientCommand<MatchIdParams, MatchProcessedResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
    bool isOfMatch() const override { return true; }
};

struct StopMatchSubscriptionCommand : ClientCommand<MatchIdParams, MatchProcessedResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
    bool isOfMatch() const override { return true; }
};

struct ProcessUserMatchActionParams {
    static void describe(TypeDescription<ProcessUserMatchActionParams>& type);
    std::shared_ptr<UserMatchAction> action;
};
// A shot and a forfeit are persistent: they count, whatever becomes of the connection and of the game. The rest isn't:
// after a restart it would be out of date.
struct ProcessUserMatchActionCommand : SerializableClientCommand {
    using Params = ProcessUserMatchActionParams;
    using Result = MatchProcessedResult;
    static void describe(TypeDescription<ProcessUserMatchActionCommand>& type);
    explicit ProcessUserMatchActionCommand(Params parameters = {}) : parameters(std::move(parameters)) {}
    bool isOfMatch() const override { return true; }

    Params parameters;

protected:
    CommandKind kind() const override;
};

struct RejectUserLobbyInviteParams {
    static void describe(TypeDescription<RejectUserLobbyInviteParams>& type);
    std::string userLobbyId;
};
struct RejectUserLobbyInviteCommand : ClientCommand<RejectUserLobbyInviteParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct DeferMatchInviteParams {
    static void describe(TypeDescription<DeferMatchInviteParams>& type);
    std::string userLobbyId;
    std::string gameState;  // what the player is busy with
};
struct DeferMatchInviteCommand : ClientCommand<DeferMatchInviteParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
