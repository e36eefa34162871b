// Collecting and buying the stages of a season. The player's new record follows as sideband data.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

// A reward is identified by all three fields together, since one stage can have both a standard
// and a premium reward, each claimed by its own command.
struct ClaimRewardSeasonRewardParams {
    static void describe(TypeDescription<ClaimRewardSeasonRewardParams>& type);
    std::string seasonId;
    int stage = 0;
    bool standard = false;  // else the premium one
};
struct ClaimRewardSeasonRewardResult {
    static void describe(TypeDescription<ClaimRewardSeasonRewardResult>& type);
    // Not optional, unlike the parts of an `AchievementReward`: a claim here is for exactly one
    // item.
    RewardedItem rewardedItem{};
};
struct ClaimRewardSeasonRewardCommand : ClientCommand<ClaimRewardSeasonRewardParams, ClaimRewardSeasonRewardResult> {
    using ClientCommand::ClientCommand;
};

struct PurchaseRewardSeasonStageUnlockParams {
    static void describe(TypeDescription<PurchaseRewardSeasonStageUnlockParams>& type);
    std::string seasonId;
    int stage = 0;
    // Sends the price the caller reckons with, which the season and stage alone would not tell.
    CurrencyPrice expectedPrice{};
};
// Has no result type of its own.
struct PurchaseRewardSeasonStageUnlockCommand : ClientCommand<PurchaseRewardSeasonStageUnlockParams> {
    using ClientCommand::ClientCommand;
};
