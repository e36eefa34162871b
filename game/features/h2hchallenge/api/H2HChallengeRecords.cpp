// Head-to-head challenges: their configuration, and the player's points.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/online/models/RecordHelpers.h"

// The strings are the names in the data and the members are where the values go. A field left out
// here isn't read and keeps its default.
void H2HChallengeStage::describe(TypeDescription<H2HChallengeStage>& type) {
    using Record = H2HChallengeStage;
    type.field("stageId", &Record::stageId)
        .field("pointsRequired", &Record::pointsRequired)
        .field("reward", &Record::reward)
        .field("rewardIds", &Record::rewardIds)
        .field("multiplierImmunityIncrease", &Record::multiplierImmunityIncrease)
        .field("multiplierIncrease", &Record::multiplierIncrease);
}

void H2HChallengeCohort::describe(TypeDescription<H2HChallengeCohort>& type) {
    using Record = H2HChallengeCohort;
    type.field("cohortId", &Record::cohortId)
        .field("eligibilityContext", &Record::eligibilityContext)
        .field("stages", &Record::stages)
        .field("pointMultipliers", &Record::pointMultipliers)
        .field("startingMultiplierIndex", &Record::startingMultiplierIndex);
}

void H2HChallengeCohort::PointMultiplier::describe(TypeDescription<PointMultiplier>& type) {
    type.field("multiplier", &PointMultiplier::multiplier)
        .field("resetCurrencyPrice", &PointMultiplier::resetCurrencyPrice);
}

void H2HChallenge::describe(TypeDescription<H2HChallenge>& type) {
    type.field("id", &H2HChallenge::id)
        .field("startTime", &H2HChallenge::startTime)
        .field("endTime", &H2HChallenge::endTime)
        .field("cohorts", &H2HChallenge::cohorts)
        .field("h2hChallengePoints", &H2HChallenge::h2hChallengePoints);
}

void H2HChallenge::H2HChallengePoints::describe(TypeDescription<H2HChallengePoints>& type) {
    using Record = H2HChallengePoints;
    type.field("eightBallSunk", &Record::eightBallSunk)
        .field("kickShot", &Record::kickShot)
        .field("bankShot", &Record::bankShot)
        .field("comboShot", &Record::comboShot)
        .field("caromShot", &Record::caromShot)
        .field("straightShot", &Record::straightShot);
}

// The hook runs after reading, once completedConfigs has been filled.
void H2HChallengeData::describe(TypeDescription<H2HChallengeData>& type) {
    type.field("config", &H2HChallengeData::config)
        .field("completedConfigs", &H2HChallengeData::completedConfigs)
        .afterRead(&H2HChallengeData::afterRead);
}

void H2HChallengeReward::describe(TypeDescription<H2HChallengeReward>& type) {
    type.field("rewardedItem", &H2HChallengeReward::rewardedItem)
        .field("rewardedBagItems", &H2HChallengeReward::rewardedBagItems);
}

// Spares every loop over the completed challenges a test for null. The running one is left alone,
// because null has a meaning there.
void H2HChallengeData::afterRead() { dropNulls(completedConfigs); }

void H2HChallengeUserData::describe(TypeDescription<H2HChallengeUserData>& type) {
    type.field("activeEntry", &H2HChallengeUserData::activeEntry)
        .field("completedEntries", &H2HChallengeUserData::completedEntries);
}

// The entry's config isn't among these fields, so reading an entry doesn't supply it. It has to be
// set separately, and until then cohort() and all that builds on it find nothing.
void H2HChallengeUserData::Entry::describe(TypeDescription<Entry>& type) {
    type.field("h2hChallengeId", &Entry::h2hChallengeId)
        .field("h2hChallengeCohortId", &Entry::h2hChallengeCohortId)
        .field("points", &Entry::points)
        .field("multiplierIndex", &Entry::multiplierIndex)
        .field("rewardsAvailable", &Entry::rewardsAvailable)
        .field("multiplierImmunityEndTime", &Entry::multiplierImmunityEndTime);
}

// Points are kept with the id of their challenge, so that those of an earlier challenge aren't
// taken for progress in the present one.
void H2HChallengeLastSeenPoints::describe(TypeDescription<H2HChallengeLastSeenPoints>& type) {
    type.field("h2hChallengeId", &H2HChallengeLastSeenPoints::h2hChallengeId)
        .field("points", &H2HChallengeLastSeenPoints::points);
}

