// Missions: their configuration, and the player's progress in them.
#include <algorithm>

#include "engine/data/Duration.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/season/api/AchievementConfig.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"

namespace {

// The position in the list picks the kind of reward: 0 is the standard one, 1 the premium one. A
// list with a single entry therefore gives null for the premium one. The pointer leads into the
// vector and is good only while that vector lives and is not changed.
const RewardInstance* rewardAt(const std::vector<RewardInstance>& rewards, std::size_t index) {
    return index < rewards.size() ? &rewards[index] : nullptr;
}

// What stands in a mission's text for the replacement of that name.
std::optional<std::string> parameterText(const std::string& name, const std::string& parameter,
                                         const GlobalGameData& data) {
    // Bag types and tables are turned into translated names through a key built from the
    // parameter: a table "x" looks up "inventory.table.x-name".
    if (name == "bag_type") return localized("bagType." + parameter);
    if (name == "table_id") return localized("inventory.table." + parameter + "-name");
    // Names without a rule of their own get the parameter as it stands, untranslated.
    if (name != "cueBall_id") return parameter;
    const auto cueBall = data.findCueBall(parameter);
    // An unknown cue ball gives no text at all, so the caller leaves the replacement out and
    // doesn't show a raw id.
    return cueBall ? std::optional(cueBall->getName()) : std::nullopt;
}

}  // namespace

void describe(EnumDescription<AchievementActionType>& type) {
    using enum AchievementActionType;
    type.value("Cumulative", Cumulative).value("AmountOrGreater", AmountOrGreater).value("AmountOrLess", AmountOrLess);
}

void AchievementConfig::describe(TypeDescription<AchievementConfig>& type) {
    using Record = AchievementConfig;
    // The hook at the end runs once the fields are filled; it numbers the steps and links them to
    // this group.
    type.field("id", &Record::id)
        .field("locId", &Record::locId)
        .field("startTime", &Record::startTime)
        .field("duration", &Record::duration)
        .field("upgradeRewardsPrice", &Record::upgradeRewardsPrice)
        .field("rewards", &Record::rewards)
        .field("items", &Record::items)
        .afterRead(&Record::afterRead);
}

void AchievementConfig::Item::describe(TypeDescription<Item>& type) {
    // `itemIndex` and `achievementConfig` are left out on purpose: they aren't data from outside
    // but are set by the group's `afterRead`.
    type.field("duration", &Item::duration)
        .field("action", &Item::action)
        .field("actionType", &Item::actionType)
        .field("amountRequired", &Item::amountRequired)
        .field("division", &Item::division)
        .field("actionStrParam", &Item::actionStrParam)
        .field("skipPrice", &Item::skipPrice)
        .field("unlocksNext", &Item::unlocksNext)
        .field("rewards", &Item::rewards);
}

void AchievementData::describe(TypeDescription<AchievementData>& type) {
    type.field("configs", &AchievementData::configs)
        .field("completedConfigs", &AchievementData::completedConfigs)
        .afterRead(&AchievementData::afterRead);
}

const RewardInstance* AchievementConfig::Item::standardReward() const { return rewardAt(rewards, 0); }
const RewardInstance* AchievementConfig::Item::premiumReward() const { return rewardAt(rewards, 1); }

// Builds the text in two parts: the replacements for its placeholders, then the key of the
// sentence. The amount is always among the replacements, the division only when the step has one.
std::string AchievementConfig::Item::localizedDescription(const GlobalGameData& data) const {
    std::vector<std::pair<std::string, std::string>> replacements{{"amount", localizedNumber(amountRequired)}};
    if (division) replacements.emplace_back("division", localized("leagues." + enumName(*division)));
    for (const auto& [name, actions] : data.achievementActionLocReplacementData) {
        // A replacement is used only if the step has a parameter and the global data lists this
        // step's action under that name; otherwise the parameter means nothing for it.
        if (actionStrParam.empty() || !actions.contains(action)) continue;
        if (const auto text = parameterText(name, actionStrParam, data)) replacements.emplace_back(name, *text);
    }
    // Cumulative steps use the plain key, the others add their type. For an action "win" that is
    // "achievements.item-desc-win" or "achievements.item-desc-win-AmountOrGreater", so each
    // pairing needs its own translation.
    const std::string ending = actionType == AchievementActionType::Cumulative ? "" : '-' + enumName(actionType);
    return localized("achievements.item-desc-" + action + ending, replacements);
}

void AchievementConfig::afterRead() {
    // A calendar length such as a month varies with its start date, while `expirationTime` turns
    // this period into a plain `Duration`.
    if (duration) requireFixedLength(*duration);
    // Must come before the loop, which dereferences every step. It also settles the numbering: of
    // A, null, B there remain A with 0 and B with 1.
    dropNulls(items);
    int index = 0;
    for (const auto& item : items) {
        item->itemIndex = index++;
        // The link back is weak because the group already owns its steps; a shared one would make
        // a cycle that is never freed. It is filled only if the group itself is held by a
        // `shared_ptr` at this point.
        item->achievementConfig = weak_from_this();
    }
}

