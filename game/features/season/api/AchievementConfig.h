// A group of missions. Each step counts an action of the player and has a reward; the group has one more.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardInstance.h"

struct GlobalGameData;

enum class AchievementActionType { Cumulative, AmountOrGreater, AmountOrLess };
void describe(EnumDescription<AchievementActionType>& type);

struct AchievementConfig : std::enable_shared_from_this<AchievementConfig> {
    static void describe(TypeDescription<AchievementConfig>& type);
    AchievementConfig() = default;

    struct Item {
        static void describe(TypeDescription<Item>& type);
        std::optional<Period> duration;
        std::string action;
        AchievementActionType actionType{};
        int amountRequired = 0;
        std::optional<DivisionType> division;
        std::string actionStrParam;              // a cue ball, kind of case, table or the like; may be empty
        std::optional<CurrencyPrice> skipPrice;  // none: it can't be skipped
        bool unlocksNext = false;
        std::vector<RewardInstance> rewards;  // the standard one, then the premium one

        // Not in JSON.
        int itemIndex = 0;
        std::weak_ptr<AchievementConfig> achievementConfig;

        const RewardInstance* standardReward() const;
        const RewardInstance* premiumReward() const;
        bool hasRewards() const { return !rewards.empty(); }
        std::string localizedDescription(const GlobalGameData& data) const;
    };

    std::string id, locId;
    std::optional<Instant> startTime;
    std::optional<Period> duration;
    std::optional<CurrencyPrice> upgradeRewardsPrice;
    std::vector<RewardInstance> rewards;  // the standard one, then the premium one
    std::vector<std::shared_ptr<Item>> items;

    const RewardInstance* standardReward() const;
    const RewardInstance* premiumReward() const;
    bool hasRewards() const { return !rewards.empty(); }
    std::optional<Instant> expirationTime() const;
    bool hasExpirationTime() const { return startTime && duration; }
    bool hasExpired(Instant now) const { return hasExpirationTime() && now > *expirationTime(); }
    std::string localizedName() const;
    std::string localizedDescription() const;

private:
    void afterRead();
};

// What the topic "achievement" tells.
struct AchievementData {
    static void describe(TypeDescription<AchievementData>& type);
    std::vector<std::shared_ptr<AchievementConfig>> configs;
    std::vector<std::shared_ptr<AchievementConfig>>
        completedConfigs;  // over, and perhaps still named by the player's progress

private:
    void afterRead();
};
