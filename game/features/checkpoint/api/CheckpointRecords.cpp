// Checkpoint challenges: their configuration, and the player's runs.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/online/models/RecordHelpers.h"

void CheckpointStage::describe(TypeDescription<CheckpointStage>& type) {
    using Record = CheckpointStage;
    type.field("checkpointStageId", &Record::checkpointStageId)
        .field("gamesRequired", &Record::gamesRequired)
        .field("tourNumber", &Record::tourNumber)
        .field("reward", &Record::reward)
        .field("rewardIds", &Record::rewardIds)
        .field("tourIds", &Record::tourIds)
        .field("metaData", &Record::metaData, jsonName("metadata"))
        .field("purchaseLifeStoreIds", &Record::purchaseLifeStoreIds);
}

void CheckpointCohort::describe(TypeDescription<CheckpointCohort>& type) {
    using Record = CheckpointCohort;
    type.field("cohortId", &Record::cohortId)
        .field("eligibilityContext", &Record::eligibilityContext)
        .field("lifeRefreshTime", &Record::lifeRefreshTime)
        .field("adRewardId", &Record::adRewardId)
        .field("adCooldownDuration", &Record::adCooldownDuration)
        .field("resetCurrencyPrice", &Record::resetCurrencyPrice)
        .field("metaData", &Record::metaData, jsonName("metadata"))
        .field("stages", &Record::stages)
        .afterRead(&Record::afterRead);
}

void CheckpointChallenge::describe(TypeDescription<CheckpointChallenge>& type) {
    using Record = CheckpointChallenge;
    type.field("id", &Record::id)
        .field("startTime", &Record::startTime)
        .field("endTime", &Record::endTime)
        .field("tourType", &Record::tourType)
        .field("lives", &Record::lives)
        .field("metadata", &Record::metadata)
        .field("cohorts", &Record::cohorts);
}

void CheckpointChallenge::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("logoImageUrl", &MetaData::logoImageUrl)
        .field("backgroundImageUrl", &MetaData::backgroundImageUrl)
        .field("iconImageUrl", &MetaData::iconImageUrl);
}

void CheckpointChallengeData::describe(TypeDescription<CheckpointChallengeData>& type) {
    type.field("configs", &CheckpointChallengeData::configs)
        .field("completedConfigs", &CheckpointChallengeData::completedConfigs)
        .afterRead(&CheckpointChallengeData::afterRead);
}

void CheckpointChallengeReward::describe(TypeDescription<CheckpointChallengeReward>& type) {
    type.field("rewardedItem", &CheckpointChallengeReward::rewardedItem)
        .field("rewardedBagItems", &CheckpointChallengeReward::rewardedBagItems);
}

// `refreshLifeTimeEnd()` turns this period into a duration, which needs a fixed length, so it is
// checked once as the record is read. A cohort without a refresh time passes.
void CheckpointCohort::afterRead() {
    if (lifeRefreshTime) requireFixedLength(*lifeRefreshTime);
}

// Takes null entries out of both lists, so that later loops can dereference each challenge without
// a test.
void CheckpointChallengeData::afterRead() { dropNulls(configs, completedConfigs); }

void UserCheckpointChallenge::describe(TypeDescription<UserCheckpointChallenge>& type) {
    using Record = UserCheckpointChallenge;
    type.field("checkpointChallengeId", &Record::checkpointChallengeId)
        .field("checkpointChallengeCohortId", &Record::checkpointChallengeCohortId)
        .field("wins", &Record::wins)
        .field("lives", &Record::lives)
        .field("refreshLifeTimeStart", &Record::refreshLifeTimeStart)
        .field("rewardsCollected", &Record::rewardsCollected)
        .field("rewardsAvailable", &Record::rewardsAvailable)
        .field("expirationTime", &Record::expirationTime)
        .field("resetProgressTimeout", &Record::resetProgressTimeout, jsonName("resetTimeout"))
        .field("totalResets", &Record::totalResets)
        .field("speedUps", &Record::speedUps)
        .afterRead(&Record::afterRead);
}

void CheckpointChallengeUserData::describe(TypeDescription<CheckpointChallengeUserData>& type) {
    type.field("activeCheckpointChallenges", &CheckpointChallengeUserData::activeCheckpointChallenges)
        .field("completedCheckpointChallenges", &CheckpointChallengeUserData::completedCheckpointChallenges);
}

