/*
 * Brings together two streams that arrive in either order: challenge configs by push, and the
 * player's runs as sideband data. Both handlers end in linkAndStore(), which gives each run its
 * config and puts the map into the user record; publishRuns() then announces the result. Lookups
 * read that record and the latest configs, while claims, resets and answers about lives go out as
 * commands. What the player last saw is kept apart, in his client settings, and is compared there
 * before an update is sent.
 */
#include "game/features/checkpoint/service/CheckpointChallengeService.h"

#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"
#include "game/features/checkpoint/api/CheckpointCommands.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"

namespace {

// Returns whether there was any.
bool forgetExpired(OrderedMap<std::string, UserCheckpointChallenge>& seen) {
    // The ids are collected first, so that the map isn't changed while the loop still walks it. A
    // run without an expiration time counts as expired, and so does one that ends exactly now.
    std::vector<std::string> expired;
    for (const auto& [id, run] : seen)
        if (!run.expirationTime || *run.expirationTime <= TimeUtil::gameTimeNow()) expired.push_back(id);
    for (const std::string& id : expired) seen.erase(id);
    return !expired.empty();
}

}  // namespace

CheckpointChallengeService::CheckpointChallengeService() {
    publishesLatest<UserCheckpointChallengeDataUpdatedEvent>();
    onPush<CheckpointChallengeTopic, CheckpointChallengeDataUpdatedMessage>([this](const auto& message) {
        lastUpdatedCheckpointChallengeData = message.updatedCheckpointChallengeData;
        // The message replaces all configs at once, and the stored runs still point to the old
        // ones, so they have to be linked again.
        relink();
    });
    onSideband(&SidebandData::checkpointChallenges, [this](User&, const auto& runs) {
        // Both offers are made before either result is tested. Inside the condition, || would skip
        // the completed runs whenever the active ones were taken. One event then covers both.
        const bool tookActive = active.offer(runs->activeCheckpointChallenges);
        const bool tookCompleted = completed.offer(runs->completedCheckpointChallenges);
        if (tookActive || tookCompleted) publishRuns();
    });
}

// All or nothing: the runs come in by value, the copy is linked, and it is moved into the user
// record once no config is missing. If the third of three runs has none, the first two go with the
// copy and the stored map stays as it was. The caller makes sure that there is a current user.
bool CheckpointChallengeService::linkAndStore(Runs runs, Runs CheckpointChallengeUserData::* place) const {
    if (!lastUpdatedCheckpointChallengeData) return false;
    for (auto& [id, run] : runs) {
        // The challenge's id is read from the run itself; the map's key isn't used for it.
        run.config = getConfig(run.checkpointChallengeId);
        if (!run.config) return false;
    }
    (*currentUser()->checkpointChallenges).*place = std::move(runs);
    return true;
}

// Called after new configs have come. Without a user there is no record to link, so it does
// nothing.
void CheckpointChallengeService::relink() {
    const auto user = currentUser();
    if (!user) return;
    const auto takes = [&](AwaitingConfig<Runs>& queued, Runs CheckpointChallengeUserData::* place) {
        // Queued runs go first. If retry() takes none, the runs already stored are copied, linked
        // to the new configs and put back in the same place, which the member pointer names.
        return queued.retry() || linkAndStore((*user->checkpointChallenges).*place, place);
    };
    const bool tookActive = takes(active, &CheckpointChallengeUserData::activeCheckpointChallenges);
    const bool tookCompleted = takes(completed, &CheckpointChallengeUserData::completedCheckpointChallenges);
    if (tookActive || tookCompleted) publishRuns();
}

void CheckpointChallengeService::publishRuns() {
    publish(UserCheckpointChallengeDataUpdatedEvent{
        {}, currentUser()->checkpointChallenges, lastUpdatedCheckpointChallengeData});
}

// Looks among the running configs first, then among the completed ones. Null means that no configs
// have come yet or that neither list has the id.
std::shared_ptr<CheckpointChallenge> CheckpointChallengeService::getConfig(
    const std::string& checkpointChallengeId) const {
    const auto& data = lastUpdatedCheckpointChallengeData;
    if (!data) return nullptr;
    const auto running = firstWhere(data->configs, &CheckpointChallenge::id, checkpointChallengeId);
    return running ? running : firstWhere(data->completedConfigs, &CheckpointChallenge::id, checkpointChallengeId);
}

// Active runs are searched before completed ones, so an active run wins if the same challenge is
// in both maps. The caller gets a copy, and changes to it don't reach the user record.
std::optional<UserCheckpointChallenge> CheckpointChallengeService::getUserCheckpointChallenge(
    const std::string& checkpointChallengeId) const {
    const auto user = currentUser();
    if (!user) return std::nullopt;
    const CheckpointChallengeUserData& all = *user->checkpointChallenges;
    for (const Runs* const runs : {&all.activeCheckpointChallenges, &all.completedCheckpointChallenges})
        for (const auto& [id, run] : *runs)
            if (run.checkpointChallengeId == checkpointChallengeId) return run;
    return std::nullopt;
}

