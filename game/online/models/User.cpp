/*
 * Maps the player's record and the sideband updates to JSON, and answers questions about the
 * player's permissions, notifications, guild and experiments. A new User starts with empty
 * sub-records instead of null pointers, and the query methods rely on that when they dereference
 * them unchecked. Cloning goes through the same field table as reading and writing, so what isn't
 * described there has to be copied by hand. Sideband data is cleared of null list entries once it
 * has been read.
 */
#include "game/online/models/User.h"

#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/ExperimentUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/LeaderboardSidebandData.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/Store.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/UserMessageData.h"
#include "game/online/models/UserNotificationData.h"

void describe(EnumDescription<UserPermission>& type) {
    using enum UserPermission;
    type.value("SUPERUSER", SUPERUSER).value("UNLIMITED_LEAGUES", UNLIMITED_LEAGUES);
}

void DebugSettings::describe(TypeDescription<DebugSettings>& type) { type.field("settings", &DebugSettings::settings); }

void User::describe(TypeDescription<User>& type) {
    // Where a key differs from the member's name, jsonName gives the key: h2hUserData is stored
    // under "h2h". Renaming a member that has no jsonName must keep the string here, or stored
    // data no longer matches. Members left out of this list don't survive a trip through JSON,
    // which matters to clone.
    type.field("id", &User::id)
        .field("debugSettings", &User::debugSettings)
        .field("username", &User::username)
        .field("profilePicURL", &User::profilePicURL)
        .field("dateJoined", &User::dateJoined)
        .field("lastLoggedIn", &User::lastLoggedIn)
        .field("globalProgress", &User::globalProgress)
        .field("suspendedDT", &User::suspendedDT)
        .field("activeSessionId", &User::activeSessionId)
        .field("ftueStages", &User::ftueStages)
        .field("clientSettings", &User::clientSettings)
        .field("permissions", &User::permissions)
        .field("messagingUserStates", &User::messagingUserStates)
        .field("promoCodes", &User::promoCodes)
        .field("referralUserData", &User::referralUserData, jsonName("referrals"))
        .field("rewards", &User::rewards)
        .field("store", &User::store)
        .field("numberOfPinsEarned", &User::numberOfPinsEarned)
        .field("mysteryBoxUserData", &User::mysteryBoxUserData, jsonName("mysteryBox"))
        .field("inventory", &User::inventory)
        .field("h2hUserData", &User::h2hUserData, jsonName("h2h"))
        .field("leagueUserData", &User::leagueUserData, jsonName("league"))
        .field("giftUserData", &User::giftUserData, jsonName("gift"))
        .field("tournamentUserData", &User::tournamentUserData, jsonName("tournament"))
        .field("battleUserData", &User::battleUserData, jsonName("battle"))
        .field("matchUserData", &User::matchUserData, jsonName("match"))
        .field("campaignUserData", &User::campaignUserData, jsonName("campaign"))
        .field("rewardTimers", &User::rewardTimers)
        .field("achievements", &User::achievements)
        .field("rewardSeason", &User::rewardSeason)
        .field("experimentUserData", &User::experimentUserData, jsonName("experiment"))
        .field("corvaneCupUserData", &User::corvaneCupUserData, jsonName("corvaneCup"))
        .field("watchAndEarnUserData", &User::watchAndEarnUserData, jsonName("watchAndEarn"))
        .field("targetedAdsConsentState", &User::targetedAdsConsentState)
        .field("friendChallenge", &User::friendChallenge)
        .field("userMessageData", &User::userMessageData, jsonName("messages"))
        .field("cueSchool", &User::cueSchool)
        .field("checkpointChallenges", &User::checkpointChallenges)
        .field("luckyShotUserData", &User::luckyShotUserData, jsonName("luckyShot"))
        .field("h2hChallenges", &User::h2hChallenges)
        .field("cueballQuickSelectRules", &User::cueballQuickSelectRules)
        .field("guildUserData", &User::guildUserData, jsonName("guild"))
        .field("attributionData", &User::attributionData);
}

namespace {

// T is deduced separately for each argument, so records of unrelated types can be passed in one
// call. The pointers are taken by reference because the members themselves are replaced, whatever
// they held before.
template<class... T>
void makeEmpty(std::shared_ptr<T>&... records) {
    ((records = std::shared_ptr<T>(new T)), ...);
}

}  // namespace