namespace {

// Gives null without a cohort or for an index outside the list: with three multipliers, 2 is the
// top one and 3 gives null. The pointer leads into the configuration and is good only as long as
// that lives.
const H2HChallengeCohort::PointMultiplier* levelOf(const H2HChallengeUserData::Entry& entry) {
    const H2HChallengeCohort* const cohort = entry.cohort();
    const bool exists =
        cohort && entry.multiplierIndex >= 0 && entry.multiplierIndex < std::ssize(cohort->pointMultipliers);
    return exists ? &cohort->pointMultipliers[entry.multiplierIndex] : nullptr;
}

}  // namespace

// Null both without a configuration and for a cohort id that it doesn't have. The other lookups go
// through here and inherit this answer.
const H2HChallengeCohort* H2HChallengeUserData::Entry::cohort() const {
    return config ? config->cohorts.find(h2hChallengeCohortId) : nullptr;
}

std::optional<float> H2HChallengeUserData::Entry::multiplier() const {
    const auto* const level = levelOf(*this);
    return level ? std::optional(level->multiplier) : std::nullopt;
}

std::optional<float> H2HChallengeUserData::Entry::maxMultiplier() const {
    // The maximum of an empty range is undefined, so that case has to leave first.
    if (!cohort() || cohort()->pointMultipliers.empty()) return std::nullopt;
    // Goes by the value of the multipliers, so the result is right even if the highest isn't last
    // in the list.
    return std::ranges::max(cohort()->pointMultipliers, {}, &H2HChallengeCohort::PointMultiplier::multiplier)
        .multiplier;
}

// Nothing can mean that there is no valid level or that this level has no price; the caller can't
// tell which.
std::optional<CurrencyPrice> H2HChallengeUserData::Entry::resetMultiplierCurrencyPrice() const {
    const auto* const level = levelOf(*this);
    return level ? level->resetCurrencyPrice : std::nullopt;
}

// Builds a new list on each call, lowest threshold first, so stages configured as 50, 10, 30 come
// out as 10, 30, 50. The sort is stable, and equal thresholds keep their configured order. The
// pointers lead into the cohort and must not outlive it.
std::vector<const H2HChallengeStage*> H2HChallengeUserData::Entry::stages() const {
    std::vector<const H2HChallengeStage*> ordered;
    if (cohort())
        for (const auto& [id, stage] : cohort()->stages) ordered.push_back(&stage);
    std::ranges::stable_sort(ordered, {}, &H2HChallengeStage::pointsRequired);
    return ordered;
}

// Finds the next stage still to be reached. The comparison is strict: with stages at 10, 30 and
// 50, a player with 30 points gets the one at 50, and with 50 points gets null, as nothing is
// left.
const H2HChallengeStage* H2HChallengeUserData::Entry::getStage(int withPoints) const {
    for (const H2HChallengeStage* const each : stages())
        if (each->pointsRequired > withPoints) return each;
    return nullptr;
}

const H2HChallengeStage* H2HChallengeUserData::Entry::getStage(const std::string& stageId) const {
    // Otherwise a blank id could match a stage that was configured without one.
    if (isBlank(stageId)) return nullptr;
    for (const H2HChallengeStage* const each : stages())
        if (each->stageId == stageId) return each;
    return nullptr;
}

// Nothing means that there is no cohort; -1 means that there is one but the stage is null or not
// in it. Stages are matched by threshold, not by id or address, so with 10, 30, 30 the last one
// also gets index 1.
std::optional<int> H2HChallengeUserData::Entry::getStageIndex(const H2HChallengeStage* stage) const {
    if (!cohort()) return std::nullopt;
    const auto ordered = stages();
    for (int i = 0; stage && i < std::ssize(ordered); ++i)
        if (ordered[i]->pointsRequired == stage->pointsRequired) return i;
    return -1;
}

// Null for the first stage as well as for one that isn't found, since both indexes fail the test.
// With stages at 10, 30 and 50, the one at 50 has index 2 and leads to the one at 30.
const H2HChallengeStage* H2HChallengeUserData::Entry::getPreviousStage(const H2HChallengeStage* stage) const {
    const int index = getStageIndex(stage).value_or(-1);
    return index > 0 ? stages()[index - 1] : nullptr;
}
