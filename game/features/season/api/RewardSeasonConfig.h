// A season of the pass: stages that are reached with points, each with a reward for all and one for the pass's owners.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"

struct RewardSeasonConfig : std::enable_shared_from_this<RewardSeasonConfig> {
    static void describe(TypeDescription<RewardSeasonConfig>& type);
    RewardSeasonConfig() = default;

    struct Stage {
        static void describe(TypeDescription<Stage>& type);
        int stage = 0;
        int pointsRequired = 0;  // to pass this stage alone
        std::string standardRewardId, premiumRewardId;
        std::weak_ptr<RewardSeasonConfig> seasonConfig;  // not in JSON
    };
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        std::string headerImageUrl, logoImageUrl, buttonImageUrl, headerLogoImageUrl;
        std::string storeImageUrl, storeBundleImageUrl, featuredOfferImageUrl;
        std::string storeButtonColor1, storeButtonColor2;
        bool reverseOrderBundleInStore = false;  // "reverseOrderBundlesInStore" in JSON
    };

    std::string id;
    Instant startTime;
    Period duration;
    std::string passPriceStoreItemId;
    std::string passPriceBonusStoreItemId;  // the pass together with some stages
    std::vector<Stage> stages;
    int vaultIndex = 0;      // the number of the last stage before the vault; negative without a vault
    int pcPerPointRate = 0;  // the premium price of a missing point
    MetaData metadata;

    std::string idBase() const;
    Instant expirationTime() const { return startTime + duration.toDuration(); }
    // The points from the season's start to the end of each stage.
    std::vector<int> pointsRequiredForStage() const;
    const Stage* getStage(int stage) const;
    std::string localizedTitle() const;
    std::string localizedName() const;

private:
    void afterRead();
};

// What the topic "rewardseason" tells.
struct RewardSeasonData {
    static void describe(TypeDescription<RewardSeasonData>& type);
    std::shared_ptr<RewardSeasonConfig> prevConfig, currentConfig;
    Instant nextSeasonStartTime;
    float pinPerkMult = 0, openBagPerkMult = 0;  // for the pass's owners, pins and waits are divided by these
    std::string preSeasonHeaderImageUrl;
};
