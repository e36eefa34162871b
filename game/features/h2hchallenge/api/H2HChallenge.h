// A side event in which the shots of ordinary matches earn points, which climb a ladder of rewards.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardedItem.h"

struct H2HChallengeStage {
    static void describe(TypeDescription<H2HChallengeStage>& type);
    std::string stageId;
    int pointsRequired = 0;  // from the start
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;  // of cases that come with it
    int multiplierImmunityIncrease = 0, multiplierIncrease = 0;
};

// One variant of a challenge.
struct H2HChallengeCohort {
    static void describe(TypeDescription<H2HChallengeCohort>& type);
    struct PointMultiplier {
        static void describe(TypeDescription<PointMultiplier>& type);
        float multiplier = 0;
        std::optional<CurrencyPrice> resetCurrencyPrice;  // of going back to the top from here; none: it isn't offered
    };

    std::string cohortId, eligibilityContext;
    OrderedMap<std::string, H2HChallengeStage> stages;
    std::vector<PointMultiplier> pointMultipliers;  // the top one last
    int startingMultiplierIndex = 0;
};

struct H2HChallenge {
    static void describe(TypeDescription<H2HChallenge>& type);
    // What a pot brings, at the table as on the server.
    static int multiplied(int points, float multiplier) {
        return static_cast<int>(multiplier * static_cast<float>(points));
    }
    // Before the multiplier; below 1 a kind of shot earns nothing.
    struct H2HChallengePoints {
        static void describe(TypeDescription<H2HChallengePoints>& type);
        int eightBallSunk = 0, kickShot = 0, bankShot = 0, comboShot = 0, caromShot = 0, straightShot = 0;
    };

    std::string id;
    std::optional<Instant> startTime, endTime;
    OrderedMap<std::string, H2HChallengeCohort> cohorts;
    H2HChallengePoints h2hChallengePoints;
};

// What the topic "h2hchallenge" tells.
struct H2HChallengeData {
    static void describe(TypeDescription<H2HChallengeData>& type);
    std::shared_ptr<H2HChallenge> config;  // null while none runs
    std::vector<std::shared_ptr<H2HChallenge>> completedConfigs;

private:
    void afterRead();
};

// What a claim gave.
struct H2HChallengeReward {
    static void describe(TypeDescription<H2HChallengeReward>& type);
    std::optional<RewardedItem> rewardedItem;
    std::vector<RewardedItem> rewardedBagItems;
};
