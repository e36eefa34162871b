/*
 * Gives the stage command's members their JSON field names. The response is nested, so it has a
 * description of its own, with the reward and the stage.
 */
#include "game/online/accounts/UpdateStageCommand.h"

#include "engine/types/TypeDescription.h"

void UpdateStageParams::describe(TypeDescription<UpdateStageParams>& type) {
    type.field("stage", &UpdateStageParams::stage);
}

void UpdateStageResult::describe(TypeDescription<UpdateStageResult>& type) {
    type.field("response", &UpdateStageResult::response);
}

void UpdateStageResult::Response::describe(TypeDescription<Response>& type) {
    type.field("rewardedItem", &Response::rewardedItem).field("stage", &Response::stage);
}
