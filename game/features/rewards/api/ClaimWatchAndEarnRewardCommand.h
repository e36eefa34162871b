// Tells the server that an ad was watched.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/net/ClientCommand.h"

// The inner part of the answer: what the player got, and the placement it was given for.
struct ClaimWatchAndEarnRewardResponseData {
    static void describe(TypeDescription<ClaimWatchAndEarnRewardResponseData>& type);
    RewardedItem rewardedItem{};
    std::string placement;
};

struct ClaimWatchAndEarnRewardParams {
    static void describe(TypeDescription<ClaimWatchAndEarnRewardParams>& type);
    std::string placement;
    // An Instant and not a duration: the time at which the ad was started, not how long it ran.
    Instant userStartedAdTime;
    RewardContext rewardContext{};
};
// Adds a level around the data, so callers read result.response.rewardedItem.
struct ClaimWatchAndEarnRewardResult {
    static void describe(TypeDescription<ClaimWatchAndEarnRewardResult>& type);
    ClaimWatchAndEarnRewardResponseData response{};
};
struct ClaimWatchAndEarnRewardCommand : ClientCommand<ClaimWatchAndEarnRewardParams, ClaimWatchAndEarnRewardResult> {
    using ClientCommand::ClientCommand;
};
