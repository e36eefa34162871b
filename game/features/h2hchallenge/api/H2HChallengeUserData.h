// The player's points and multiplier in the running challenge and in earlier ones.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"

struct H2HChallenge;
struct H2HChallengeCohort;
struct H2HChallengeStage;

struct H2HChallengeUserData {
    static void describe(TypeDescription<H2HChallengeUserData>& type);

    struct Entry {
        static void describe(TypeDescription<Entry>& type);
        std::string h2hChallengeId, h2hChallengeCohortId;
        int points = 0, multiplierIndex = 0;
        std::vector<std::string> rewardsAvailable;  // ids of stages
        std::optional<Instant> multiplierImmunityEndTime;
        std::shared_ptr<H2HChallenge> config;  // not in JSON: the challenge's service attaches it

        // What these give lies in `config`; without it they are none, null, empty or false.
        const H2HChallengeCohort* cohort() const;
        std::optional<float> multiplier() const;
        std::optional<float> maxMultiplier() const;
        std::optional<CurrencyPrice> resetMultiplierCurrencyPrice() const;
        std::vector<const H2HChallengeStage*> stages() const;                // by the points that they take
        const H2HChallengeStage* stage() const { return getStage(points); }  // being played
        bool allStagesCompleted() const { return cohort() && !stage(); }
        const H2HChallengeStage* getStage(int withPoints) const;
        const H2HChallengeStage* getStage(const std::string& stageId) const;
        // The index of the first stage that takes as many points, else -1.
        std::optional<int> getStageIndex(const H2HChallengeStage* stage) const;
        const H2HChallengeStage* getPreviousStage(const H2HChallengeStage* stage) const;
    };

    std::optional<Entry> activeEntry;
    OrderedMap<std::string, Entry> completedEntries;  // by challenge id
};

// The points that he last saw counted up.
struct H2HChallengeLastSeenPoints {
    static void describe(TypeDescription<H2HChallengeLastSeenPoints>& type);
    std::string h2hChallengeId;
    int points = 0;
};
