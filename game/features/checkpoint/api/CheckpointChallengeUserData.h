// The player's runs of checkpoint challenges.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"

struct CheckpointChallenge;
struct CheckpointCohort;
struct CheckpointStage;

struct UserCheckpointChallenge {
    static void describe(TypeDescription<UserCheckpointChallenge>& type);
    std::string checkpointChallengeId, checkpointChallengeCohortId;
    int wins = 0, lives = 0;
    std::optional<Instant> refreshLifeTimeStart;
    std::vector<std::string> rewardsCollected, rewardsAvailable;  // ids of stages
    std::optional<Instant> expirationTime;
    std::optional<Instant> resetProgressTimeout;  // "resetTimeout" in JSON; set while he is out of lives
    int totalResets = 0;
    std::vector<Period> speedUps;                 // what watched ads took off the wait for a life
    std::shared_ptr<CheckpointChallenge> config;  // not in JSON: the challenge's service attaches it

    // What these point to lies in `config`; without it they are null or empty.
    const CheckpointCohort* checkpointCohort() const;
    std::vector<std::pair<std::string, const CheckpointStage*>> orderedStages()
        const;                                       // by their ids, the grand prize last
    const CheckpointStage* checkpointStage() const;  // being played; null when all are reached
    std::string logoImageUrl() const;
    std::string backgroundImageUrl() const;
    std::string iconImageUrl() const;

    double getPercentageComplete() const;  // 1 when the last stage is reached
    bool isChallengeComplete(Instant now) const {
        return getPercentageComplete() >= 1 || !expirationTime || *expirationTime <= now;
    }
    std::optional<Instant> getAdjustedRefreshTimeStart() const;
    std::optional<Instant> refreshLifeTimeEnd() const;
    // But for `totalResets` and `config`.
    bool operator==(const UserCheckpointChallenge& other) const;

private:
    void afterRead();
};

struct CheckpointChallengeUserData {
    static void describe(TypeDescription<CheckpointChallengeUserData>& type);
    OrderedMap<std::string, UserCheckpointChallenge> activeCheckpointChallenges, completedCheckpointChallenges;

    bool isAnyCheckpointChallengeActive() const { return !activeCheckpointChallenges.empty(); }
};

// How a challenge and the bonus lives stood when he last looked.
struct CheckpointChallengeSaveData {
    std::optional<UserCheckpointChallenge> userCheckpointChallenge;
    std::int64_t checkpointChallengeTokens = 0;
};
