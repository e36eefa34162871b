// The user and what sideband data changes of him: their names on the wire, and what is derived from them.
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/Store.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "tests/support/RecordTest.h"

using testing::ElementsAre;

TEST(UserRecords, MembersWithOtherNamesOnTheWireSurviveACopy) {
    // Everything below is checked on the clone, so a member has to be both read from its wire name
    // and copied. Some names have to differ: virtual is a C++ keyword and is held in virtualCoins.
    const User user = readRecord<User>(R"({"globalProgress": {"virtual": 5000000000}, "referrals": {"code": "AB"},
        "h2h": {"tours": {"fastbreak": {"entries": {"2": {"tour": 2, "trophies": 7}}}}},
        "store": {"totalChargebacksInUSD": 1.5}, "mysteryBox": {"entries": [{"bagType": "gold"}]},
        "campaign": {"modeUnlocked": true}, "inventory": null, "permissions": ["A_RIGHT_WE_DONT_KNOW"],
        "guild": {"activeGuild": "", "messages": [{"type": "GuildUserKickMessage", "kickingMemberRole": "CAPTAIN"}]},
        "clientSettings": {"tipsCompleted": {"spin": true}, "hasSeenPurchaseRefillAnim": "c1",
            "customizeCurrencyBarOrder": "Premium", "perspectiveState": "Hybrid", "keyValues": {"a": "5", "b": 5}}})")
                          ->clone();

    // Five billion does not fit into 32 bits.
    EXPECT_EQ(user.globalProgress->virtualCoins, 5'000'000'000);
    EXPECT_EQ(user.referralUserData->code, "AB");
    EXPECT_EQ(user.h2hUserData->getTotalTrophies(), 7);
    EXPECT_EQ(user.store->totalCharegebacksInUSD, 1.5f);
    EXPECT_EQ(user.mysteryBoxUserData->entries.at(0).bagType, BagType::gold);
    EXPECT_TRUE(user.campaignUserData->modeUnlocked);
    // A null in the JSON still leaves an inventory that can be dereferenced.
    EXPECT_TRUE(user.inventory->cues.empty());
    // A permission with an unknown name does not make the user unreadable.
    EXPECT_FALSE(user.hasPermission(UserPermission::UNLIMITED_LEAGUES));
    EXPECT_TRUE(user.hasActiveGuild());
    // The cast to a reference throws std::bad_cast if reading or cloning has lost the message's
    // own type.
    EXPECT_EQ(dynamic_cast<GuildInfo::GuildUserKickMessage&>(*user.guildUserData->messages.at(0)).kickingMemberRole,
              GuildRole::CAPTAIN);
    const ClientSettings& settings = *user.clientSettings;
    EXPECT_TRUE(settings.tipsShown.at("spin"));
    EXPECT_EQ(settings.lastSeenPurchaseRefillTooltip, "c1");
    EXPECT_EQ(settings.customizeCurrencySelected, CurrencyType::Premium);
    EXPECT_EQ(settings.perspectiveState, CamMode::Hybrid);
    EXPECT_EQ(settings.lastUserTimedGoalEntryIndex, -1);
    EXPECT_TRUE(settings.isKeyValuesEqual("a", "5"));
    // Values keep their JSON type: the number 5 is not equal to the text "5".
    EXPECT_FALSE(settings.isKeyValuesEqual("b", "5"));
}

TEST(UserRecords, SidebandDataHoldsOnlyWhatChanged) {
    // Members without a value are not written, not even as null.
    EXPECT_EQ(toJson(SidebandData()), "{}");

    const auto sideband = readRecord<SidebandData>(R"({"updatedSelectedCueIds": {"1": "cue_3"},
        "updateFriendChallengeStats": {"first": "u2", "second": {"wins": 3}}, "purchaseContext": {"item": {}},
        "updatedStoreItems": {"updatedStoreItems": [null, {"type": "DailyCueStoreItemDefn", "cueId": "cue_7"}]},
        "rewardsAdded": [{"type": "CorvaneCupBattleRewardGrant", "corvaneCupRewardDefn": {"place": 2}}, null,
                         {"type": "OfALaterVersion", "grantId": 9}]})");
    EXPECT_EQ(sideband->updatedSelectedCueIds->at(1), "cue_3");
    EXPECT_EQ(sideband->updatedFriendChallengeStats->second.wins, 3);
    EXPECT_TRUE(sideband->storePurchaseContext->contains("item"));
    // The null before it is dropped on reading, so the cue item is at index 0.
    EXPECT_EQ(sideband->updatedStoreItems()->at(0)->getPurchaseLimitItemId(), "cue_7");
    const auto& grants = *sideband->rewardsAdded;
    // Of three entries the null is gone, but the grant of an unknown type is kept with what can be
    // read of it, here its grantId. This is an ASSERT because the lines below index into the list.
    ASSERT_EQ(grants.size(), 2u);
    EXPECT_EQ(dynamic_cast<CorvaneCupRewardGrant&>(*grants[0]).corvaneCupRewardDefn.place, 2);
    // The type's wire name differs from the class name and has to be the first member when
    // written.
    EXPECT_THAT(toJson(grants[0]), testing::StartsWith(R"({"type":"CorvaneCupBattleRewardGrant")"));
    EXPECT_EQ(grants[1]->grantId, 9);
}

