// From the main menu to a tour, on the real screens.
#include "engine/canvas/Snappers.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "game/table/effects/CheapLineRenderer.h"
#include "game/table/render/parts/TableGuidelineGlows.h"
#include "game/table/render/parts/TableLightShows.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/widgets/HudWidgets.h"
#include "tests/support/GameTest.h"

namespace {

class MenusTest : public GameTest {
protected:
    // Settles after the view has come, so that the next press or check meets a screen at rest.
    // What shows only in passing is missed this way; such tests press and wait by themselves.
    void go(const std::string& button, const std::string& path) {
        waitAndPress(button);
        waitForView(path);
        settle();
    }
    void goToTours() {
        go("Play Pool", TemplatePaths::ModeSelectScreen);
        go("HeadToHead", TemplatePaths::TourSelectionScreen);
    }
    PageSnapper& tours() { return *findView(TemplatePaths::TourSelectionScreen)->getComponentInChildren<PageSnapper>(); }
    // Pages count from 0 and tours from 1: page 11 is tour 12.
    int tourInView() { return tours().closestPage() + 1; }
    // Turns the card nearest to the middle, so the tours must have stopped scrolling on the wanted
    // one.
    void turnTourInView() { press(*tours().pages()[tours().closestPage()]->object().findChild("Front/Info")); }
};

TEST_F(MenusTest, ABeginnerEntersHisFirstTourAndFindsTheWayBack) {
    // Replaced before boot(), so that no real loading screen runs. The view still carries its load
    // data, which the end of the test reads.
    replaceTemplate(TemplatePaths::LoadingVsMatch);
    boot("beginner");
    EXPECT_TRUE(sees("500"));
    pictureAfter(3, "main-menu");
    goToTours();
    // The word stands in the HUD's tabs, which the tour screen hides. Its return below shows that
    // two steps back bring the HUD along.
    EXPECT_FALSE(sees("Inventory"));
    turnTourInView();
    EXPECT_TRUE(waitToSee("Landlord"));
    pictureAfter(0.6f, "tour-rules");

    go("Back", TemplatePaths::ModeSelectScreen);
    go("Back", TemplatePaths::MainMenuScreen);
    EXPECT_TRUE(sees("Inventory"));
    EXPECT_FALSE(sees("Season Pass"));  // the cue school stands in its place

    goToTours();
    go("Ticket", TemplatePaths::LoadingVsMatch);
    // The load data tells what the card has chosen: the first tour, paid with a ticket and not
    // with coins.
    const auto& match = findView(TemplatePaths::LoadingVsMatch)->loadData<LoadingVsMatchLoadData>();
    EXPECT_EQ(match.h2hConfigItem->matchConfigId, "eightball-1");
    EXPECT_EQ(match.currencyType, CurrencyType::TicketsH2H);
    EXPECT_FALSE(HudController::current()->isShowingHud());
}

TEST_F(MenusTest, HeHearsOnceOfAMatchThatEndedWithoutHim) {
    boot("veteran", [](User& user) {
        // Stands for a match that was settled while he was away: the placement LOST is what the
        // message turns into "Defeat".
        const auto grant = std::make_shared<H2HMatchRewardGrant>();
        grant->reason = GrantReason::h2hMatch;
        grant->h2HRewardsDefn.placementType = h2HRewardsDefn::PlacementType::LOST;
        user.rewards->rewardsToClaim.push_back(grant);
    });
    EXPECT_TRUE(waitToSee("ended without you"));
    EXPECT_TRUE(sees("Defeat"));
    settle();
    picture("missed-match");
    press("OK");
    reload();
    // A message that must stay away can only be waited for, so the limit is long enough for the
    // menu to have come up again after the restart.
    EXPECT_FALSE(waitToSee("ended without you", 120));
}

TEST_F(MenusTest, RewardsOfAnEndedChallengeComeBeforeTheMenusOwnNews) {
    boot("veteran", [](User& user) {
        const auto leftover = std::make_shared<H2HChallengeRewardGrant>();
        leftover->reason = GrantReason::h2hChallengeComplete;
        leftover->rewardItem.virtualCoins = 50;
        const auto match = std::make_shared<H2HMatchRewardGrant>();
        match->reason = GrantReason::h2hMatch;
        match->h2HRewardsDefn.placementType = h2HRewardsDefn::PlacementType::LOST;
        // Two grants wait at once, so each gets an id of its own by which it can be told from the
        // other.
        leftover->grantId = 901;
        match->grantId = 902;
        user.rewards->rewardsToClaim = {leftover, match};
    });
    waitAndPress("OK");
    waitForView(TemplatePaths::OpenMysteryRewards);
    settle();
    EXPECT_FALSE(sees("ended without you"));
    // Steps back through the rewards until their view is gone, with 90 frames for each step. The
    // bound of 20 lets a view that stays open fail the check below instead of hanging the test.
    for (int press = 0; press < 20 && findView(TemplatePaths::OpenMysteryRewards); ++press) pressBack(), frames(90);
    EXPECT_TRUE(waitToSee("ended without you"));
}

TEST_F(MenusTest, AFeeThatHeCannotPayLeavesTheCardAlive) {
    replaceTemplate(TemplatePaths::LoadingVsMatch);
    replaceTemplate(TemplatePaths::OOCModal);
    // One coin short of 50, which doesn't cover the fee, so "Play" leads to the offer instead of a
    // match.
    boot("beginner", [](User& user) { user.globalProgress->virtualCoins = 49; });
    goToTours();
    go("Play", TemplatePaths::OOCModal);
    // Awaited, because the popup must be gone before the card can take another press. "Ticket"
    // then proves that the refused fee hasn't left the card waiting.
    await(layer(LayerType::Popups).unloadAndHideAllViews());
    EXPECT_FALSE(findView(TemplatePaths::LoadingVsMatch));
    go("Ticket", TemplatePaths::LoadingVsMatch);
}

TEST_F(MenusTest, ANewTourOpensBeforeHisEyes) {
    // The settings say that tour 11 was the highest he has seen open. His progress already allows
    // the twelfth, so the screen has one opening left to play.
    boot("veteran",
         [](User& user) { user.clientSettings->keyValues["highestUnlockedTour"] = JsonValue(std::int64_t{11}); });
    go("Play Pool", TemplatePaths::ModeSelectScreen);
    // Pressed without go(), which would settle first: the label of the closed tour shows for a
    // moment only and would be over by then.
    press("HeadToHead");
    EXPECT_TRUE(waitToSee("Opens at 2,370"));
    EXPECT_TRUE(waitUntilGone("Opens at 2,370"));
    settle();
    EXPECT_EQ(tourInView(), 12);
    // The new value reaches the server some time after the card has opened. The user is fetched
    // anew at each try, so a late save is still seen.
    waitUntil("the server knows", [&] {
        return server.user(player.id).clientSettings->keyValues.at("highestUnlockedTour") ==
               JsonValue(std::int64_t{12});
    });
    turnTourInView();
    scrollTo("1 - 16");  // the club points of a loss and of a win
    picture("tour-club-points");
    press("Fast Break");
    EXPECT_TRUE(waitToSee("Clear 6 balls"));
    headless.run(0.6f);
    // Changing the kind of game fills the cards with other rules but must not scroll: he stays at
    // tour 12.
    EXPECT_EQ(tourInView(), 12);
    picture("tours-fast-break");
}

TEST_F(MenusTest, TheSightsOfHisNeonTableChaseUnderLasers) {
    boot("veteran", [](User& user) { user.inventory->selectedBag().selectedTableId = "table_4"; });
    const auto* const glows =
        CustomTablesSceneManager::instance()->object().root().getComponentInChildren<TableGuidelineGlows>();
    // An assertion and not an expectation, since the lines below follow the pointer.
    ASSERT_TRUE(glows);
    waitUntil("a show begins", [&] { return glows->sideGlows.front()->enabled(); });
    pictureAfter(0.7f, "main-menu-neon");
    const auto& lasers = *glows->object().root().getComponentInChildren<TableLaserGroup>();
    EXPECT_TRUE(lasers.impacts.front()->enabled());
    // Glows and lasers belong to one show, so both must have gone out. Waiting for the glows alone
    // could end while a laser is still on.
    waitUntil("it ends", [&] { return !glows->sideGlows.front()->enabled() && !lasers.impacts.front()->enabled(); });
}

TEST_F(MenusTest, TheGlobesOfHisAuroraTableFlareTowardsTheCloth) {
    boot("veteran", [](User& user) { user.inventory->selectedBag().selectedTableId = "table_6"; });
    const auto globes = CustomTablesSceneManager::instance()->object().root().getComponentsInChildren<PlasmaGlobe>();
    ASSERT_EQ(globes.size(), 4);
    pictureAfter(3, "main-menu-aurora");
    for (PlasmaGlobe* const globe : globes) globe->startAnimation(0);
    headless.run(1);
    for (const PlasmaGlobe* const globe : globes) {
        Vec3 flare;
        for (const auto& arc : globe->elecArcs) flare += arc->transform().forward();
        // Adds up the directions of a globe's arcs and compares the sum with the globe's own
        // place. A globe at x = 2 whose arcs lean to x = -1 gives -2: below zero means back
        // towards the middle, where the cloth is.
        EXPECT_LT(dot(flare, globe->transform().position()), 0);
    }
}

TEST_F(MenusTest, ALockedTabExplainsItselfAndGivesTheSelectionBack) {
    boot("beginner");
    press("Club");
    waitUntil("a popup shows", [&] { return layer(LayerType::Popups).getCurrentView(); });
    settle();
    // While the popup is open the pressed tab holds the selection. Closing it must hand the
    // selection back to home, as no other screen was opened.
    EXPECT_FALSE(HudController::current()->getMainMenuToggle()->isOn());
    pressBack();
    waitUntil("home is selected again", [] { return HudController::current()->getMainMenuToggle()->isOn(); });
}

}  // namespace
