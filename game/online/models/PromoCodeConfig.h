// Who may redeem a promo code and how often, and what redeeming it gave.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/RewardedItem.h"

struct PromoCodeConfig {
    static void describe(TypeDescription<PromoCodeConfig>& type);
    struct ChannelConfig {
        static void describe(TypeDescription<ChannelConfig>& type);
        std::vector<std::string> platforms;
    };
    struct RedemptionRules {
        static void describe(TypeDescription<RedemptionRules>& type);
        std::optional<int> maxUses;
        std::optional<Period> maxAccountAge, cooldownTime;
    };
    struct RewardTier {
        static void describe(TypeDescription<RewardTier>& type);
        std::optional<int> numAvailable;
    };

    std::string id, categoryId;
    ChannelConfig channelConfig;
    RedemptionRules redemptionRules;
    std::vector<RewardTier> rewardTiers;
};

struct PromoCodeRedeemResult {
    static void describe(TypeDescription<PromoCodeRedeemResult>& type);
    enum class ResultCode { NONE };
    friend void describe(EnumDescription<ResultCode>& type);

    std::vector<RewardedItem> rewardedItems;
    int rewardTierIndex = 0;
    std::vector<PromoCodeConfig::RewardTier> rewardTiers;
    ResultCode resultCode{};
    std::string locId;  // of the message to show
};
