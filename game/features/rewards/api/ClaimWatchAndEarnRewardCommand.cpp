/*
 * Describes the request and the answer for a watched ad. Both carry a placement, but each struct
 * lists its own, so a changed field name has to be changed in both.
 */
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"

#include "engine/types/TypeDescription.h"

void ClaimWatchAndEarnRewardResponseData::describe(TypeDescription<ClaimWatchAndEarnRewardResponseData>& type) {
    type.field("rewardedItem", &ClaimWatchAndEarnRewardResponseData::rewardedItem)
        .field("placement", &ClaimWatchAndEarnRewardResponseData::placement);
}

void ClaimWatchAndEarnRewardParams::describe(TypeDescription<ClaimWatchAndEarnRewardParams>& type) {
    type.field("placement", &ClaimWatchAndEarnRewardParams::placement)
        .field("userStartedAdTime", &ClaimWatchAndEarnRewardParams::userStartedAdTime)
        .field("rewardContext", &ClaimWatchAndEarnRewardParams::rewardContext);
}

// The answer is nested: the item and its placement sit one level down, inside "response".
void ClaimWatchAndEarnRewardResult::describe(TypeDescription<ClaimWatchAndEarnRewardResult>& type) {
    type.field("response", &ClaimWatchAndEarnRewardResult::response);
}
