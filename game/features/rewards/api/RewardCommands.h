// The commands for free tickets and for cases. The new state of the slots follows as sideband data.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

// The reward is held by value, so a result that was never filled can't be told by a null; it then
// holds an empty TimedReward.
struct ClaimTicketsResult {
    static void describe(TypeDescription<ClaimTicketsResult>& type);
    TimedReward reward{};
};
// Empty stands for the parameters: the claim names neither a timer nor an amount.
struct ClaimTicketsCommand : ClientCommand<Empty, ClaimTicketsResult> {
    using ClientCommand::ClientCommand;
};

struct ClaimMysteryBoxRewardParams {
    static void describe(TypeDescription<ClaimMysteryBoxRewardParams>& type);
    MysteryBoxType mysteryBoxType{};
    std::optional<int> slotIndex;  // -1 for the free case, none for the pins'
};
struct ClaimMysteryBoxRewardResult {
    static void describe(TypeDescription<ClaimMysteryBoxRewardResult>& type);
    std::vector<RewardedItem> rewardedItems;
    // Held by pointer because grants come in several classes, which RewardServiceApi::getGrants
    // tells apart by a dynamic cast; copying them by value would cut them down to the base.
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
};
struct ClaimMysteryBoxRewardCommand : ClientCommand<ClaimMysteryBoxRewardParams, ClaimMysteryBoxRewardResult> {
    using ClientCommand::ClientCommand;
};

struct UnlockMysteryBoxParams {
    static void describe(TypeDescription<UnlockMysteryBoxParams>& type);
    // Not optional, unlike the index of a claim: when it is left unset it is 0, which looks the
    // same as a chosen 0.
    int slotIndex = 0;
};
struct UnlockMysteryBoxResult {
    static void describe(TypeDescription<UnlockMysteryBoxResult>& type);
    // The one slot after the change, not the whole set as in AddMysteryBoxResult.
    MysteryBoxEntry updatedEntry{};
};
struct UnlockMysteryBoxCommand : ClientCommand<UnlockMysteryBoxParams, UnlockMysteryBoxResult> {
    using ClientCommand::ClientCommand;
};

struct SpeedUpMysteryBoxParams {
    static void describe(TypeDescription<SpeedUpMysteryBoxParams>& type);
    int slotIndex = 0;
    // A price from getSpeedUpCost falls with the minutes: with a start of 10 and 30 of 60 minutes
    // left it is 10 - 5 + 0.99, cut to 5.
    int speedupCost = 0;  // what the player was shown
};
struct SpeedUpMysteryBoxResult {
    static void describe(TypeDescription<SpeedUpMysteryBoxResult>& type);
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
};
struct SpeedUpMysteryBoxCommand : ClientCommand<SpeedUpMysteryBoxParams, SpeedUpMysteryBoxResult> {
    using ClientCommand::ClientCommand;
};

struct AddMysteryBoxParams {
    static void describe(TypeDescription<AddMysteryBoxParams>& type);
    // None is a state of its own here, distinct from the enum's first value.
    std::optional<BagType> bagType;
    int tier = 0;
    bool reset = false;
};
struct AddMysteryBoxResult {
    static void describe(TypeDescription<AddMysteryBoxResult>& type);
    // Null until it is filled, so look before reading through it.
    std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData;
};
struct AddMysteryBoxCommand : ClientCommand<AddMysteryBoxParams, AddMysteryBoxResult> {
    using ClientCommand::ClientCommand;
};
