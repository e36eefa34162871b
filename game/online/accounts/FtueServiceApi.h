// The stages that a first-time player has passed, as the server keeps them.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/online/models/RewardedItem.h"

class FtueServiceApi {
public:
    static constexpr const char* TUTORIAL_STAGE_COMPLETE = "tutorialComplete";
    static constexpr const char* H2H_STAGE_COMPLETE = "h2hComplete";
    static constexpr const char* FB_INCENTIVE_GRANT = "fbIncentiveGrant";
    static constexpr const char* fbIncentiveRewardId = "fbConnectIncentive";
    static constexpr const char* h2hFtueRewardId = "reward.mysterybox.tier-1.bronze";

    virtual ~FtueServiceApi() = default;
    virtual Promise<bool> updateStage(const std::string& stage) = 0;  // false for one that he had passed
    // Asks in any case; the server grants a stage's reward only once.
    virtual Promise<std::optional<RewardedItem>> updateStageAndGetGrant(const std::string& stage) = 0;
    virtual bool hasStage(const std::string& stage) const = 0;
};