User::User() {
    // A record that the methods below dereference without a check must be in this list;
    // hasActiveGuild, for one, does so with guildUserData. cueballQuickSelectRules is left out
    // because its absence has a meaning of its own in isCueballQuickSelectEnabled.
    makeEmpty(globalProgress, clientSettings, promoCodes, referralUserData, rewards, store, mysteryBoxUserData,
              inventory, h2hUserData, leagueUserData, giftUserData, tournamentUserData, battleUserData, matchUserData,
              campaignUserData, rewardTimers, achievements, rewardSeason, experimentUserData, corvaneCupUserData,
              watchAndEarnUserData, targetedAdsConsentState, friendChallenge, userMessageData, cueSchool,
              checkpointChallenges, luckyShotUserData, h2hChallenges, guildUserData, attributionData);
}

User User::clone() const {
    // A plain copy of a User would share the sub-records through their shared pointers, and a
    // change to one user would show in the other. Writing to JSON and reading back builds separate
    // records.
    User copy = fromJson<User>(toJson(*this));
    // isNewUser and countryCodeIso2 aren't among the described fields, so the trip through JSON
    // loses them. Any further member that is kept out of describe but should be cloned needs a
    // line here as well.
    copy.isNewUser = isNewUser;
    copy.countryCodeIso2 = countryCodeIso2;
    return copy;
}

bool User::isCueballQuickSelectEnabled(const std::string& gamemode) const {
    // The unlock comes first: until the cue school has unlocked cue balls, the answer is no,
    // whatever the rules say.
    if (!isFeatureUnlocked(CueSchoolUnlock::CueBalls)) return false;
    // Without any rules the quick selection is on for whatever gamemode is asked about. Once there
    // are rules, the entry for the gamemode decides.
    return !cueballQuickSelectRules || getOrDefault(*cueballQuickSelectRules, gamemode);
}

bool User::hasActiveGuild() const { return guildUserData->activeGuild.has_value(); }

bool User::hasPermission(UserPermission permission) const {
    // Permissions are held as strings, so the enum value is looked up by its name. SUPERUSER
    // implies the others: a user who has just that one also passes a check for UNLIMITED_LEAGUES.
    return permissions.contains(enumName(UserPermission::SUPERUSER)) || permissions.contains(enumName(permission));
}

bool User::hasDisabledNotification(NotificationType type) const {
    // The list names what is switched off, so a type that isn't in it is enabled, and an empty
    // list means that nothing is disabled.
    return holds(clientSettings->notificationsDisabled, enumName(type));
}

bool User::disableNotification(NotificationType type, bool disable) {
    // False tells the caller that the settings were already as wanted and nothing has changed.
    // Leaving here also keeps a name from being added a second time when a disabled type is
    // disabled again.
    if (disable == hasDisabledNotification(type)) return false;
    if (disable) {
        clientSettings->notificationsDisabled.push_back(enumName(type));
    } else {
        // std::erase removes every equal entry, so the type ends up enabled even if the settings
        // were read with its name in them twice.
        std::erase(clientSettings->notificationsDisabled, enumName(type));
    }
    return true;
}

std::optional<std::string> User::getCohortId(const std::string& experimentId) const {
    // This find gives a pointer to the entry, or null if there is none, instead of an iterator to
    // compare with end.
    const auto* const cohort = experimentUserData->cohorts.find(experimentId);
    // A user who has no cohort in this experiment gets nullopt, which a caller can tell apart from
    // an empty id. The result holds its own copy of the id, so it stays valid when the cohorts
    // change later.
    return cohort ? std::optional(cohort->cohortId) : std::nullopt;
}