std::optional<CheckpointStage> CheckpointChallengeService::getCurrentCheckpointChallengeStage(
    const std::string& checkpointChallengeId) const {
    const auto run = getUserCheckpointChallenge(checkpointChallengeId);
    const CheckpointStage* const stage = run ? run->checkpointStage() : nullptr;
    // The stage is copied out because run is a local copy that ends with this method.
    return stage ? std::optional(*stage) : std::nullopt;
}

std::vector<std::shared_ptr<CheckpointChallengeRewardGrant>> CheckpointChallengeService::getCheckpointChallengeGrants()
    const {
    return service<RewardServiceApi>().getGrants<CheckpointChallengeRewardGrant>(
        GrantReason::checkpointChallengeComplete);
}

Promise<CheckpointChallengeReward> CheckpointChallengeService::claimCheckpointChallengeItemReward(
    const std::string& checkpointChallengeId, const std::string& checkpointCohortId,
    const std::string& checkpointChallengeStageId) {
    return resultOf(
        *this,
        ClaimCheckpointStageRewardCommand({checkpointChallengeId, checkpointCohortId, checkpointChallengeStageId}),
        &ClaimCheckpointStageRewardResult::checkpointChallengeReward);
}

Promise<> CheckpointChallengeService::checkpointChallengeOutOfLivesResponse(const std::string& checkpointChallengeId,
                                                                            bool purchasedCurrency) {
    return completionOf(*this,
                        CheckpointChallengeOutOfLivesResponseCommand({checkpointChallengeId, purchasedCurrency}));
}

Promise<> CheckpointChallengeService::resetCheckpointChallenge(const std::string& checkpointChallengeId) {
    return act(*this, ResetCheckpointChallengeCommand({checkpointChallengeId}));
}

// The price becomes part of the item's id, so it is written independently of the player's locale.
// A decimal comma, say, would ask the store for a different item.
std::shared_ptr<StoreItemDefn> CheckpointChallengeService::getStoreItem(float price) const {
    return service<StoreServiceApi>().getItemDefn("store.checkpointChallengeResetToken.cost_" +
                                                  toCulturalInvariantString(price));
}

// ---- what he last saw ----

std::optional<CheckpointChallengeSaveData> CheckpointChallengeService::getCheckpointChallengeSaveData(
    const std::string& checkpointChallengeId) const {
    const auto user = currentUser();
    const auto config = getConfig(checkpointChallengeId);
    if (!user || !config) return std::nullopt;
    // The token count is returned even if this challenge has never been saved; the run then stays
    // empty, which callers read as never seen.
    CheckpointChallengeSaveData saved{std::nullopt, user->clientSettings->lastSeenCheckpointChallengeTokens};
    if (const auto* const seen = user->clientSettings->lastSeenUserCheckpointChallenges.find(checkpointChallengeId)) {
        saved.userCheckpointChallenge = *seen;
        // The saved run gets the config known now, whatever it held when it was saved.
        saved.userCheckpointChallenge->config = config;
    }
    return saved;
}

Promise<bool> CheckpointChallengeService::saveCheckpointChallengeData(UserCheckpointChallenge userCheckpointChallenge,
                                                                      std::int64_t bonusLives) {
    const auto user = currentUser();
    if (!user) return Promise<bool>::resolved(false);
    // A reference into the user record: the changes below hold locally at once, before the server
    // has answered.
    ClientSettings& settings = *user->clientSettings;
    Runs& seen = settings.lastSeenUserCheckpointChallenges;
    const bool forgotAny = forgetExpired(seen);
    // Copied before the run is moved from below, as the key has to outlive the move.
    const std::string id = userCheckpointChallenge.checkpointChallengeId;
    // Has to be worked out before the two assignments below, which would make it true each time.
    // Saving the same run with 3 lives twice sends nothing the second time and resolves to false,
    // unless an expired run was dropped on the way.
    const bool isSame = seen.contains(id) && seen.at(id) == userCheckpointChallenge &&
                        settings.lastSeenCheckpointChallengeTokens == bonusLives;
    seen.set(id, std::move(userCheckpointChallenge));
    settings.lastSeenCheckpointChallengeTokens = bonusLives;
    return isSame && !forgotAny ? Promise<bool>::resolved(false)
                                : service<UserServiceApi>().updateClientSettings(settings);
}

// Sends the settings even if nothing was saved under this id.
Promise<bool> CheckpointChallengeService::removeCheckpointChallengeSaveData(const std::string& checkpointChallengeId) {
    const auto user = currentUser();
    if (!user) return Promise<bool>::resolved(false);
    user->clientSettings->lastSeenUserCheckpointChallenges.erase(checkpointChallengeId);
    return service<UserServiceApi>().updateClientSettings(*user->clientSettings);
}
