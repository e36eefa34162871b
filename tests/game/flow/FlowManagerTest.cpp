#include "engine/device/Device.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/api/FlowViews.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/UIScreen.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;

// The features' own screens are empty here: the test answers in their place.
class FlowManagerTest : public GameTest {
protected:
    FlowManagerTest() {
        for (const char* const path : {MainMenuScreen, HUD, InventoryScreen, LoadingVsMatch, LuckyShotGameMode,
                                       OOCModal, OOTModal, StoreScreenModal})
            replaceTemplate(path);
        boot("beginner", [](User& user) { user.globalProgress->virtualCoins = 100; });
    }

    void close(const char* path) {
        dynamic_cast<UIScreen&>(waitForView(path)).dismiss();
        settle();
    }
    void buyCoinsUpTo(std::int64_t coins) {
        const auto question = waitForView(OOCModal).loadData<OOCLoadData>();
        question.currencyToPurchasePromise.resolve(question.currenciesInNeed.front());
        close(OOCModal);
        const auto request = waitForView(StoreScreenModal).loadData<StoreLoadData>();
        EXPECT_EQ(request.startingSection, StoreSection::COINS);
        currentUser()->globalProgress->virtualCoins = coins;
        request.purchasePromise->resolve(nullptr);
        close(StoreScreenModal);
    }
    void enterGameMode() {
        flow().loadGameMode(LuckyShotGameMode);
        flow().loadGameMode(LuckyShotGameMode);
        waitForView(LuckyShotGameMode);
        settle();
    }
};

TEST_F(FlowManagerTest, AGameModeTakesThePlaceOfTheMenusAndGivesItBack) {
    enterGameMode();
    EXPECT_FALSE(findView(MainMenuScreen) || findView(BackgroundTables) || findView(GameModeLoadingScreen));

    await(flow().loadFrontEndScreen(InventoryScreen));
    settle();
    EXPECT_TRUE(findView(InventoryScreen) && findView(BackgroundTables));
    EXPECT_FALSE(findView(LuckyShotGameMode) || findView(GameModeLoadingScreen));
}

TEST_F(FlowManagerTest, AGameModeWinsOverAMenuThatIsStillLoading) {
    for (const int framesBetween : {0, 1, 2, 4, 8, 16}) {
        SCOPED_TRACE(framesBetween);
        flow().loadFrontEndScreen(InventoryScreen).done();
        frames(framesBetween);
        enterGameMode();
        EXPECT_TRUE(findView(LuckyShotGameMode));
        EXPECT_FALSE(findView(InventoryScreen));
        await(flow().loadFrontEndScreen(MainMenuScreen));
        settle();
    }
}

TEST_F(FlowManagerTest, AGameModeThatFailsToLoadLeadsBackToTheMainMenu) {
    flow().loadGameMode("Prefabs/GameModes/Nothing");
    waitUntil("the menu has gone", [&] { return !findView(MainMenuScreen); });
    waitForFirstScreen();
    EXPECT_TRUE(findView(MainMenuScreen));
}

TEST_F(FlowManagerTest, ALinkWaitsForAPopupAndIsDroppedInAMatch) {
    tellPlayer("A moment, please");
    settle();
    headless.openLink("corvane://cues");
    headless.run(2);
    EXPECT_FALSE(findView(InventoryScreen));
    pressBack();
    waitForView(InventoryScreen);
    settle();
    pressBack();
    waitForView(MainMenuScreen);
    headless.run(2);
    EXPECT_FALSE(findView(InventoryScreen)) << "it is followed only once";

    const auto expectDropped = [&] {
        headless.openLink("corvane://cues");
        frames(3);
        EXPECT_FALSE(service<DeepLinkingServiceApi>().getDeepLinkDescription());
    };
    openScreen(LoadingVsMatch);
    waitForView(LoadingVsMatch);
    settle();
    expectDropped();
    EXPECT_TRUE(findView(LoadingVsMatch));
    enterGameMode();
    expectDropped();
}

TEST_F(FlowManagerTest, ALinkToALockedFeatureExplainsTheLock) {
    headless.openLink("corvane://royale");
    waitForView(CueSchoolFeatureLocked);
    EXPECT_FALSE(findView(BattleHomeScreen));
    EXPECT_FALSE(service<DeepLinkingServiceApi>().getDeepLinkDescription());
}

TEST_F(FlowManagerTest, HyperlinksGoToTheBrowserOrToAScreen) {
    await(flow().loadHyperlink("HTTPS://example.invalid/News"));
    EXPECT_THAT(device().browser.opened(), testing::ElementsAre("https://example.invalid/News"));
    EXPECT_THROW(await(flow().loadHyperlink("")), Exception);
    EXPECT_THROW(await(flow().loadHyperlink("no<host>")), Exception);
    await(flow().loadHyperlink("cues"));
    waitForView(InventoryScreen);
}

TEST_F(FlowManagerTest, ThePlayerIsSentToTheStoreUntilHeCanPay) {
    await(flow().attemptDeductCurrency({{100, CurrencyType::Virtual}, {1e6, CurrencyType::RealMoney}}), 0);

    const Promise<> canPay = flow().attemptDeductCurrency({{500, CurrencyType::Virtual}});
    buyCoinsUpTo(300);
    EXPECT_TRUE(canPay.isPending());
    buyCoinsUpTo(500);
    await(canPay);
}

TEST_F(FlowManagerTest, GivingUpOrLackingWhatIsNotSoldRejects) {
    const Promise<> forBoth =
        flow().attemptDeductCurrency({{500, CurrencyType::Virtual}, {999, CurrencyType::Tickets}});
    close(OOTModal);
    EXPECT_THROW(await(forBoth), Exception);

    EXPECT_THROW(await(flow().attemptDeductCurrency({{999, CurrencyType::TicketsH2H}})), Exception);
    EXPECT_TRUE(waitToSee("Out of match tickets"));
}

TEST_F(FlowManagerTest, TheRatingIsAskedForAgainAfterItsPauseButOnlyOnceGiven) {
    for (const char* const answer : {"Maybe later", "Rate it now"}) {
        const Promise<> asked = flow().showRateUsModalIfAllowed();
        waitAndPress(answer);
        await(asked);
        EXPECT_FALSE(flow().showRateUsModalIfAllowed().isPending());
        currentUser()->clientSettings->rateUsCooldown = TimeUtil::now() - Duration::fromSeconds(1);
    }
    EXPECT_TRUE(waitToSee("market://details?id=")) << "the game's page in the store";
    EXPECT_FALSE(flow().showRateUsModalIfAllowed().isPending());
    EXPECT_TRUE(server.user(player.id).clientSettings->dontShowRateUs);
}

}  // namespace