void SidebandData::describe(TypeDescription<SidebandData>& type) {
    // The keys aren't always those of User for the same data: leagueUserData is "leagueUserData"
    // here but "league" there, while guildUserData is "guild" in both. Don't carry a jsonName over
    // from one table to the other without checking.
    type.field("globalProgress", &SidebandData::globalProgress)
        .field("pinsEarned", &SidebandData::pinsEarned)
        .field("notificationData", &SidebandData::notificationData)
        .field("updatedFtueStages", &SidebandData::updatedFtueStages)
        .field("updatedPromoCodeEntries", &SidebandData::updatedPromoCodeEntries)
        .field("removedActivePromotionalContestIds", &SidebandData::removedActivePromotionalContestIds)
        .field("rewardsAdded", &SidebandData::rewardsAdded)
        .field("rewardTimers", &SidebandData::rewardTimers)
        .field("referralUserData", &SidebandData::referralUserData)
        .field("mysteryBoxUserData", &SidebandData::mysteryBoxUserData)
        .field("updatedInventoryCues", &SidebandData::updatedInventoryCues)
        .field("updatedSelectedCueIds", &SidebandData::updatedSelectedCueIds)
        .field("updatedInventoryCueBalls", &SidebandData::updatedInventoryCueBalls)
        .field("updatedSelectedCueBallIds", &SidebandData::updatedSelectedCueBallIds)
        .field("updatedInventoryTables", &SidebandData::updatedInventoryTables)
        .field("updatedSelectedTableIds", &SidebandData::updatedSelectedTableIds)
        .field("updatedInventoryTableBonuses", &SidebandData::updatedInventoryTableBonuses)
        .field("updatedTourEntries", &SidebandData::updatedTourEntries)
        .field("storePurchaseContext", &SidebandData::storePurchaseContext, jsonName("purchaseContext"))
        .field("storeItemsPurchased", &SidebandData::storeItemsPurchased)
        .field("storeItemWrapper", &SidebandData::storeItemWrapper, jsonName("updatedStoreItems"))
        .field("store", &SidebandData::store)
        .field("dailyCuesPurchased", &SidebandData::dailyCuesPurchased)
        .field("leagueUserData", &SidebandData::leagueUserData)
        .field("updatedLeaderboardData", &SidebandData::updatedLeaderboardData)
        .field("giftUserData", &SidebandData::giftUserData)
        .field("tournamentUserData", &SidebandData::tournamentUserData)
        .field("battleUserData", &SidebandData::battleUserData)
        .field("matchUserData", &SidebandData::matchUserData)
        .field("h2hUserData", &SidebandData::h2hUserData)
        .field("achievements", &SidebandData::achievements)
        .field("rewardSeason", &SidebandData::rewardSeason)
        .field("corvaneCupUserData", &SidebandData::corvaneCupUserData)
        .field("campaign", &SidebandData::campaign)
        .field("watchAndEarnUserData", &SidebandData::watchAndEarnUserData)
        .field("messagingUserState", &SidebandData::messagingUserState)
        .field("targetedAdsConsentState", &SidebandData::targetedAdsConsentState)
        .field("updatedFriendChallengeStats", &SidebandData::updatedFriendChallengeStats,
               jsonName("updateFriendChallengeStats"))
        .field("userMessageData", &SidebandData::userMessageData, jsonName("messages"))
        .field("cueSchool", &SidebandData::cueSchool)
        .field("checkpointChallenges", &SidebandData::checkpointChallenges)
        .field("luckyShotUserData", &SidebandData::luckyShotUserData)
        .field("h2hChallenges", &SidebandData::h2hChallenges)
        .field("webStorePurchaseGrants", &SidebandData::webStorePurchaseGrants)
        .field("cueballQuickSelectRules", &SidebandData::cueballQuickSelectRules)
        .field("guildUserData", &SidebandData::guildUserData, jsonName("guild"))
        .afterRead(&SidebandData::afterRead);
}

void SidebandData::StoreItemWrapper::describe(TypeDescription<StoreItemWrapper>& type) {
    // The same key occurs at two levels: in the sideband data "updatedStoreItems" holds an object,
    // and within it "updatedStoreItems" is the list itself. This type exists for that inner level.
    type.field("updatedStoreItems", &StoreItemWrapper::updatedStoreItems);
}

void SidebandData::afterRead() {
    // Null entries are dropped right after reading, so code that goes through these lists later
    // doesn't meet them. A new list whose entries may be null belongs in this call too.
    dropNulls(rewardsAdded, updatedInventoryCues, updatedInventoryCueBalls, updatedInventoryTables,
              updatedInventoryTableBonuses, webStorePurchaseGrants);
    // The wrapper is absent when an update brings no store items, so it must be checked before its
    // list is reached.
    if (storeItemWrapper) dropNulls(storeItemWrapper->updatedStoreItems);
}
