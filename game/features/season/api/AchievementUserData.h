// The player's progress in the groups of missions. The achievement service links each `config`; until then nothing has
// rewards or an end.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "engine/types/JsonValue.h"
#include "game/features/season/api/AchievementConfig.h"
#include "game/online/models/RewardedItem.h"

struct UserAchievement {
    static void describe(TypeDescription<UserAchievement>& type);

    struct Item {
        static void describe(TypeDescription<Item>& type);
        enum class State { Achieved, Failed };
        friend void describe(EnumDescription<State>& type);

        int progressAmount = 0;
        bool rewardClaimed = false, usePremiumRewards = false;
        std::optional<State> state;  // none while it is in progress
        std::optional<Instant> expirationTime;

        // Not in JSON.
        int itemIndex = 0;
        std::shared_ptr<AchievementConfig::Item> config;
        bool forceDisableSkip = false;  // for views

        bool isAvailable() const { return !state; }
        bool isAchieved() const { return state == State::Achieved; }
        bool isFailed() const { return state == State::Failed; }
        bool hasRewardsToClaim() const { return !rewardClaimed && config && config->hasRewards() && isAchieved(); }
        bool canSkip() const { return !isAchieved() && config && config->skipPrice; }
    };

    bool usePremiumRewards = false;
    std::vector<Item> items;

    // Not in JSON.
    std::string id;
    std::shared_ptr<AchievementConfig> config;

    const Item* firstAvailableItem() const;
    // The first step that keeps those after it locked.
    const Item* firstLockedItem() const;
    const Item* firstNonCollectedItem() const;
    bool completed() const;
    bool allItemRewardsClaimed() const { return !firstAvailableItem() && !firstNonCollectedItem(); }
    bool hasRewardsToClaim() const { return completed() && config && config->hasRewards(); }  // the group's own
    Duration timeRemaining(Instant now) const;                                                // zero when it has no end
    bool isExpired(Instant now) const {
        return config && config->hasExpirationTime() && timeRemaining(now) <= Duration::zero();
    }
    bool canUpgradeRewards() const;
};

struct AchievementUserData {
    static void describe(TypeDescription<AchievementUserData>& type);
    OrderedMap<std::string, UserAchievement> activeAchievements;
    OrderedMap<std::string, RawJson> completedAchievements;

    bool newChallengeExists() const { return activeAchievements.size() > 1; }

private:
    void afterRead();
};

// What a claim gave.
struct AchievementReward {
    static void describe(TypeDescription<AchievementReward>& type);
    std::optional<RewardedItem> rewardedItem, rewardedBagItem;
    std::optional<BagReward> bagReward;
};
