// Joins the player's runs with their challenges, whichever of the two comes first, and remembers what he last saw.
#pragma once
#include "game/features/checkpoint/api/CheckpointChallengeServiceApi.h"
#include "game/online/AwaitingConfig.h"
#include "game/online/FeatureService.h"

// The lambdas of active and completed capture this, as do the handlers set up in the constructor,
// so the object has to stay where it was built.
class CheckpointChallengeService : public FeatureService, public CheckpointChallengeServiceApi {
public:
    CheckpointChallengeService();

    std::shared_ptr<CheckpointChallenge> getConfig(const std::string& checkpointChallengeId) const override;
    std::optional<UserCheckpointChallenge> getUserCheckpointChallenge(
        const std::string& checkpointChallengeId) const override;
    std::optional<CheckpointStage> getCurrentCheckpointChallengeStage(
        const std::string& checkpointChallengeId) const override;
    std::vector<std::shared_ptr<CheckpointChallengeRewardGrant>> getCheckpointChallengeGrants() const override;
    Promise<CheckpointChallengeReward> claimCheckpointChallengeItemReward(
        const std::string& checkpointChallengeId, const std::string& checkpointCohortId,
        const std::string& checkpointChallengeStageId) override;
    Promise<> checkpointChallengeOutOfLivesResponse(const std::string& checkpointChallengeId,
                                                    bool purchasedCurrency) override;
    Promise<> resetCheckpointChallenge(const std::string& checkpointChallengeId) override;
    std::shared_ptr<StoreItemDefn> getStoreItem(float price) const override;
    std::optional<CheckpointChallengeSaveData> getCheckpointChallengeSaveData(
        const std::string& checkpointChallengeId) const override;
    Promise<bool> saveCheckpointChallengeData(UserCheckpointChallenge userCheckpointChallenge,
                                              std::int64_t bonusLives) override;
    Promise<bool> removeCheckpointChallengeSaveData(const std::string& checkpointChallengeId) override;

private:
    using Runs = OrderedMap<std::string, UserCheckpointChallenge>;

    // Returns false and leaves the record alone while configs are missing. It is const, yet it
    // writes: the target is the current user's record, and place picks the active or the completed
    // map in it.
    bool linkAndStore(Runs runs, Runs CheckpointChallengeUserData::* place) const;
    // Links queued or stored runs to the latest configs and publishes once if either map was
    // taken.
    void relink();
    // Needs a current user, whose record goes into the event together with the latest configs.
    void publishRuns();

    // Null until the first push; until then getConfig() finds nothing and linkAndStore() refuses
    // all runs.
    std::shared_ptr<CheckpointChallengeData> lastUpdatedCheckpointChallengeData;
    // Active and completed runs wait separately, so a completed run without a config doesn't hold
    // back the active ones.
    AwaitingConfig<Runs> active{[this](const Runs& runs) {
        return linkAndStore(runs, &CheckpointChallengeUserData::activeCheckpointChallenges);
    }};
    AwaitingConfig<Runs> completed{[this](const Runs& runs) {
        return linkAndStore(runs, &CheckpointChallengeUserData::completedCheckpointChallenges);
    }};
};
