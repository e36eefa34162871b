// Reporting a lucky shot, and that the player is at its table.
#pragma once
#include <optional>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/online/net/ClientCommand.h"

// It outlasts a restart, so that a shot that was played is always reported.
struct TakeLuckyShotParams {
    static void describe(TypeDescription<TakeLuckyShotParams>& type);
    std::optional<int> targetIndexAchieved;  // none for a miss
};
struct TakeLuckyShotResult {
    static void describe(TypeDescription<TakeLuckyShotResult>& type);
    LuckyShotReward reward{};
    std::optional<ServiceException> exception;
};
struct TakeLuckyShotCommand : ClientCommand<TakeLuckyShotParams, TakeLuckyShotResult, CommandKind::persistent> {
    using ClientCommand::ClientCommand;
};

struct SetLuckyShotSessionStateParams {
    static void describe(TypeDescription<SetLuckyShotSessionStateParams>& type);
    bool isInActiveSession = false;
};
struct SetLuckyShotSessionStateCommand : ClientCommand<SetLuckyShotSessionStateParams> {
    using ClientCommand::ClientCommand;
};
