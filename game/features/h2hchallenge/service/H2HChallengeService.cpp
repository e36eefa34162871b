/*
 * Brings together two streams that arrive independently: the challenges, pushed on their topic,
 * and the player's entries, which come as sideband data. Whichever arrives, linkAndPublish
 * attaches the matching config to each entry and publishes both. Claims and resets are sent as
 * commands, while grants and store items are asked of the reward and store services.
 */
#include "game/features/h2hchallenge/service/H2HChallengeService.h"

#include "game/core/text/NumberExtensions.h"
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

H2HChallengeService::H2HChallengeService() {
    publishesLatest<UserH2HChallengeDataUpdatedEvent>();
    onPush<H2HChallengeTopic, H2HChallengeDataUpdatedMessage>([this](const auto& message) {
        lastUpdatedH2HChallengeData = message.updatedH2HChallengeData;
        // Without a user the data is only kept; the sideband handler links it later. In the
        // opposite order, entries stay without config until this push links them.
        if (const auto user = currentUser()) linkAndPublish(*user);
    });
    onSideband(&SidebandData::h2hChallenges, [this](User& user, const auto& challenges) {
        user.h2hChallenges = challenges;
        linkAndPublish(user);
    });
}

// Tries the running challenge first and then the finished ones. The result is null before the
// first push.
std::shared_ptr<H2HChallenge> H2HChallengeService::getConfig(const std::string& h2hChallengeId) const {
    const auto& data = lastUpdatedH2HChallengeData;
    if (!data) return nullptr;
    if (data->config && data->config->id == h2hChallengeId) return data->config;
    return firstWhere(data->completedConfigs, &H2HChallenge::id, h2hChallengeId);
}

std::vector<std::shared_ptr<H2HChallengeRewardGrant>> H2HChallengeService::getH2HChallengeGrants() const {
    return service<RewardServiceApi>().getGrants<H2HChallengeRewardGrant>(GrantReason::h2hChallengeComplete);
}

Promise<H2HChallengeReward> H2HChallengeService::claimH2HChallengeItemReward(const std::string& h2hChallengeId,
                                                                             const std::string& h2hChallengeStageId) {
    return resultOf(*this, ClaimH2HChallengeStageRewardCommand({h2hChallengeId, h2hChallengeStageId}),
                    &ClaimH2HChallengeStageRewardResult::h2hChallengeReward);
}

Promise<> H2HChallengeService::resetH2HChallengeMultiplierCommand() {
    return act(*this, ResetH2HChallengeMultiplierCommand());
}

std::shared_ptr<StoreItemDefn> H2HChallengeService::getH2HChallengeMultiplierResetStoreItem(float price) const {
    // The price is part of the item's id, so each price needs an item of its own. It is written in
    // an invariant form because the id must not vary with the player's language.
    return service<StoreServiceApi>().getItemDefn("store.h2hChallengePointBoostRefill.cost_" +
                                                  toCulturalInvariantString(price));
}

// Needs user.h2hChallenges to be set. The configs are looked up afresh each time, so that no entry
// keeps one from an earlier push, and they are attached before publishing because listeners read
// cohort and stages through them.
void H2HChallengeService::linkAndPublish(User& user) {
    H2HChallengeUserData& challenges = *user.h2hChallenges;
    if (challenges.activeEntry) challenges.activeEntry->config = getConfig(challenges.activeEntry->h2hChallengeId);
    for (auto& [id, entry] : challenges.completedEntries) entry.config = getConfig(entry.h2hChallengeId);
    publish(UserH2HChallengeDataUpdatedEvent{{}, user.h2hChallenges, lastUpdatedH2HChallengeData});
}
