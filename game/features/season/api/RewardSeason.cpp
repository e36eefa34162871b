// The season pass: its configuration, and how far the player has come.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/models/RecordHelpers.h"

void RewardSeasonConfig::describe(TypeDescription<RewardSeasonConfig>& type) {
    using Record = RewardSeasonConfig;
    // The closing hook links each stage to its season after the stages have been read.
    type.field("id", &Record::id)
        .field("startTime", &Record::startTime)
        .field("duration", &Record::duration)
        .field("passPriceStoreItemId", &Record::passPriceStoreItemId)
        .field("passPriceBonusStoreItemId", &Record::passPriceBonusStoreItemId)
        .field("stages", &Record::stages)
        .field("vaultIndex", &Record::vaultIndex)
        .field("pcPerPointRate", &Record::pcPerPointRate)
        .field("metadata", &Record::metadata)
        .afterRead(&Record::afterRead);
}

void RewardSeasonConfig::Stage::describe(TypeDescription<Stage>& type) {
    type.field("stage", &Stage::stage)
        .field("pointsRequired", &Stage::pointsRequired)
        .field("standardRewardId", &Stage::standardRewardId)
        .field("premiumRewardId", &Stage::premiumRewardId);
}

void RewardSeasonConfig::MetaData::describe(TypeDescription<MetaData>& type) {
    // The last field is the odd one: its name in JSON has "Bundles" where the member has "Bundle".
    // Keep the `jsonName` when renaming, or the value is no longer found.
    type.field("headerImageUrl", &MetaData::headerImageUrl)
        .field("logoImageUrl", &MetaData::logoImageUrl)
        .field("buttonImageUrl", &MetaData::buttonImageUrl)
        .field("headerLogoImageUrl", &MetaData::headerLogoImageUrl)
        .field("storeImageUrl", &MetaData::storeImageUrl)
        .field("storeBundleImageUrl", &MetaData::storeBundleImageUrl)
        .field("featuredOfferImageUrl", &MetaData::featuredOfferImageUrl)
        .field("storeButtonColor1", &MetaData::storeButtonColor1)
        .field("storeButtonColor2", &MetaData::storeButtonColor2)
        .field("reverseOrderBundleInStore", &MetaData::reverseOrderBundleInStore,
               jsonName("reverseOrderBundlesInStore"));
}

void RewardSeasonData::describe(TypeDescription<RewardSeasonData>& type) {
    using Record = RewardSeasonData;
    type.field("prevConfig", &Record::prevConfig)
        .field("currentConfig", &Record::currentConfig)
        .field("nextSeasonStartTime", &Record::nextSeasonStartTime)
        .field("pinPerkMult", &Record::pinPerkMult)
        .field("openBagPerkMult", &Record::openBagPerkMult)
        .field("preSeasonHeaderImageUrl", &Record::preSeasonHeaderImageUrl);
}

void RewardSeasonConfig::afterRead() {
    // The season's length must not depend on the calendar, as a month's does.
    requireFixedLength(duration);
    // The stages are held by value, so each gets a weak link to the season that contains it. That
    // link stays empty unless the season is already owned by a `shared_ptr`.
    for (Stage& stage : stages) stage.seasonConfig = weak_from_this();
}

// The title and the name are looked up by this base and not by the full id, so seasons with the
// same base share their texts.
std::string RewardSeasonConfig::idBase() const { return idBaseOf(id); }

// Gives running totals, not the single requirements: stages that need 10, 20 and 30 points give
// 10, 30, 60. Entry i is thus the sum for the first i + 1 stages, which `getTotalSeasonPoints`
// relies on.
std::vector<int> RewardSeasonConfig::pointsRequiredForStage() const {
    std::vector<int> sums;
    int sum = 0;
    for (const Stage& stage : stages) sums.push_back(sum += stage.pointsRequired);
    return sums;
}

const RewardSeasonConfig::Stage* RewardSeasonConfig::getStage(int stage) const {
    // Matches the stage's own number and not its position in the list; null if there is none. The
    // pointer leads into `stages`.
    return firstWhere(stages, &Stage::stage, stage);
}

std::string RewardSeasonConfig::localizedTitle() const { return localized("rewardSeason." + idBase() + "-title"); }
std::string RewardSeasonConfig::localizedName() const { return localized("rewardSeason." + idBase() + "-name"); }

