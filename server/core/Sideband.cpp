/*
 * Works out what a change of a user means for his client: two JSON texts of the user, before and
 * after, become one text with the parts to update. A table pairs top-level members of the user
 * with functions that fill the matching parts of the SidebandData. The raw members are compared
 * first, and only if a relevant one differs are both users parsed in full and the functions for
 * the changed members run. Some functions copy a member whole, others pick out entries that are
 * new or different; an empty result means that there is nothing to tell.
 */
#include "server/core/Sideband.h"

#include <map>

#include "engine/base/OrderedMap.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "server/features/Accounts.h"

namespace server {

namespace {

// Compares the serialized texts, so the types need no operator== and only what is serialized
// counts.
template<class T>
bool differ(const T& before, const T& after) {
    return toJson(before) != toJson(after);
}

// Gives the values that are new or differ, without their keys: from {1: a, 2: b} to {1: a, 2: c,
// 3: d} it gives c and d. An entry that has disappeared isn't reported. If nothing changed the
// result is nullopt, not an empty list, so the optional member stays unset.
template<class K, class V>
std::optional<std::vector<V>> changedEntries(const OrderedMap<K, V>& before, const OrderedMap<K, V>& after) {
    std::vector<V> changed;
    for (const auto& [key, value] : after) {
        const V* const old = before.find(key);
        if (!old || differ(*old, value)) changed.push_back(value);
    }
    return changed.empty() ? std::nullopt : std::optional(changed);
}

// The pointer to member chooses which selection is compared, so one function serves cues, cue
// balls and tables. The key is the bag's index: if bag 0 keeps "a" and a new bag 1 selects "b",
// the result is {1: "b"}.
std::optional<OrderedMap<int, std::string>> changedSelections(const Inventory& before, const Inventory& after,
                                                              std::string InventoryBag::* selected) {
    OrderedMap<int, std::string> changed;
    for (int bag = 0; bag < std::ssize(after.bags); ++bag) {
        const std::string& id = after.bags[bag].*selected;
        // The test of the size comes first, since a bag that has just been added has no
        // counterpart to read.
        if (bag >= std::ssize(before.bags) || before.bags[bag].*selected != id) changed.set(bag, id);
    }
    return changed.empty() ? std::nullopt : std::optional(changed);
}

// Both members are template arguments, so each instance has the plain signature that the table
// needs. It ignores the earlier user: the caller has already found a difference, and the member
// goes out complete.
template<auto member, auto slice>
void whole(const User&, const User& after, SidebandData& sideband) {
    sideband.*slice = after.*member;
}

void stages(const User& before, const User& after, SidebandData& sideband) {
    // The set is created even if no stage is new, so a change that only removes stages yields an
    // empty set, not an unset member.
    sideband.updatedFtueStages.emplace();
    for (const std::string& stage : after.ftueStages) {
        if (!before.ftueStages.contains(stage)) sideband.updatedFtueStages->insert(stage);
    }
}

void promoCodes(const User& before, const User& after, SidebandData& sideband) {
    // Only the claim history counts here. If something else in the promo codes changed, the slice
    // is called but leaves its member unset.
    sideband.updatedPromoCodeEntries = changedEntries(before.promoCodes->claimHistory, after.promoCodes->claimHistory);
}

// No slice removes one: only the result of its claim does.
void grants(const User& before, const User& after, SidebandData& sideband) {
    // Starts from all rewards that wait now and drops those whose grantId was there before: from 1
    // and 2 to 2 and 3 leaves 3. A grant altered under the same id is therefore not reported.
    std::vector<std::shared_ptr<RewardGrant>> added = after.rewards->rewardsToClaim;
    std::erase_if(added, [&](const auto& grant) {
        return firstWhere(before.rewards->rewardsToClaim, &RewardGrant::grantId, grant->grantId) != nullptr;
    });
    if (!added.empty()) sideband.rewardsAdded = added;
}

void timers(const User&, const User& after, SidebandData& sideband) {
    // Takes the timers out of the object around them, which the plain copy in whole() can't do.
    sideband.rewardTimers = after.rewardTimers->timers;
}

void inventory(const User& userBefore, const User& userAfter, SidebandData& sideband) {
    const Inventory& before = *userBefore.inventory;
    const Inventory& after = *userAfter.inventory;
    // Each collection is compared by itself, so one new cue doesn't send the rest of the
    // inventory. Items that were removed don't show up in these lists.
    sideband.updatedInventoryCues = changedEntries(before.cues, after.cues);
    sideband.updatedInventoryCueBalls = changedEntries(before.cueBalls, after.cueBalls);
    sideband.updatedInventoryTables = changedEntries(before.tables, after.tables);
    sideband.updatedInventoryTableBonuses = changedEntries(before.tableBonuses, after.tableBonuses);
    sideband.updatedSelectedCueIds = changedSelections(before, after, &InventoryBag::selectedCueId);
    sideband.updatedSelectedCueBallIds = changedSelections(before, after, &InventoryBag::selectedCueBallId);
    sideband.updatedSelectedTableIds = changedSelections(before, after, &InventoryBag::selectedTableId);
}

void headToHead(const User& before, const User& after, SidebandData& sideband) {
    sideband.h2hUserData = after.h2hUserData;
    OrderedMap<TourType, std::vector<TourEntry>> changed;
    for (const auto& [type, tour] : after.h2hUserData->tours) {
        const auto* const old = before.h2hUserData->tours.find(type);
        // A tour that wasn't there before is compared with an empty map, so all its entries count
        // as new. Tours without changed entries get no key at all.
        if (const auto entries = changedEntries(old ? old->entries : OrderedMap<int, TourEntry>(), tour.entries))
            changed.set(type, *entries);
    }
    if (!changed.empty()) sideband.updatedTourEntries = changed;
}

// Without the active challenge the client would clear its own.
void campaign(const User& userBefore, const User& userAfter, SidebandData& sideband) {
    const CampaignUserData& before = *userBefore.campaignUserData;
    const CampaignUserData& after = *userAfter.campaignUserData;
    sideband.campaign = std::make_shared<CampaignSidebandData>();
    // These lists aren't optional in the campaign's part, so a nullopt from changedEntries()
    // becomes an empty list.
    sideband.campaign->updatedLevels =
        changedEntries(before.unlockedLevels, after.unlockedLevels).value_or(std::vector<CampaignUserProgression>());
    sideband.campaign->updatedChallenges = changedEntries(before.unlockedChallenges, after.unlockedChallenges)
                                               .value_or(std::vector<CampaignUserChallenge>());
    sideband.campaign->activeChallenge = after.activeChallenge;
    sideband.campaign->modeUnlocked = after.modeUnlocked;
}

// The slice holds one pair, and a transaction ends at most one match of his.
void friendChallenges(const User& before, const User& after, SidebandData& sideband) {
    for (const auto& [friendId, stats] : after.friendChallenge->stats) {
        const auto* const old = before.friendChallenge->stats.find(friendId);
        // Each assignment replaces the one before, so if several friends' stats differed, only the
        // last in the map's order would be kept.
        if (!old || differ(*old, stats))
            sideband.updatedFriendChallengeStats =
                std::make_shared<UpdatedFriendChallengeStats>(UpdatedFriendChallengeStats{friendId, stats});
    }
}

// One row of the table: the name of a top-level member in the user's JSON, and the function that
// turns its change into sideband data. A null function marks a member whose changes aren't sent
// this way.
struct Slice {
    const char* member;
    void (*fill)(const User& before, const User& after, SidebandData& sideband) = nullptr;
};

// A change is noticed only for members listed here, so a new member of the user needs a row, even
// if without a function. The name must be the one in the JSON, which can differ from the C++
// members beside it, as with "referrals". The functions run in this order, but each fills members
// of its own, so none depends on another.
const Slice slices[] = {
    {"globalProgress", whole<&User::globalProgress, &SidebandData::globalProgress>},
    {"numberOfPinsEarned", whole<&User::numberOfPinsEarned, &SidebandData::pinsEarned>},
    {"referrals", whole<&User::referralUserData, &SidebandData::referralUserData>},
    {"mysteryBox", whole<&User::mysteryBoxUserData, &SidebandData::mysteryBoxUserData>},
    {"store", whole<&User::store, &SidebandData::store>},
    {"league", whole<&User::leagueUserData, &SidebandData::leagueUserData>},
    {"gift", whole<&User::giftUserData, &SidebandData::giftUserData>},
    {"tournament", whole<&User::tournamentUserData, &SidebandData::tournamentUserData>},
    {"battle", whole<&User::battleUserData, &SidebandData::battleUserData>},
    {"match", whole<&User::matchUserData, &SidebandData::matchUserData>},
    {"achievements", whole<&User::achievements, &SidebandData::achievements>},
    {"rewardSeason", whole<&User::rewardSeason, &SidebandData::rewardSeason>},
    {"corvaneCup", whole<&User::corvaneCupUserData, &SidebandData::corvaneCupUserData>},
    {"watchAndEarn", whole<&User::watchAndEarnUserData, &SidebandData::watchAndEarnUserData>},
    {"messagingUserStates", whole<&User::messagingUserStates, &SidebandData::messagingUserState>},
    {"targetedAdsConsentState", whole<&User::targetedAdsConsentState, &SidebandData::targetedAdsConsentState>},
    {"messages", whole<&User::userMessageData, &SidebandData::userMessageData>},
    {"cueSchool", whole<&User::cueSchool, &SidebandData::cueSchool>},
    {"checkpointChallenges", whole<&User::checkpointChallenges, &SidebandData::checkpointChallenges>},
    {"luckyShot", whole<&User::luckyShotUserData, &SidebandData::luckyShotUserData>},
    {"h2hChallenges", whole<&User::h2hChallenges, &SidebandData::h2hChallenges>},
    {"cueballQuickSelectRules", whole<&User::cueballQuickSelectRules, &SidebandData::cueballQuickSelectRules>},
    {"guild", whole<&User::guildUserData, &SidebandData::guildUserData>},
    {"ftueStages", stages},
    {"promoCodes", promoCodes},
    {"rewards", grants},
    {"rewardTimers", timers},
    {"inventory", inventory},
    {"h2h", headToHead},
    {"campaign", campaign},
    {"friendChallenge", friendChallenges},
    // The client changes these himself, or sees them at his next login.
    {"id"},
    {"debugSettings"},
    {"username"},
    {"profilePicURL"},
    {"dateJoined"},
    {"lastLoggedIn"},
    {"suspendedDT"},
    {"activeSessionId"},
    {"clientSettings"},
    {"permissions"},
    {"experiment"},
    {"attributionData"},
};

std::vector<const Slice*> changedSlices(const std::string& before, const std::string& after) {
    using Members = std::map<std::string, RawJson>;
    // Only the top level is split; each member's value stays raw text, which spares parsing two
    // whole users when nothing relevant changed.
    auto old = fromJson<Members>(before), now = fromJson<Members>(after);
    std::vector<const Slice*> changed;
    for (const Slice& slice : slices) {
        // The index operator adds an empty value for a missing name, so a member absent from both
        // texts counts as unchanged. This is also why the maps can't be const.
        if (slice.fill && old[slice.member] != now[slice.member]) changed.push_back(&slice);
    }
    return changed;
}

}  // namespace

// Answers from the raw members alone, without building the users. It can be true although
// sidebandBetween() then gives an empty text, for instance when a reward was only removed.
bool concernsClient(const std::string& before, const std::string& after) {
    return !changedSlices(before, after).empty();
}

std::string sidebandBetween(const std::string& before, const std::string& after) {
    const std::vector<const Slice*> changed = changedSlices(before, after);
    if (changed.empty()) return "";
    // The functions need typed users, so the costly full parsing happens here, once for all
    // changed slices.
    const auto userBefore = fromJson<User>(before), userAfter = fromJson<User>(after);
    SidebandData sideband;
    for (const Slice* slice : changed) slice->fill(userBefore, userAfter, sideband);
    const std::string text = toJson(sideband);
    // A slice may have changed without filling anything, as when a claim only takes a grant away.
    // The empty object is then turned into an empty text, the same answer as for no change.
    return text == "{}" ? "" : text;
}

// Includes the rows without a function, so the list can be compared with the members that a user
// really has to find one that the table lacks.
std::vector<std::string> knownUserMembers() {
    std::vector<std::string> names;
    for (const Slice& slice : slices) names.push_back(slice.member);
    return names;
}

}  // namespace server