// Each speed-up is later subtracted as a duration, so each must have a fixed length; an empty list
// passes.
void UserCheckpointChallenge::afterRead() { std::ranges::for_each(speedUps, requireFixedLength); }

// Null in two cases: no `config` is attached yet, or it has no cohort with the player's cohort id.
// The pointer leads into `config`, so it is good only as long as that record lives unchanged.
const CheckpointCohort* UserCheckpointChallenge::checkpointCohort() const {
    return config ? config->cohorts.find(checkpointChallengeCohortId) : nullptr;
}

// Without a cohort the list is empty. The pointers lead into the configuration and not into the
// vector, so they outlast the returned list.
std::vector<std::pair<std::string, const CheckpointStage*>> UserCheckpointChallenge::orderedStages() const {
    std::vector<std::pair<std::string, const CheckpointStage*>> ordered;
    if (const CheckpointCohort* const cohort = checkpointCohort())
        for (const auto& [id, stage] : cohort->stages) ordered.emplace_back(id, &stage);
    // Sorts by the wins needed, and stages with equal needs keep the order of the map. Needs of
    // 10, 3 and 5 come out as 3, 5 and 10, so `back()` is the last stage to reach;
    // `getPercentageComplete()` relies on that.
    std::ranges::stable_sort(ordered, {}, [](const auto& each) { return each.second->gamesRequired; });
    return ordered;
}

// Takes the first stage that needs more wins than he has. With needs of 3, 5 and 10, a player with
// 3 wins has reached the first stage and plays for the one at 5; with 10 wins he gets null. Null
// also comes back when there are no stages.
const CheckpointStage* UserCheckpointChallenge::checkpointStage() const {
    for (const auto& [id, stage] : orderedStages())
        if (wins < stage->gamesRequired) return stage;
    return nullptr;
}

std::string UserCheckpointChallenge::logoImageUrl() const { return config ? config->metadata.logoImageUrl : ""; }
std::string UserCheckpointChallenge::backgroundImageUrl() const {
    return config ? config->metadata.backgroundImageUrl : "";
}
std::string UserCheckpointChallenge::iconImageUrl() const { return config ? config->metadata.iconImageUrl : ""; }

// Measures wins against the last stage: 4 wins of 10 give 0.4. The result isn't capped, so 12 wins
// give 1.2 and callers must test for `>= 1`, not for equality.
double UserCheckpointChallenge::getPercentageComplete() const {
    const auto stages = orderedStages();
    // With no configuration attached the progress is 0, so such a run doesn't pass for one whose
    // last stage is reached.
    if (stages.empty()) return 0;
    const int needed = stages.back().second->gamesRequired;
    // The cast keeps 4 / 10 from becoming 0 in integer division. A last stage that needs no wins
    // counts as reached, which also avoids dividing by zero.
    return needed > 0 ? static_cast<double>(wins) / needed : 1;
}

// Moves the start of the wait back by the sum of the speed-ups, leaving the stored start as it is.
// A wait begun at 12:00 with speed-ups of 10 and 5 minutes counts from 11:45.
std::optional<Instant> UserCheckpointChallenge::getAdjustedRefreshTimeStart() const {
    if (!refreshLifeTimeStart) return std::nullopt;
    Instant start = *refreshLifeTimeStart;
    for (const Period& speedUp : speedUps) start = start - speedUp.toDuration();
    return start;
}

std::optional<Instant> UserCheckpointChallenge::refreshLifeTimeEnd() const {
    const CheckpointCohort* const cohort = checkpointCohort();
    if (!cohort || !cohort->lifeRefreshTime || !refreshLifeTimeStart) return std::nullopt;
    // The adjusted start is empty only when `refreshLifeTimeStart` is, which has just been ruled
    // out, so it can be dereferenced. With a start of 12:00, speed-ups of 15 minutes and a refresh
    // time of 60, the life comes at 12:45.
    return *getAdjustedRefreshTimeStart() + cohort->lifeRefreshTime->toDuration();
}

// The comparison goes by the described fields, so `config`, which isn't described, plays no part,
// and a new field joins in once `describe` lists it.
bool UserCheckpointChallenge::operator==(const UserCheckpointChallenge& other) const {
    return sameFields(*this, other, "totalResets");
}
