// The running season and its pass.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "engine/data/Instant.h"
#include "game/core/events/EventHubChannel.h"

struct CurrencyPrice;
struct RewardedItem;
struct RewardSeasonConfig;
struct RewardSeasonUserData;

// Not before the configuration of his season has come: the active entry always has it.
struct UserRewardSeasonDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<RewardSeasonUserData> rewardSeason;
};

class RewardSeasonServiceApi {
public:
    virtual ~RewardSeasonServiceApi() = default;

    // The configuration of this season or the one before; else null.
    virtual std::shared_ptr<RewardSeasonConfig> getConfig(const std::string& seasonId) const = 0;
    virtual std::shared_ptr<RewardSeasonConfig> getPreviousRewardSeasonConfig() const = 0;
    virtual std::optional<Instant> getNextSeasonStartTime() const = 0;

    // How much quicker the owner of a pass gets his pin chest and opens his cases; 1 while no season is known.
    virtual float getPinPerkMult() const = 0;
    virtual float getOpenBagPerkMult() const = 0;
    // The pass with some stages is offered while more stages are left than it unlocks.
    virtual bool isEligibleForBundlePurchase() const = 0;

    virtual Promise<RewardedItem> claimRewardSeasonItemReward(const std::string& seasonId, int stage,
                                                              bool standard) = 0;
    virtual Promise<> purchaseStageUnlock(const std::string& seasonId, int stage,
                                          const CurrencyPrice& expectedPrice) = 0;
};
