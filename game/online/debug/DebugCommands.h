// What developers and testers may ask of the server.
#pragma once
#include <optional>

#include "game/core/errors/ServiceException.h"
#include "game/online/config/LogCommand.h"
#include "game/online/net/ClientCommand.h"

// Takes no parameters. `DebugService::resetUser` also resets the sound and radio settings on the
// device once this has succeeded.
struct ResetUserCommand : ClientCommand<Empty> {};

struct ResetFriendDataCommand : ClientCommand<Empty> {};

struct BigLogResult {
    static void describe(TypeDescription<BigLogResult>& type);
    std::string result;
};
// Carries the same parameters as the plain log command, but brings a text back.
struct BigLogCommand : ClientCommand<LogParams, BigLogResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// `DebugService` fills this by position, so the order of the fields matters. Swapping two of the
// same type, such as `amount` and `longValue`, would still compile and send the wrong values.
struct SetUserValueParams {
    static void describe(TypeDescription<SetUserValueParams>& type);
    std::string valueType;
    std::string subType;
    std::string subType2;
    std::int64_t amount = 0;
    // 0 also stands for a value that the caller left out.
    std::int64_t longValue = 0;
};
struct SetUserValueCommand : ClientCommand<SetUserValueParams> {
    using ClientCommand::ClientCommand;
};

struct SetTourValueCommand : ClientCommand<SetUserValueParams> {
    using ClientCommand::ClientCommand;
};

// Filled by position too: type, subtype, amount.
struct FakeRewardParams {
    static void describe(TypeDescription<FakeRewardParams>& type);
    std::string valueType;
    std::string subType;
    int amount = 0;
};
struct FakeRewardCommand : ClientCommand<FakeRewardParams> {
    using ClientCommand::ClientCommand;
};

struct ScheduleBattleParams {
    static void describe(TypeDescription<ScheduleBattleParams>& type);
    int secsUntilStart = 0;
};
struct ScheduleBattleCommand : ClientCommand<ScheduleBattleParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The service sets one of the two flags per call and leaves the other false, so that one request
// does not touch both options.
struct SetH2HMatchDebugOptionsParams {
    static void describe(TypeDescription<SetH2HMatchDebugOptionsParams>& type);
    std::string matchId;
    bool forceCpuHoleOutNextShot = false;
    bool toggleEnableCpuSlowPlay = false;
};
struct SetH2HMatchDebugOptionsResult {
    static void describe(TypeDescription<SetH2HMatchDebugOptionsResult>& type);
    // The state after the command, which a caller of the toggle needs because it does not send the
    // wanted state.
    bool cpuSlowPlayEnabled = false;
    // A refusal can arrive inside an answer that itself succeeded, so it must be checked before
    // the flag is used.
    std::optional<ServiceException> exception;
};
struct SetH2HMatchDebugOptionsCommand : ClientCommand<SetH2HMatchDebugOptionsParams, SetH2HMatchDebugOptionsResult> {
    using ClientCommand::ClientCommand;
};
