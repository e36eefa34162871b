// The catalogue, and the store items, rewards, messages and events that the server describes.
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/InterstitialItem.h"
#include "game/online/models/MessageItem.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/Store.h"
#include "game/online/models/TournamentConfigItem.h"
#include "game/online/models/User.h"
#include "tests/support/RecordTest.h"

using testing::ElementsAre;

// In turn: the feature flags are missing, a duration is given in months, which have no fixed
// length, a rule has an unknown type, a cut line stands in a stage with nothing else, and a
// message has no type.
TEST(CatalogueRecords, WhatCannotBeUsedIsRefusedWhileItIsRead) {
    EXPECT_THROW(readRecord<GlobalGameData>("{}"), Exception);
    EXPECT_THROW(readRecord<TournamentConfigItem>(R"({"openDuration": "P1M"})"), Exception);
    EXPECT_THROW(readRecord<TournamentConfigItem>(R"({"entryRequirements": [{"type": "NoSuchRule"}]})"), Exception);
    EXPECT_THROW(readRecord<BattleConfig>(R"({"divisions": [{"stages": [{"cutLine": 3}]}]})"), Exception);
    EXPECT_THROW(readRecord<MessageItem>(R"({"id": "m"})"), Exception);
}

TEST(CatalogueRecords, SettingsAndTours) {
    // The settings arrive as text and are converted when they are asked for, so a bad one does not
    // stop the reading. What then happens depends on the setting: "many" gives 0, the broken JSON
    // gives nothing, and "far" throws.
    const auto data = readRecord<GlobalGameData>(R"({"featureFlags": [], "settings": {"simPlaybackSpeed": "2.5",
        "maxWatchAndEarnVideosPerLuckyShotEvent": "many", "kickShotTargetBallDistThreshold": "far",
        "cueSchoolEnableSkip": "TRUE", "ftueMeterSettings": "{\"speed\":", "inGameChatEmojis": "[\"a\"]"},
        "h2hConfigs": {"nineball": {"1": {"matchConfigId": "both", "maxTrophies": 100}},
            "eightball": {"1": {"matchConfigId": "both", "maxTrophies": 5}, "2": null},
            "fastbreak": {"1": {"matchConfigId": "fast", "maxTrophies": 10}}}})");
    EXPECT_EQ(data->simPlaybackSpeed(), 2.5f);
    // Not among the settings above, so this is the default. pinsEarnedRequired is missing too but
    // has none, and throws.
    EXPECT_EQ(data->soloUnlockDivisionId(), 1);
    EXPECT_EQ(data->maxLuckyShotAdVideosPerEvent(), 0);
    EXPECT_TRUE(data->cueSchoolEnableSkip());
    EXPECT_FALSE(data->ftueMeterSettings());
    EXPECT_THAT(data->inGameChatEmojis(), ElementsAre("a"));
    EXPECT_THROW(data->kickShotTargetBallDistThreshold(), Exception);
    EXPECT_THROW(data->pinsEarnedRequired(), Exception);

    // Listed under nineball as well, and first, yet eightball is the answer: the order in the text
    // does not decide.
    EXPECT_EQ(data->getTourType("both"), TourType::eightball);
    EXPECT_EQ(data->getTourType("fast"), TourType::fastbreak);
    EXPECT_THROW(data->getTourType("gone"), Exception);
    // 5 from eightball and 10 from fastbreak. The 100 under nineball is left out, and the null
    // entry adds nothing.
    EXPECT_EQ(data->getMaximumTrophyCount(), 15);
}

TEST(CatalogueRecords, TheSeasonPassLeadsTheFeaturedOffersUntilItIsBought) {
    const auto data = readRecord<GlobalGameData>(R"({"featureFlags": [], "featuredOffers": [{"id": "no picture"},
        {"id": "over", "metadata": {"imageUrl": "a"}}, {"id": "running", "metadata": {"imageUrl": "b"}}]})");
    const auto user = readRecord<User>(R"({"rewardSeason": {"activeEntry": {}}})");
    // The season's configuration is put in by hand, since the user record read above has an entry
    // without one.
    user->rewardSeason->activeEntry->config =
        readRecord<RewardSeasonConfig>(R"({"id": "pass", "metadata": {"featuredOfferImageUrl": "c"}})");
    // The two switches work apart from each other: the first governs the pass, the second the
    // offers from the catalogue. An offer without a picture is left out even though isRunning
    // accepts it.
    const auto shown = [&](bool isPassUnlocked, bool areOffersUnlocked) {
        std::vector<std::string> ids;
        const auto isRunning = [](const FeaturedOffer& offer) { return offer.id != "over"; };
        for (const auto& offer : data->getActiveFeaturedOffers(*user, isPassUnlocked, areOffersUnlocked, isRunning))
            ids.push_back(offer->id);
        return ids;
    };
    EXPECT_THAT(shown(true, true), ElementsAre("pass", "running"));
    EXPECT_THAT(shown(true, false), ElementsAre("pass"));
    EXPECT_THAT(shown(false, true), ElementsAre("running"));
    // Buying the pass removes it from the list, though it is still unlocked.
    user->rewardSeason->activeEntry->boughtSeasonPass = true;
    EXPECT_THAT(shown(true, true), ElementsAre("running"));
}

