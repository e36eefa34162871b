// The tiles, slots and badges around the main menu.
#include "engine/scene/RectTransform.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/home/screens/EventWidgets.h"
#include "game/features/home/screens/HomeBadges.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/TemplatePaths.h"
#include "tests/support/GameTest.h"

namespace {

class HomeWidgetsTest : public GameTest {
protected:
    // Looks the badge up at each call, so the one on the main menu after reload() is found too.
    // Nothing is checked for null on the way: the main menu has to be there first.
    GiftBadgeController& giftBadge() {
        return *findView(TemplatePaths::MainMenuScreen)->getComponentInChildren<GiftBadgeController>();
    }
};

TEST_F(HomeWidgetsTest, SlotsShowTheirCasesAndOneBecomesReadyByItself) {
    const Instant now = TimeUtil::now();
    boot("veteran", [now](User& user) {
        // Only a can become ready while the test waits: its time comes in 20 seconds, that of b in
        // 500. The time of c has come already, but it is locked, so the missing "Open" at the
        // start also shows that the lock outweighs the clock. Tier 7 belongs to c alone.
        user.mysteryBoxUserData->entries = {
            {.id = "a",
             .openTime = now + Duration::fromSeconds(20),
             .slotIndex = 0,
             .bagType = BagType::gold,
             .tier = 4},
            {.id = "b",
             .openTime = now + Duration::fromSeconds(500),
             .slotIndex = 1,
             .bagType = BagType::silver,
             .tier = 4},
            {.id = "c", .openTime = now, .locked = true, .slotIndex = 2, .bagType = BagType::platinum, .tier = 7}};
    });
    EXPECT_TRUE(sees("Tour 7"));
    EXPECT_TRUE(sees("Win a match"));
    EXPECT_FALSE(sees("Open"));
    EXPECT_TRUE(waitToSee("Open", 1500));
    picture("main-menu-veteran");
}

TEST_F(HomeWidgetsTest, GiftsThatWereSeenStaySeenAfterARestart) {
    const Instant now = TimeUtil::now();
    boot("veteran", [now](User& user) {
        // Two gifts are due now and the third in 9000 seconds, so the badge counts 2 of the 3.
        // After the restart it must say 0: the seen ones stay seen and the third still isn't due.
        user.giftUserData->pendingGifts = {
            {"bot:1", 10, now}, {"bot:2", 10, now}, {"bot:3", 10, now + Duration::fromSeconds(9000)}};
    });
    EXPECT_EQ(giftBadge().getAmount(), 2);
    giftBadge().markSeen();
    reload();
    EXPECT_EQ(giftBadge().getAmount(), 0);
}

TEST_F(HomeWidgetsTest, AFriendRequestIsToldOnTheMainMenuOnly) {
    // Set before boot(), so that the link is there when the application starts and he begins away
    // from the main menu.
    headless.application.facts.launchLink = "corvane://store";
    boot("veteran");
    EXPECT_FALSE(waitToSee("You have a friend request!", 3));
    waitAndPress("Home");
    EXPECT_TRUE(waitToSee("You have a friend request!"));
}

TEST_F(HomeWidgetsTest, AHeldCounterWaitsForItsAward) {
    boot("beginner");
    CurrencyBarController& bar = *HudController::current()->currencyBarController;
    bar.disableUIUpdates();
    currentUser()->globalProgress->virtualCoins += 730;
    bar.updateCurrenciesUI(false);
    // Gives a counter that ignores the hold enough time to move, so that the 500 below means
    // something.
    headless.run(1.2f);
    EXPECT_TRUE(sees("500"));
    // The award brings the held counter up to date: 500 + 730 = 1,230. Awaiting it keeps the check
    // from reading a number halfway.
    await(bar.animateCurrencyUI(bar.getComponent<RectTransform>(), 730, CurrencyType::Virtual));
    EXPECT_TRUE(sees("1,230"));
}

TEST_F(HomeWidgetsTest, AGainOfTheLesserCurrencyThatHeHasChosenIsSeenToo) {
    boot("veteran", [](User& user) { user.clientSettings->customizeCurrencySelected = CurrencyType::TicketsH2H; });
    CurrencyBarController& bar = *HudController::current()->currencyBarController;
    EXPECT_FALSE(sees("22"));
    // Not awaited, because the sum is on show just for a while: 22 + 5 = 27 has to be caught
    // before it goes again.
    bar.animateCurrencyUI(bar.getComponent<RectTransform>(), 5, CurrencyType::TicketsH2H).done();
    EXPECT_TRUE(waitToSee("27"));
    picture("lesser-gain");
    EXPECT_TRUE(waitUntilGone("27"));
}

TEST(SeasonPassWidget, State) {
    using enum SeasonPassWidgetController::SeasonPassWidgetState;
    struct Case {
        const char* name;
        SeasonPassWidgetController::SeasonPassWidgetState expected;
        // The defaults describe a player with an open season, no pass, his standard reward taken
        // and nothing new. Each row below changes only what its case is about.
        bool isUnlocked = true, hasSeason = true, hasPass = false, tookStandard = true, hasNewMission = false;
        int pins = 0;
    };
    // The rows also fix which state wins. Eight pins don't help while the widget is locked, and
    // with enough pins a new mission gives way to the reward.
    const Case cases[] = {
        {.name = "locked", .expected = Locked, .isUnlocked = false, .pins = 8},
        {.name = "no season", .expected = None, .hasSeason = false},
        {.name = "premium reward without the pass", .expected = Season},
        {.name = "premium reward with the pass", .expected = HasRewardsToClaim, .hasPass = true},
        {.name = "standard reward", .expected = HasRewardsToClaim, .tookStandard = false},
        {.name = "enough pins", .expected = HasRewardsToClaim, .hasNewMission = true, .pins = 8},
        {.name = "new mission", .expected = New, .hasNewMission = true},
    };
    for (const Case& each : cases) {
        User user;
        user.numberOfPinsEarned = each.pins;
        if (each.hasNewMission) user.achievements->activeAchievements["m1"] = {};
        RewardSeasonUserData::Entry season;
        // One stage is unlocked and its premium reward is left uncollected. With the standard
        // reward taken, it depends on the pass alone whether this stage has something to claim.
        season.stages = {{.unlocked = true, .collectedStandardReward = each.tookStandard}};
        season.boughtSeasonPass = each.hasPass;
        season.config = std::make_shared<RewardSeasonConfig>();
        season.config->stages.emplace_back();
        if (each.hasSeason) user.rewardSeason->activeEntry = season;
        // The last argument is the number of pins that makes a reward: a row with exactly 8 has
        // enough.
        EXPECT_EQ(SeasonPassWidgetController::stateOf(user, each.isUnlocked, 8), each.expected) << each.name;
    }
}

}  // namespace
