// Turns grants into what they hold. Only this answer takes them off the client's list.
#pragma once
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

struct ClaimGlobalRewardGrantsParams {
    static void describe(TypeDescription<ClaimGlobalRewardGrantsParams>& type);
    GrantReason grantReason{};
    std::vector<std::int64_t> grantIds;
};
struct ClaimGlobalRewardGrantsResult {
    static void describe(TypeDescription<ClaimGlobalRewardGrantsResult>& type);
    std::vector<ClaimedRewardGrant> claimedRewardGrants;
};
struct ClaimGlobalRewardGrantsCommand : ClientCommand<ClaimGlobalRewardGrantsParams, ClaimGlobalRewardGrantsResult> {
    using ClientCommand::ClientCommand;
};
