// What a command or a push changed of the user. Each member is taken over by the service that owns that part of `User`;
// one that is absent means "unchanged".
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/features/store/api/PurchaseContext.h"
#include "game/online/models/MessagingUserState.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/TourEntry.h"

// These are declared but not defined, since this header holds them through shared pointers alone;
// whoever reads their members must include their own headers. Types held by value, such as
// PromoCodeEntry and TourEntry, need the full includes above.
struct AchievementUserData;
struct BattleUserData;
struct CampaignSidebandData;
struct CheckpointChallengeUserData;
struct CorvaneCupUserData;
struct CueSchoolUserData;
struct GiftUserData;
struct GlobalProgress;
struct GuildUserData;
struct H2HChallengeUserData;
struct H2HUserData;
struct InventoryCue;
struct InventoryCueBall;
struct InventoryTable;
struct InventoryTableBonus;
struct LeaderboardSidebandData;
struct LeagueUserData;
struct LuckyShotUserData;
struct MatchUserData;
struct MysteryBoxUserData;
struct ReferralUserData;
struct RewardGrant;
struct RewardSeasonUserData;
struct Store;
struct StoreItemDefn;
struct TargetedAdsConsentState;
struct TournamentUserData;
struct UpdatedFriendChallengeStats;
struct UserMessageData;
struct UserNotificationData;
struct WatchAndEarnUserData;
struct WebStorePurchaseGrant;

// Absence has two forms here: a null pointer for the single records, and an empty optional for the
// number, the lists, sets and maps and the wrapper. A container that is present but empty is a
// value of its own, so test the optional itself and not the size of what it holds.
struct SidebandData {
    static void describe(TypeDescription<SidebandData>& type);

    // This list sits in an object of its own, one level deeper than the other lists;
    // updatedStoreItems() below spares callers that level.
    struct StoreItemWrapper {
        static void describe(TypeDescription<StoreItemWrapper>& type);
        std::vector<std::shared_ptr<StoreItemDefn>> updatedStoreItems;
    };

    std::shared_ptr<GlobalProgress> globalProgress;
    // Zero is a value here and differs from absent.
    std::optional<int> pinsEarned;
    std::shared_ptr<UserNotificationData> notificationData;
    std::optional<OrderedSet<std::string>> updatedFtueStages;
    std::optional<std::vector<PromoCodeEntry>> updatedPromoCodeEntries;
    std::optional<OrderedSet<std::string>> removedActivePromotionalContestIds;
    std::optional<std::vector<std::shared_ptr<RewardGrant>>> rewardsAdded;
    std::optional<OrderedMap<TimedRewardType, TimedRewardData::TimerData>> rewardTimers;
    std::shared_ptr<ReferralUserData> referralUserData;
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;
    std::optional<std::vector<std::shared_ptr<InventoryCue>>> updatedInventoryCues;
    // An entry pairs a bag's index with an id, so keys 0 and 1 can carry different cues, and a bag
    // without an entry is simply not in the map.
    std::optional<OrderedMap<int, std::string>>
        updatedSelectedCueIds;  // by the index of the bag, as are the other selections
    std::optional<std::vector<std::shared_ptr<InventoryCueBall>>> updatedInventoryCueBalls;
    std::optional<OrderedMap<int, std::string>> updatedSelectedCueBallIds;
    std::optional<std::vector<std::shared_ptr<InventoryTable>>> updatedInventoryTables;
    std::optional<OrderedMap<int, std::string>> updatedSelectedTableIds;
    std::optional<std::vector<std::shared_ptr<InventoryTableBonus>>> updatedInventoryTableBonuses;
    std::optional<OrderedMap<TourType, std::vector<TourEntry>>> updatedTourEntries;
    std::optional<OrderedMap<std::string, PurchaseContext>> storePurchaseContext;  // "purchaseContext" in JSON
    std::optional<OrderedMap<std::string, int>> storeItemsPurchased;
    std::optional<StoreItemWrapper> storeItemWrapper;  // "updatedStoreItems" in JSON
    // A whole Store can stand beside the single maps. storeItemsPurchased and dailyCuesPurchased
    // have the same types as Store::itemsPurchased and Store::dailyCuesPurchased, so a change to
    // one type has to be made to the other too.
    std::shared_ptr<Store> store;
    std::optional<OrderedMap<CardType, int>> dailyCuesPurchased;
    std::shared_ptr<LeagueUserData> leagueUserData;
    std::shared_ptr<LeaderboardSidebandData> updatedLeaderboardData;
    std::shared_ptr<GiftUserData> giftUserData;
    std::shared_ptr<TournamentUserData> tournamentUserData;
    std::shared_ptr<BattleUserData> battleUserData;
    std::shared_ptr<MatchUserData> matchUserData;
    std::shared_ptr<H2HUserData> h2hUserData;
    std::shared_ptr<AchievementUserData> achievements;
    std::shared_ptr<RewardSeasonUserData> rewardSeason;
    std::shared_ptr<CorvaneCupUserData> corvaneCupUserData;
    std::shared_ptr<CampaignSidebandData> campaign;
    std::shared_ptr<WatchAndEarnUserData> watchAndEarnUserData;
    std::optional<OrderedMap<std::string, MessagingUserState>> messagingUserState;
    std::shared_ptr<TargetedAdsConsentState> targetedAdsConsentState;
    std::shared_ptr<UpdatedFriendChallengeStats> updatedFriendChallengeStats;  // "updateFriendChallengeStats" in JSON
    std::shared_ptr<UserMessageData> userMessageData;                          // "messages" in JSON
    std::shared_ptr<CueSchoolUserData> cueSchool;
    std::shared_ptr<CheckpointChallengeUserData> checkpointChallenges;
    std::shared_ptr<LuckyShotUserData> luckyShotUserData;
    std::shared_ptr<H2HChallengeUserData> h2hChallenges;
    // Shares its element type with Store::webStorePurchaseGrants.
    std::optional<std::vector<std::shared_ptr<WebStorePurchaseGrant>>> webStorePurchaseGrants;
    std::optional<OrderedMap<std::string, bool>> cueballQuickSelectRules;
    std::shared_ptr<GuildUserData> guildUserData;  // "guild" in JSON

    // Null means that no wrapper came, while a pointer to an empty list means that one came
    // without items. The pointer leads into this object: it must not outlive the SidebandData, nor
    // be kept across a change of storeItemWrapper.
    const std::vector<std::shared_ptr<StoreItemDefn>>* updatedStoreItems() const {
        return storeItemWrapper ? &storeItemWrapper->updatedStoreItems : nullptr;
    }

private:
    // Being private, this can be named by the struct's own members, such as the static describe,
    // but not called by the services that receive the data.
    void afterRead();
};