TEST(CatalogueRecords, ASaleLowersAllPricesButThoseInRealMoneyWhileItRuns) {
    const auto item = readRecord<StoreItemDefn>(R"({"costs": [{"price": 999, "currency": "Virtual"},
        {"price": 4.99, "currency": "RealMoney"}], "saleItem": {"percentOff": 15, "percentMore": 50,
        "startTime": "2026-01-01T10:00:00Z", "endTime": "2026-01-01T12:00:00Z"}})");
    EXPECT_EQ(item->firstPrice(), 999);
    // 15 percent off 999 is 849.15, which becomes 849. Both ends of the sale are outside it: at
    // 10:00 and at 12:00 the full price holds.
    const std::pair<const char*, float> cases[] = {{"10:00", 999}, {"10:01", 849}, {"11:59", 849}, {"12:00", 999}};
    for (const auto& [time, price] : cases) {
        // Applied four times to the same item, so each call has to start from the original price.
        // Taking 15 percent off the 849 left by the call before would give about 722 at 11:59, and
        // 999 could not come back at 12:00.
        item->applySaleData(newYearAt(time));
        EXPECT_EQ(item->firstPrice(), price) << time;
        EXPECT_EQ(item->costs.at(1).price, 4.99f) << time;
        EXPECT_EQ(item->hasDiscountedCost, price < 999) << time;
        EXPECT_EQ(item->hasAdditionalReward, price < 999) << time;
    }
}

TEST(CatalogueRecords, AnEndlessOfferWithAnUnknownItemIsLeftOut) {
    // One unknown item is enough to leave out the whole entry, even though its other item is
    // known.
    const auto offers = readRecord<UserEndlessOffers>(R"({"activeEntries": [
        {"endlessOfferId": "broken", "storeItemIds": ["a", "gone"]}, {"endlessOfferId": "whole", "storeItemIds": ["a"]}]})");
    EXPECT_THAT(offers->getValidActiveEntries([](const std::string& id) { return id == "a"; }),
                ElementsAre(testing::Field(&UserEndlessOffers::EndlessOfferEntry::endlessOfferId, "whole")));
}

TEST(CatalogueRecords, EachKindOfRewardCountsItsOwnThings) {
    struct Case {
        const char* json;
        int item, instance, rewarded;
    };
    // The three records read the same JSON and count differently, so the numbers are not
    // interchangeable. In the first row an amount counts as one reward whatever its size, and the
    // premium of 0 does not count: virtual, guildPoints and skipTime make 3. A blank placement
    // counts for nothing.
    const Case cases[] = {
        {R"({"virtual": 100, "premium": 0, "guildPoints": 3, "skipTime": "PT1H"})", 3, 3, 3},
        {R"({"trophies": 5, "unlocks": ["a"], "watchAndEarnPlacement": " "})", 0, 0, 0},
        {R"({"ticketCapacity": 3, "mysteryRewardId": "m"})", 0, 0, 2},
        {R"({"cueCardPacks": [{}, {}], "tablePackIds": ["t"]})", 1, 2, 2},
        {R"({"rewardSeasonStageUnlocks": 2, "watchAndEarnPlacement": "store"})", 2, 1, 0},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(readRecord<RewardItem>(each.json)->getNumberOfRewards(), each.item) << each.json;
        EXPECT_EQ(readRecord<RewardInstance>(each.json)->getNumberOfRewards(), each.instance) << each.json;
        EXPECT_EQ(readRecord<RewardedItem>(each.json)->getNumberOfRewards(), each.rewarded) << each.json;
    }
}

TEST(CatalogueRecords, AKindOfCaseIsFoundByItsLettersAlone) {
    BagType type{};
    // Case, blanks, the dash and the digit are all disregarded.
    EXPECT_TRUE(BagTypeUtil::tryGetBagType(" DIAMOND-2 ", type));
    EXPECT_EQ(type, BagType::diamond);
    EXPECT_FALSE(BagTypeUtil::tryGetBagType("pins", type));
    // A failed search overwrites the result: it was diamond before the call and is bronze now, so
    // the return value has to be checked.
    EXPECT_EQ(type, BagType::bronze);
    // Blanks are skipped in a short name, but a name this long is refused even though its letters
    // fit.
    EXPECT_FALSE(BagTypeUtil::tryGetBagType("gold" + std::string(300, ' '), type));
}