void RewardSeasonUserData::describe(TypeDescription<RewardSeasonUserData>& type) {
    type.field("points", &RewardSeasonUserData::points)
        .field("activeEntry", &RewardSeasonUserData::activeEntry)
        .field("completedEntries", &RewardSeasonUserData::completedEntries);
}

void RewardSeasonUserData::Entry::describe(TypeDescription<Entry>& type) {
    type.field("seasonId", &Entry::seasonId)
        .field("stages", &Entry::stages)
        .field("boughtSeasonPass", &Entry::boughtSeasonPass);
}

void RewardSeasonUserData::Entry::Stage::describe(TypeDescription<Stage>& type) {
    type.field("unlocked", &Stage::unlocked)
        .field("collectedStandardReward", &Stage::collectedStandardReward)
        .field("collectedPremiumReward", &Stage::collectedPremiumReward)
        .field("stage", &Stage::stage);
}

const RewardSeasonUserData::Entry::Stage* RewardSeasonUserData::Entry::getCurrentStage() const {
    // The current stage is the first one still locked, so this is null once all are unlocked.
    return firstWhere(stages, &Stage::unlocked, false);
}

int RewardSeasonUserData::Entry::getCurrentStageIndex() const {
    const Stage* const current = getCurrentStage();
    // Subtracting the start of the vector turns the pointer into a position. With five stages and
    // two unlocked it is 2; with all five unlocked it stays at the last, 4. An empty list gives
    // -1, so check before using it as an index.
    return static_cast<int>(current ? current - stages.data() : std::ssize(stages) - 1);
}

const RewardSeasonUserData::Entry::Stage* RewardSeasonUserData::Entry::getStage(int stage) const {
    return firstWhere(stages, &Stage::stage, stage);
}

bool RewardSeasonUserData::Entry::isRewardSeasonComplete() const {
    // Stages beyond the vault may stay locked: with `vaultIndex` 30, a locked stage 31 doesn't
    // hold up completion but a locked stage 30 does. `hasVault` is asked first, as the index
    // matters only then. An entry without stages counts as complete.
    return std::ranges::all_of(
        stages, [&](const Stage& stage) { return stage.unlocked || (hasVault() && stage.stage > config->vaultIndex); });
}

int RewardSeasonUserData::Entry::getNumberOfStagesUntilCompletion() const {
    // Counts from the current position to the goal. Without a vault the goal is the last position:
    // ten stages at position 3 leave 6. With one it is `vaultIndex` + 2, so 30 at position 3
    // leaves 29. An empty list without a vault gives 0, as both sides are -1.
    return (hasVault() ? config->vaultIndex + 2 : static_cast<int>(stages.size()) - 1) - getCurrentStageIndex();
}

// The member pointer chooses which flag is tested, so one search serves the standard and the
// premium rewards. Whether the pass was bought is not looked at; a caller asking about premium
// rewards has to consider that itself.
bool RewardSeasonUserData::Entry::hasUnclaimed(bool Stage::* isCollected) const {
    return std::ranges::any_of(stages, [&](const Stage& stage) { return stage.unlocked && !(stage.*isCollected); });
}

const RewardSeasonUserData::Entry* RewardSeasonUserData::getEntry(const std::string& seasonId) const {
    // The active season is tried first, then the completed ones; null means the player has no
    // entry for that id. The result points into this record and doesn't outlive it.
    if (activeEntry && activeEntry->seasonId == seasonId) return &*activeEntry;
    return firstWhere(completedEntries, &Entry::seasonId, seasonId);
}

int RewardSeasonUserData::getTotalSeasonPoints() const {
    const auto pointsOfPassedStages = [](const Entry& entry) {
        // An entry whose configuration is not linked has no sums and so adds nothing to the total.
        const std::vector<int> sums = entry.config ? entry.config->pointsRequiredForStage() : std::vector<int>();
        const int passed = entry.getCurrentStageIndex();
        // The position equals the number of stages before the current one, hence the `- 1`: for
        // sums 10, 30, 60 and position 2 it takes 30. The bounds cover position 0, an empty entry,
        // and an entry with more stages than its configuration.
        return passed > 0 && passed <= std::ssize(sums) ? sums[passed - 1] : 0;
    };
    // `points` are those on top of the passed stages, and count only while a season is active: 30
    // for the stages and 5 points make 35. Completed seasons add their stage sums alone.
    int total = activeEntry ? pointsOfPassedStages(*activeEntry) + points : 0;
    for (const Entry& entry : completedEntries) total += pointsOfPassedStages(entry);
    return total;
}
