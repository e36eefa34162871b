/*
 * Keeps the season data that the server pushes and links it to the player's record. A record from
 * the sideband goes through queuedRewardSeason to linkAndStore, which needs the configuration of
 * the active season; a push stores new data and calls relink, so either may arrive first. The
 * queries read the same lastRewardSeasonData and give null or neutral values until a push has
 * come. Claims and purchases send commands and leave the stored record alone.
 */
#include "game/features/season/service/RewardSeasonService.h"

#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

RewardSeasonService::RewardSeasonService() {
    publishesLatest<UserRewardSeasonDataUpdatedEvent>();
    onPush<RewardSeasonTopic, RewardSeasonDataUpdatedMessage>([this](const auto& message) {
        // The data has to be replaced before relink, because linkAndStore looks its configurations
        // up here through getConfig.
        lastRewardSeasonData = message.updatedRewardSeasonData;
        relink();
    });
    onSideband(&SidebandData::rewardSeason, [this](User&, const Record& record) { queuedRewardSeason.offer(record); });
}

std::shared_ptr<RewardSeasonConfig> RewardSeasonService::getConfig(const std::string& seasonId) const {
    if (!lastRewardSeasonData) return nullptr;
    // Only the current and the previous season can be found. Either may be null, and another id
    // gives null.
    for (const auto& config : {lastRewardSeasonData->currentConfig, lastRewardSeasonData->prevConfig})
        if (config && config->id == seasonId) return config;
    return nullptr;
}

std::shared_ptr<RewardSeasonConfig> RewardSeasonService::getPreviousRewardSeasonConfig() const {
    return lastRewardSeasonData ? lastRewardSeasonData->prevConfig : nullptr;
}

std::optional<Instant> RewardSeasonService::getNextSeasonStartTime() const {
    return lastRewardSeasonData ? std::optional(lastRewardSeasonData->nextSeasonStartTime) : std::nullopt;
}

float RewardSeasonService::getPinPerkMult() const {
    return lastRewardSeasonData ? lastRewardSeasonData->pinPerkMult : 1;
}

float RewardSeasonService::getOpenBagPerkMult() const {
    return lastRewardSeasonData ? lastRewardSeasonData->openBagPerkMult : 1;
}

bool RewardSeasonService::isEligibleForBundlePurchase() const {
    const auto user = currentUser();
    if (!user) return false;
    const auto& entry = user->rewardSeason->activeEntry;
    if (!entry || !entry->config || entry->isRewardSeasonComplete()) return false;
    const auto bundle = service<StoreServiceApi>().getItemDefn(entry->config->passPriceBonusStoreItemId);
    if (!bundle || bundle->rewardIds.empty()) return false;
    const auto reward = service<RewardServiceApi>().rewardItemFromRewardId(bundle->rewardIds.front());
    // The comparison is strict and counts the bundle's first reward only: with 5 stages left, a
    // bundle that unlocks 4 is eligible and one that unlocks 5 isn't.
    return reward && reward->rewardSeasonStageUnlocks < entry->getNumberOfStagesUntilCompletion();
}

Promise<RewardedItem> RewardSeasonService::claimRewardSeasonItemReward(const std::string& seasonId, int stage,
                                                                       bool standard) {
    return resultOf(*this, ClaimRewardSeasonRewardCommand({seasonId, stage, standard}),
                    &ClaimRewardSeasonRewardResult::rewardedItem);
}

Promise<> RewardSeasonService::purchaseStageUnlock(const std::string& seasonId, int stage,
                                                   const CurrencyPrice& expectedPrice) {
    return completionOf(*this, PurchaseRewardSeasonStageUnlockCommand({seasonId, stage, expectedPrice}));
}

// Returns false if the active season's configuration isn't known yet; then the user keeps his old
// record and no event goes out.
bool RewardSeasonService::linkAndStore(const Record& record) {
    if (record->activeEntry) {
        const auto config = getConfig(record->activeEntry->seasonId);
        if (!config) return false;
        record->activeEntry->config = config;
    }
    // A completed season without a known configuration gets null and doesn't hold the record back,
    // so readers must check it.
    for (auto& entry : record->completedEntries) entry.config = getConfig(entry.seasonId);
    currentUser()->rewardSeason = record;
    publish(UserRewardSeasonDataUpdatedEvent{{}, record});
    return true;
}

void RewardSeasonService::relink() {
    const auto user = currentUser();
    // If retry returns false, the user's present record is linked again, so that its entries point
    // to the newly pushed configurations.
    if (user && !queuedRewardSeason.retry()) linkAndStore(user->rewardSeason);
}
