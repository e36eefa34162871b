// A side event in which wins, each match played on a life, climb a ladder of rewards.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardedItem.h"

struct CheckpointStage {
    static void describe(TypeDescription<CheckpointStage>& type);
    std::string checkpointStageId;
    int gamesRequired = 0;  // the wins from the start at which it is reached
    int tourNumber = 0;
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;  // of cases that come with it
    std::vector<int> tourIds;            // from which the next match's table is drawn
    std::string metaData;                // "metadata" in JSON
    std::vector<std::string> purchaseLifeStoreIds;
};

// One variant of a challenge.
struct CheckpointCohort {
    static void describe(TypeDescription<CheckpointCohort>& type);
    std::string cohortId, eligibilityContext;
    std::optional<Period> lifeRefreshTime;
    std::string adRewardId;
    std::optional<Period> adCooldownDuration;
    std::optional<CurrencyPrice> resetCurrencyPrice;  // none: it can't be started again
    std::string metaData;                             // "metadata" in JSON
    OrderedMap<std::string, CheckpointStage> stages;

private:
    void afterRead();
};

struct CheckpointChallenge {
    static void describe(TypeDescription<CheckpointChallenge>& type);
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        std::string logoImageUrl, backgroundImageUrl, iconImageUrl;
    };

    std::string id;
    std::optional<Instant> startTime, endTime;
    TourType tourType{};
    int lives = 0;
    MetaData metadata;
    OrderedMap<std::string, CheckpointCohort> cohorts;

    std::optional<Instant> expirationTime() const { return endTime; }
    bool hasExpirationTime() const { return endTime.has_value(); }
    bool hasExpired(Instant now) const { return endTime && now > *endTime; }
};

// What the topic "checkpointchallenge" tells.
struct CheckpointChallengeData {
    static void describe(TypeDescription<CheckpointChallengeData>& type);
    std::vector<std::shared_ptr<CheckpointChallenge>> configs, completedConfigs;

private:
    void afterRead();
};

// What a claim gave.
struct CheckpointChallengeReward {
    static void describe(TypeDescription<CheckpointChallengeReward>& type);
    std::optional<RewardedItem> rewardedItem;
    std::vector<RewardedItem> rewardedBagItems;
};
