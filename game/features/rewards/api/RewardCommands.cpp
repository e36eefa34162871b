/*
 * Gives the parameters and results of the ticket and case commands their field names, one describe
 * for each struct. A describe only fills the TypeDescription that it is handed and touches no
 * instance, so there is no state and no order among them. A member that is added to a struct in
 * the header stays unknown to its description until it is listed here.
 */
#include "game/features/rewards/api/RewardCommands.h"

#include "engine/types/TypeDescription.h"

void ClaimTicketsResult::describe(TypeDescription<ClaimTicketsResult>& type) {
    type.field("reward", &ClaimTicketsResult::reward);
}

void ClaimMysteryBoxRewardParams::describe(TypeDescription<ClaimMysteryBoxRewardParams>& type) {
    // The name is a string of its own beside the member pointer, so renaming the member in C++
    // leaves the described name as it was.
    type.field("mysteryBoxType", &ClaimMysteryBoxRewardParams::mysteryBoxType)
        .field("slotIndex", &ClaimMysteryBoxRewardParams::slotIndex);
}

void ClaimMysteryBoxRewardResult::describe(TypeDescription<ClaimMysteryBoxRewardResult>& type) {
    type.field("rewardedItems", &ClaimMysteryBoxRewardResult::rewardedItems)
        .field("rewardsToClaim", &ClaimMysteryBoxRewardResult::rewardsToClaim);
}

void UnlockMysteryBoxParams::describe(TypeDescription<UnlockMysteryBoxParams>& type) {
    type.field("slotIndex", &UnlockMysteryBoxParams::slotIndex);
}

void UnlockMysteryBoxResult::describe(TypeDescription<UnlockMysteryBoxResult>& type) {
    type.field("updatedEntry", &UnlockMysteryBoxResult::updatedEntry);
}

void SpeedUpMysteryBoxParams::describe(TypeDescription<SpeedUpMysteryBoxParams>& type) {
    type.field("slotIndex", &SpeedUpMysteryBoxParams::slotIndex)
        .field("speedupCost", &SpeedUpMysteryBoxParams::speedupCost);
}

void SpeedUpMysteryBoxResult::describe(TypeDescription<SpeedUpMysteryBoxResult>& type) {
    type.field("rewardsToClaim", &SpeedUpMysteryBoxResult::rewardsToClaim);
}

void AddMysteryBoxParams::describe(TypeDescription<AddMysteryBoxParams>& type) {
    // All three are listed, though bagType may hold nothing; being optional is part of the
    // member's type and needs no mark here.
    type.field("bagType", &AddMysteryBoxParams::bagType)
        .field("tier", &AddMysteryBoxParams::tier)
        .field("reset", &AddMysteryBoxParams::reset);
}

void AddMysteryBoxResult::describe(TypeDescription<AddMysteryBoxResult>& type) {
    type.field("updatedMysteryBoxUserData", &AddMysteryBoxResult::updatedMysteryBoxUserData);
}
