/*
 * Names, for the type system, the fields that the two messaging commands send and that the claim
 * gets back.
 */
#include "game/features/news/api/MessagingCommands.h"

#include "engine/types/TypeDescription.h"

void UpdateMessagingStateParams::describe(TypeDescription<UpdateMessagingStateParams>& type) {
    type.field("messageIds", &UpdateMessagingStateParams::messageIds);
}

void MessageRewards::describe(TypeDescription<MessageRewards>& type) {
    // Described on its own because it is nested: both lists sit inside grantRewardsResponse, one
    // level below the result.
    type.field("rewardsToClaim", &MessageRewards::rewardsToClaim)
        .field("rewardedItems", &MessageRewards::rewardedItems);
}

void ClaimRewardMessageItemParams::describe(TypeDescription<ClaimRewardMessageItemParams>& type) {
    type.field("messageId", &ClaimRewardMessageItemParams::messageId);
}

void ClaimRewardMessageItemResult::describe(TypeDescription<ClaimRewardMessageItemResult>& type) {
    type.field("grantRewardsResponse", &ClaimRewardMessageItemResult::grantRewardsResponse);
}
