// Notes that a first-time player has passed a stage. The stage follows as sideband data.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

struct UpdateStageParams {
    static void describe(TypeDescription<UpdateStageParams>& type);
    std::string stage;
};
struct UpdateStageResult {
    static void describe(TypeDescription<UpdateStageResult>& type);
    struct Response {
        static void describe(TypeDescription<Response>& type);
        std::optional<RewardedItem> rewardedItem;  // only the first time, and only some stages have one
        std::string stage;
    };
    std::optional<Response> response;
};
struct UpdateStageCommand : ClientCommand<UpdateStageParams, UpdateStageResult> {
    using ClientCommand::ClientCommand;
};
