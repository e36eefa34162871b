// The side event in which the shots of ordinary matches earn points.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"

struct H2HChallengeRewardGrant;
struct StoreItemDefn;

struct UserH2HChallengeDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<H2HChallengeUserData> H2HChallenge;
    std::shared_ptr<::H2HChallengeData> H2HChallengeData;  // null until the server has pushed it
};

class H2HChallengeServiceApi {
public:
    virtual ~H2HChallengeServiceApi() = default;

    virtual std::shared_ptr<H2HChallenge> getConfig(const std::string& h2hChallengeId) const = 0;  // or null
    // What is still owed of challenges that have ended.
    virtual std::vector<std::shared_ptr<H2HChallengeRewardGrant>> getH2HChallengeGrants() const = 0;
    virtual Promise<H2HChallengeReward> claimH2HChallengeItemReward(const std::string& h2hChallengeId,
                                                                    const std::string& h2hChallengeStageId) = 0;

    // A refusal is a `ServiceApiException`.
    virtual Promise<> resetH2HChallengeMultiplierCommand() = 0;
    // Through which a reset is paid in real money; null when the store lacks it.
    virtual std::shared_ptr<StoreItemDefn> getH2HChallengeMultiplierResetStoreItem(float price) const = 0;
};