const RewardInstance* AchievementConfig::standardReward() const { return rewardAt(rewards, 0); }
const RewardInstance* AchievementConfig::premiumReward() const { return rewardAt(rewards, 1); }

// Needs both a start and a duration, and is empty if either is missing. The check comes first
// because both optionals are dereferenced after it.
std::optional<Instant> AchievementConfig::expirationTime() const {
    return hasExpirationTime() ? std::optional(*startTime + duration->toDuration()) : std::nullopt;
}

std::string AchievementConfig::localizedName() const { return localized("achievements.group-title-" + locId); }

std::string AchievementConfig::localizedDescription() const {
    // A group may have a description of its own; if there is no translation under its `locId`, the
    // common default is shown. Both get the number of steps as "amount".
    const std::string ownKey = "achievements.group-desc-" + locId;
    return localized(LocManager::instance()->hasTranslation(ownKey) ? ownKey : "achievements.group-desc-default",
                     {{"amount", localizedNumber(static_cast<int>(items.size()))}});
}

// Lets later code go through either list without testing for null.
void AchievementData::afterRead() { dropNulls(configs, completedConfigs); }

void UserAchievement::describe(TypeDescription<UserAchievement>& type) {
    // `id` is not read here, since it is the key under which the record stands in
    // `activeAchievements`; `config` is linked later.
    type.field("usePremiumRewards", &UserAchievement::usePremiumRewards).field("items", &UserAchievement::items);
}

void UserAchievement::Item::describe(TypeDescription<Item>& type) {
    type.field("progressAmount", &Item::progressAmount)
        .field("rewardClaimed", &Item::rewardClaimed)
        .field("usePremiumRewards", &Item::usePremiumRewards)
        .field("state", &Item::state)
        .field("expirationTime", &Item::expirationTime);
}

void describe(EnumDescription<UserAchievement::Item::State>& type) {
    using enum UserAchievement::Item::State;
    type.value("Achieved", Achieved).value("Failed", Failed);
}

void AchievementUserData::describe(TypeDescription<AchievementUserData>& type) {
    type.field("activeAchievements", &AchievementUserData::activeAchievements)
        .field("completedAchievements", &AchievementUserData::completedAchievements)
        .afterRead(&AchievementUserData::afterRead);
}

void AchievementReward::describe(TypeDescription<AchievementReward>& type) {
    type.field("rewardedItem", &AchievementReward::rewardedItem)
        .field("rewardedBagItem", &AchievementReward::rewardedBagItem)
        .field("bagReward", &AchievementReward::bagReward);
}

// Finds the first step that has neither been achieved nor failed, or null when every step is
// decided.
const UserAchievement::Item* UserAchievement::firstAvailableItem() const {
    return firstWhere(items, &Item::isAvailable, true);
}

const UserAchievement::Item* UserAchievement::firstLockedItem() const {
    // A failed step blocks as well as one in progress, for only an achieved one lets the player
    // past. If steps 0 and 1 both have `unlocksNext` and only 0 is achieved, the result is step 1.
    // Steps with no configuration linked are passed over.
    return firstWhere(
        items, [](const Item& item) { return !item.isAchieved() && item.config && item.config->unlocksNext; }, true);
}

const UserAchievement::Item* UserAchievement::firstNonCollectedItem() const {
    // Looks at the claim flag alone, so the step found may still be in progress or failed, not
    // just waiting to be collected.
    return firstWhere(items, &Item::rewardClaimed, false);
}

bool UserAchievement::completed() const {
    // Achieving every step is not enough; each reward must be claimed too. The group's own reward
    // waits on this, through `hasRewardsToClaim`. A group with no steps counts as completed.
    return std::ranges::all_of(items, &Item::isAchieved) && !firstNonCollectedItem();
}

Duration UserAchievement::timeRemaining(Instant now) const {
    // Not clamped: past the end the result is negative. As zero also stands for a group without an
    // end, `isExpired` asks for `hasExpirationTime` before it trusts this number.
    return config && config->hasExpirationTime() ? *config->expirationTime() - now : Duration::zero();
}

bool UserAchievement::canUpgradeRewards() const {
    // A claimed step can't gain from an upgrade any more, even if it has a premium reward.
    const auto wouldGain = [](const Item& item) {
        return !item.rewardClaimed && item.config && item.config->premiumReward();
    };
    // Once upgraded, there is nothing more to gain. Otherwise the group's own premium reward is
    // enough, or that of a single unclaimed step: with step 0 claimed, step 1 unclaimed and a
    // premium reward only on step 0, the answer is false.
    return !usePremiumRewards && ((config && config->premiumReward()) || std::ranges::any_of(items, wouldGain));
}

void AchievementUserData::afterRead() {
    for (auto& [id, achievement] : activeAchievements) {
        // The id stands only in the map's key, so it is copied into the record, which can then be
        // passed around without the map.
        achievement.id = id;
        int index = 0;
        // The index is the position in the list, from 0, and is what a claim or skip of this step
        // sends.
        for (UserAchievement::Item& item : achievement.items) item.itemIndex = index++;
    }
}
