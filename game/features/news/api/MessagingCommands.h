// Marking messages as seen, and claiming the reward that one holds.
#pragma once
#include <string>
#include <vector>

#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

// Pairs each command with the record it sends and the one it gets back. Marking as seen takes many
// ids in one command and gets back Empty; claiming takes a single message and gets its rewards,
// wrapped in MessageRewards.
struct UpdateMessagingStateParams {
    static void describe(TypeDescription<UpdateMessagingStateParams>& type);
    // The popup of messages of the day sends no command at all when it has no ids.
    std::vector<std::string> messageIds;
};
struct UpdateMessagingStateCommand : ClientCommand<UpdateMessagingStateParams, Empty> {
    using ClientCommand::ClientCommand;
};

struct MessageRewards {
    static void describe(TypeDescription<MessageRewards>& type);
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
    std::vector<RewardedItem> rewardedItems;
};
struct ClaimRewardMessageItemParams {
    static void describe(TypeDescription<ClaimRewardMessageItemParams>& type);
    std::string messageId;
};
struct ClaimRewardMessageItemResult {
    static void describe(TypeDescription<ClaimRewardMessageItemResult>& type);
    MessageRewards grantRewardsResponse;
};
struct ClaimRewardMessageItemCommand : ClientCommand<ClaimRewardMessageItemParams, ClaimRewardMessageItemResult> {
    using ClientCommand::ClientCommand;
};
