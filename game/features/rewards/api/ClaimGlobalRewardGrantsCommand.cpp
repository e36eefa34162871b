/*
 * Names the fields that the grant claim sends and receives. One request carries a single
 * grantReason for its whole list of ids, so grants with different reasons need separate commands.
 */
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"

#include "engine/types/TypeDescription.h"

void ClaimGlobalRewardGrantsParams::describe(TypeDescription<ClaimGlobalRewardGrantsParams>& type) {
    type.field("grantReason", &ClaimGlobalRewardGrantsParams::grantReason)
        .field("grantIds", &ClaimGlobalRewardGrantsParams::grantIds);
}

void ClaimGlobalRewardGrantsResult::describe(TypeDescription<ClaimGlobalRewardGrantsResult>& type) {
    type.field("claimedRewardGrants", &ClaimGlobalRewardGrantsResult::claimedRewardGrants);
}
