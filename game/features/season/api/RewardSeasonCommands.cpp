/*
 * Names the fields that the season's claim and stage purchase exchange as data. A claim has a
 * result to describe, the purchase only its parameters. The functions hold no state, and the
 * quoted names must match what the other side expects, whatever the members are called.
 */
#include "game/features/season/api/RewardSeasonCommands.h"

#include "engine/types/TypeDescription.h"

void ClaimRewardSeasonRewardParams::describe(TypeDescription<ClaimRewardSeasonRewardParams>& type) {
    type.field("seasonId", &ClaimRewardSeasonRewardParams::seasonId)
        .field("stage", &ClaimRewardSeasonRewardParams::stage)
        .field("standard", &ClaimRewardSeasonRewardParams::standard);
}

void ClaimRewardSeasonRewardResult::describe(TypeDescription<ClaimRewardSeasonRewardResult>& type) {
    type.field("rewardedItem", &ClaimRewardSeasonRewardResult::rewardedItem);
}

void PurchaseRewardSeasonStageUnlockParams::describe(TypeDescription<PurchaseRewardSeasonStageUnlockParams>& type) {
    type.field("seasonId", &PurchaseRewardSeasonStageUnlockParams::seasonId)
        .field("stage", &PurchaseRewardSeasonStageUnlockParams::stage)
        .field("expectedPrice", &PurchaseRewardSeasonStageUnlockParams::expectedPrice);
}
