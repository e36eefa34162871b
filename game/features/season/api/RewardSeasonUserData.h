// The stages that the player has reached and collected in this season and in earlier ones.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/season/api/RewardSeasonConfig.h"

struct RewardSeasonUserData {
    static void describe(TypeDescription<RewardSeasonUserData>& type);

    struct Entry {
        static void describe(TypeDescription<Entry>& type);
        struct Stage {
            static void describe(TypeDescription<Stage>& type);
            bool unlocked = false, collectedStandardReward = false, collectedPremiumReward = false;
            int stage = 0;
        };

        std::string seasonId;
        std::vector<Stage> stages;
        bool boughtSeasonPass = false;
        std::shared_ptr<RewardSeasonConfig> config;  // not in JSON: the season's service attaches it

        bool hasBoughtSeasonPass() const { return boughtSeasonPass; }
        // The first stage that is still locked; when there is none, null and the last index.
        const Stage* getCurrentStage() const;
        int getCurrentStageIndex() const;
        const Stage* getStage(int stage) const;
        const RewardSeasonConfig::Stage* getStageConfig(int stage) const {
            return config ? config->getStage(stage) : nullptr;
        }
        bool isVaultAndRewardSeasonComplete() const { return !getCurrentStage(); }
        bool isRewardSeasonComplete() const;  // up to the vault
        int getNumberOfStagesUntilCompletion() const;
        bool hasUnclaimedStandardRewards() const { return hasUnclaimed(&Stage::collectedStandardReward); }
        // Whether he has the pass or not.
        bool hasUnclaimedPremiumRewards() const { return hasUnclaimed(&Stage::collectedPremiumReward); }

    private:
        bool hasVault() const { return config && config->vaultIndex >= 0; }
        bool hasUnclaimed(bool Stage::* isCollected) const;
    };

    int points = 0;  // towards the current stage
    std::optional<Entry> activeEntry;
    std::vector<Entry> completedEntries;

    const Entry* getEntry(const std::string& seasonId) const;
    // His points in all seasons whose configuration is known.
    int getTotalSeasonPoints() const;
};