TEST(CatalogueRecords, AMessageOfTheDayWithAnOfferBringsItsInterstitial) {
    const auto message = readRecord<MessageItem>(R"({"type": "MOTDMessageItem", "id": "m", "imageURL": "a_{lang}.png",
        "contextualOffer": {"coType": "BuyNowInterstitialItem", "storeItemIds": ["A", "B"]}})");
    // The message is read through its base type, and "type" decides which record is made.
    const MOTDMessageItem& motd = *message->as<MOTDMessageItem>();
    EXPECT_EQ(motd.getMotdCategory(), MOTDMessageItem::Category::ContextualOffer);
    // The offer's own JSON has neither this field nor a picture: the id is the first of
    // storeItemIds, and the picture below is the message's, with the language filled in.
    EXPECT_EQ(motd.contextualOffer->interstitialItem->storeItemId, "A");
    EXPECT_EQ(motd.contextualOffer->interstitialItem->englishImageUrl(), "a_en.png");
}

TEST(CatalogueRecords, TheStagesOfATournamentInTime) {
    // Opens an hour before the first stage, at 09:00, and closes two hours after the last, at
    // 15:00.
    const auto tournament = readRecord<TournamentConfigItem>(R"({"openDuration": "PT1H", "closeDuration": "PT2H",
        "stages": [{"startTime": "2026-01-01T10:00:00Z", "endTime": "2026-01-01T11:00:00Z"},
                   {"startTime": "2026-01-01T12:00:00Z", "endTime": "2026-01-01T13:00:00Z"}]})");
    struct Case {
        const char* time;
        int stage;
        bool isPlayable, isAccessible, hasEnded;
    };
    // Starts belong to their span and ends do not: 10:00 is playable and 13:00 is not, 09:00 is
    // accessible and 15:00 is not. The end itself is the exception, since at 13:00 the tournament
    // has not ended yet. Between the stages, at 11:30, the earlier one stays the active one, and
    // after the last that one does.
    const Case cases[] = {
        {"08:59", 0, false, false, false}, {"09:00", 0, false, true, false}, {"10:00", 0, true, true, false},
        {"11:30", 0, false, true, false},  {"12:30", 1, true, true, false},  {"13:00", 1, false, true, false},
        {"13:30", 1, false, true, true},   {"15:00", 1, false, false, true},
    };
    for (const Case& each : cases) {
        const Instant now = newYearAt(each.time);
        EXPECT_EQ(tournament->getActiveStageIndex(now), each.stage) << each.time;
        EXPECT_EQ(tournament->isPlayable(TournamentConfigItem::ACTIVE_STAGE, now), each.isPlayable) << each.time;
        EXPECT_EQ(tournament->isAccessible(now), each.isAccessible) << each.time;
        EXPECT_EQ(tournament->hasEnded(now), each.hasEnded) << each.time;
    }
    // There is no stage 5, and the first stage's start is given instead of an error.
    EXPECT_EQ(tournament->getStageStartTime(5, {}), newYearAt("10:00"));
}

TEST(CatalogueRecords, ADivisionItsTiersAndItsChallenges) {
    const auto tournament = readRecord<TournamentConfigItem>(R"({"divisions": [{"rewardTiers": [{"minTier": 1},
        {"minTier": 3}, {"minTier": 3, "guildPointsPercentAdjust": 7}, {"minTier": 5}], "stages": [{"challengeInfo": [
        {"type": "TournamentChallengeStandardConfig", "pointsLostForScratch": 2},
        {"type": "TournamentChallengePocketPointsConfig", "pointsLostForScratch": 2, "beastModeStreak": 3,
         "pocketPoints": {"side": 10}, "pocketPointsIncr": {"side": 5}, "beastModePocketPointsIncr": {"side": 20}}]}]}]})");
    const auto& division = tournament->divisions.at(0);
    // The division refers back to its tournament weakly, so the two do not keep each other alive.
    // Whoever uses a division must hold on to the tournament.
    EXPECT_EQ(division->tournamentConfig.lock(), tournament);
    // Two entries begin at tier 3, and the later one, with the 7, is chosen. Tier 0 lies below the
    // lowest entry and gets nothing.
    EXPECT_EQ(division->getRewardForCohortTier(3)->guildPointsPercentAdjust, 7);
    EXPECT_FALSE(division->getRewardForCohortTier(0));
    EXPECT_FLOAT_EQ(division->guildMultiplier(), 7.f / 6);

    const auto& challenges = division->stages.at(0)->challengeInfo;
    // Both lose 2 points for a scratch, but this kind reports the loss as a positive number and
    // the other as a negative one.
    EXPECT_EQ(challenges[0]->getPocketPoints(1, 5, true), 2);
    EXPECT_EQ(challenges[1]->getPocketPoints(1, 5, true), -2);
    // The side pocket's 10, then 5 for each of the first 3 in the streak of 5 and 20 for each of
    // the 2 beyond beastModeStreak: 10 + 15 + 40 = 65.
    EXPECT_EQ(challenges[1]->getPocketPoints(1, 5), 65);
}
