// Joins the player's entries with their challenges, and sends his claims and refills.
#pragma once
#include "game/features/h2hchallenge/api/H2HChallengeServiceApi.h"
#include "game/online/FeatureService.h"

// Listeners get the joined result through the update event; getConfig answers single lookups from
// the same data.
class H2HChallengeService : public FeatureService, public H2HChallengeServiceApi {
public:
    H2HChallengeService();

    std::shared_ptr<H2HChallenge> getConfig(const std::string& h2hChallengeId) const override;
    std::vector<std::shared_ptr<H2HChallengeRewardGrant>> getH2HChallengeGrants() const override;
    Promise<H2HChallengeReward> claimH2HChallengeItemReward(const std::string& h2hChallengeId,
                                                            const std::string& h2hChallengeStageId) override;
    Promise<> resetH2HChallengeMultiplierCommand() override;
    std::shared_ptr<StoreItemDefn> getH2HChallengeMultiplierResetStoreItem(float price) const override;

private:
    // Has to run after either side has changed, or entries would keep a config that no longer
    // fits.
    void linkAndPublish(User& user);

    // Replaced as a whole by each push and null before the first. Entries share ownership of the
    // configs in it.
    std::shared_ptr<H2HChallengeData> lastUpdatedH2HChallengeData;
};
