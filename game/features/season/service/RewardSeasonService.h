// Joins the player's seasons with their configurations, whichever of the two comes first.
#pragma once
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/online/AwaitingConfig.h"
#include "game/online/FeatureService.h"

// Both inputs meet in linkAndStore: a record calls it through the queue, a push through relink.
// Its result says whether the record could be stored.
class RewardSeasonService : public FeatureService, public RewardSeasonServiceApi {
public:
    RewardSeasonService();

    std::shared_ptr<RewardSeasonConfig> getConfig(const std::string& seasonId) const override;
    std::shared_ptr<RewardSeasonConfig> getPreviousRewardSeasonConfig() const override;
    std::optional<Instant> getNextSeasonStartTime() const override;
    float getPinPerkMult() const override;
    float getOpenBagPerkMult() const override;
    bool isEligibleForBundlePurchase() const override;
    Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage, bool standard) override;
    Promise<> purchaseStageUnlock(const std::string& seasonId, int stage, const CurrencyPrice& expectedPrice) override;

private:
    using Record = std::shared_ptr<RewardSeasonUserData>;

    bool linkAndStore(const Record& record);
    void relink();

    // Null until the first push. Replaced as a whole by each later one, while entries linked
    // earlier share ownership of their old configuration until they are linked again.
    std::shared_ptr<RewardSeasonData> lastRewardSeasonData;
    // Calls back into this object, so the queue must not outlive it.
    AwaitingConfig<Record> queuedRewardSeason{[this](const Record& record) { return linkAndStore(record); }};
};
