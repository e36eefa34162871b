// The side event in which wins, each match played on a life, climb a ladder of rewards. Look-ups give null or none for
// what isn't there.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"

struct CheckpointChallengeRewardGrant;
struct StoreItemDefn;

// Not before the configurations have come.
struct UserCheckpointChallengeDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<CheckpointChallengeUserData> checkpointChallenge;
    std::shared_ptr<CheckpointChallengeData> checkpointChallengeData;
};

class CheckpointChallengeServiceApi {
public:
    virtual ~CheckpointChallengeServiceApi() = default;

    // Running or finished, all three.
    virtual std::shared_ptr<CheckpointChallenge> getConfig(const std::string& checkpointChallengeId) const = 0;
    virtual std::optional<UserCheckpointChallenge> getUserCheckpointChallenge(
        const std::string& checkpointChallengeId) const = 0;
    virtual std::optional<CheckpointStage> getCurrentCheckpointChallengeStage(
        const std::string& checkpointChallengeId) const = 0;

    virtual std::vector<std::shared_ptr<CheckpointChallengeRewardGrant>> getCheckpointChallengeGrants() const = 0;
    virtual Promise<CheckpointChallengeReward> claimCheckpointChallengeItemReward(
        const std::string& checkpointChallengeId, const std::string& checkpointCohortId,
        const std::string& checkpointChallengeStageId) = 0;
    // Tells the server that he has bought lives in time.
    virtual Promise<> checkpointChallengeOutOfLivesResponse(const std::string& checkpointChallengeId,
                                                            bool purchasedCurrency) = 0;
    // A refusal is a `ServiceApiException`.
    virtual Promise<> resetCheckpointChallenge(const std::string& checkpointChallengeId) = 0;
    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // a restart for real money

    // ---- how things stood when he last looked; a promise tells whether his settings were saved ----

    virtual std::optional<CheckpointChallengeSaveData> getCheckpointChallengeSaveData(
        const std::string& checkpointChallengeId) const = 0;
    virtual Promise<bool> saveCheckpointChallengeData(UserCheckpointChallenge userCheckpointChallenge,
                                                      std::int64_t bonusLives) = 0;
    virtual Promise<bool> removeCheckpointChallengeSaveData(const std::string& checkpointChallengeId) = 0;
};