TEST(UserRecords, SwitchingANotificationTellsWhetherAnythingChanged) {
    User user;
    EXPECT_TRUE(user.disableNotification(NotificationType::COME_BACK, true));
    // The second call finds the notification disabled already and reports no change. Switching it
    // back on is a change again.
    EXPECT_FALSE(user.disableNotification(NotificationType::COME_BACK, true));
    EXPECT_THAT(user.clientSettings->notificationsDisabled, ElementsAre("COME_BACK"));
    EXPECT_TRUE(user.disableNotification(NotificationType::COME_BACK, false));
    EXPECT_FALSE(user.hasDisabledNotification(NotificationType::COME_BACK));
}

TEST(UserRecords, ASummaryAddsUpItsToursAndTellsEachBadgeItsDivision) {
    const auto summary = readRecord<UserSummary>(R"({"tournamentStats": {"recentBadges": {"Pro": [{"rank": 1}]}},
        "tourStats": {"eightball": {"h2hGamePlayed": 3, "h2hGamesWon": 2, "tourEntries": {"1": {"trophies": 4}}},
                      "nineball": {"h2hGamePlayed": 1, "h2hGamesWon": 1, "tourEntries": {"1": {"trophies": 5}}}}})");
    // Summed over the tours before dividing: (2 + 1) / (3 + 1).
    EXPECT_EQ(summary->getWinLossRatio(), 0.75f);
    EXPECT_EQ(summary->getAllTourTrophies(), 9);
    // The badge itself names no division; it gets the key it is listed under.
    EXPECT_EQ(summary->tournamentStats.recentBadges.at(DivisionType::Pro).at(0).division, DivisionType::Pro);
    // Without any games the ratio is 0 and not the result of a division by zero.
    EXPECT_EQ(UserSummary().getWinLossRatio(), 0);
}

TEST(UserRecords, CupsWithoutARankAreLeftOutOnceTheyAreOver) {
    const auto cups = readRecord<CorvaneCupUserData>(R"({"activeEntry": {"corvaneCupId": "corvaneCup.12_***_x"},
        "completedEntries": [
            {"corvaneCupId": "corvaneCup.9", "startDate": "2025-10-01T00:00:00Z", "battleRank": 4},
            {"corvaneCupId": "corvaneCup.10", "startDate": "2025-11-01T00:00:00Z", "endTime": "2026-01-01T10:00:00Z"},
            {"corvaneCupId": "short", "startDate": "2025-12-01T00:00:00Z", "endTime": "2026-01-01T10:01:00Z"}]})");
    std::vector<int> numbers;
    // Cup 10 ends at this very moment and has no rank, so it drops out. The one called short has
    // no rank either but a minute left, so it stays, with number 0 for want of one in its id. Cup
    // 9 stays because of its rank. The active entry comes first, then the later startDate before
    // the earlier.
    for (const auto& entry : cups->combineActiveAndCompletedEntries(newYearAt("10:00")))
        numbers.push_back(entry.cupNumber());
    EXPECT_THAT(numbers, ElementsAre(12, 0, 9));
}

TEST(UserRecords, ConsentToTargetedAds) {
    // Each row adds one member to the row before, so a changed answer is due to that member:
    // requiresGDPRModal takes the consent away and requiresCCPAPolicy gives it back.
    const std::pair<const char*, bool> cases[] = {
        {R"({})", false},
        {R"({"allow": true})", true},
        {R"({"allow": true, "requiresGDPRPolicy": true})", true},
        {R"({"allow": true, "requiresGDPRPolicy": true, "requiresGDPRModal": true})", false},
        {R"({"allow": true, "requiresGDPRPolicy": true, "requiresGDPRModal": true, "requiresCCPAPolicy": true})", true},
    };
    for (const auto& [json, consented] : cases)
        EXPECT_EQ(readRecord<TargetedAdsConsentState>(json)->consentedToTargetedAds(), consented) << json;
}

TEST(UserRecords, TimersAtTheirVeryMoment) {
    const Instant due = newYearAt("10:00");
    MysteryBoxEntry box;
    box.openTime = due;
    // A box opens strictly after openTime; at the moment itself it can be neither opened nor sped
    // up.
    EXPECT_FALSE(box.canBeOpened(due) || box.canBeSpeedUp(due));
    EXPECT_TRUE(box.canBeOpened(newYearAt("10:01")));
    box.locked = true;
    EXPECT_FALSE(box.canBeOpened(newYearAt("10:01")));

    TimedTicketData ticket;
    EXPECT_FALSE(ticket.canClaim(due));
    ticket.nextClaimTime = due;
    // Unlike the box, a ticket is due at the moment itself. One without nextClaimTime cannot be
    // claimed.
    EXPECT_TRUE(ticket.canClaim(due));
}
