// The challenge that the player has begun, as the server keeps it.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/rules/challenge/ChallengeContext.h"

struct RewardedItem;

struct CampaignActiveChallenge {
    static void describe(TypeDescription<CampaignActiveChallenge>& type);

    struct ProgressData {
        static void describe(TypeDescription<ProgressData>& type);
        ChallengeContext context;
        std::vector<BallMechanicalData> ballMechStates;  // in the order of the table's balls
    };

    std::string id;
    CampaignChallengeConfig config;
    std::shared_ptr<RewardedItem> aggregatedRewardedItems;
    std::optional<ProgressData> progressData;  // from which it goes on
    std::optional<int> starsEarned;            // once it is over
    std::string consumedCueBallId;
};
