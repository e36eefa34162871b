// The lucky shot, played on its screens against the server.
#include "engine/canvas/Looks.h"
#include "engine/device/Device.h"
#include "game/features/luckyshot/api/LuckyShotCommands.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/luckyshot/screens/LuckyShotModalController.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/UserMessageData.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "tests/support/SoloTableTest.h"

namespace {

using namespace TemplatePaths;

class LuckyShotPlayTest : public SoloTableTest {
protected:
    void enter(const std::function<void(LuckyShotUserData&)>& edit = [](auto&) {}) {
        boot("veteran", [&](User& user) { edit(*user.luckyShotUserData); });
        press("LuckyShot");
        waitForChoice();
    }
    void waitForChoice() {
        waitForView(CorvaneShotModal, 3000);
        settle();
    }
    void takeShot() {
        waitAndPress("Take the shot");
        waitForTurn();
    }
    void miss() {
        shoot({-1, 0, 0}, 0.05f);
        waitForChoice();
    }
    LuckyShotUserData shots() { return *server.user(player.id).luckyShotUserData; }
    static int ringsShown() {
        return dynamic_cast<LuckyShotPoolEngineManagerAdapter&>(table()).targetRingController->numRings();
    }
    static std::string cueId() { return RuzuDuzuPlayer::mainPlayer()->cueProgressionItem->cueId; }
};

}  // namespace

TEST_F(LuckyShotPlayTest, ARingPaysAndLeavesTheTarget) {
    enter([](LuckyShotUserData& shots) { shots.targetIndexesAchieved = {0}; });
    const auto coins = server.user(player.id).globalProgress->virtualCoins;
    EXPECT_TRUE(sees("free shots left"));
    takeShot();
    frames(120);
    picture("lucky-table");
    EXPECT_EQ(ringsShown(), 3);
    EXPECT_EQ(cueId(), "cue_freeLS");
    playBestShot();
    ASSERT_TRUE(waitToSee("It’s yours!", 3000));
    frames(60);
    picture("lucky-collect");
    ASSERT_TRUE(waitToSee("Take the shot"));
    picture("lucky-second");

    ASSERT_EQ(shots().targetIndexesAchieved.size(), 2);
    const server::Prize& prize = server.catalogue()
                                     .data<server::LuckyShotRules>()
                                     .prizes.at(LuckyShotType::free)
                                     .at(*shots().targetIndexesAchieved.rbegin());
    EXPECT_EQ(server.user(player.id).globalProgress->virtualCoins, coins + server.catalogue().fees(prize.fees, 12));
    takeShot();
    EXPECT_EQ(ringsShown(), 2);

    pressBack();
    waitAndPress("Leave");
    waitForView(MainMenuScreen);
    settle();
    frames(10);
    EXPECT_FALSE(shots().isInActiveSession);
    EXPECT_EQ(shots().freeShotsRemaining, 1);
    EXPECT_TRUE(server.user(player.id).userMessageData->messages.empty()) << "he has seen what he has won";
}

TEST_F(LuckyShotPlayTest, APrizeOfAShotThatHeHasNotSeenToItsEndIsTold) {
    enter();
    takeShot();
    playBestShot();
    frames(5);
    reload();
    waitForView(MainMenuScreen);
    settle();
    EXPECT_EQ(shots().targetIndexesAchieved.size(), 1);
    service<DeepLinkingServiceApi>().setDeepLinkDescriptionFromString("corvane://messages");
    EXPECT_TRUE(waitToSee("Its prize is already yours"));
    frames(60);
    picture("news-lucky-shot");
}

TEST_F(LuckyShotPlayTest, TheCentreOpensItsCaseAndTheLastRingBringsAllBack) {
    boot("veteran", [](User& user) { user.luckyShotUserData->targetIndexesAchieved = {1, 2, 3}; });
    auto& event = service<LuckyShotServiceApi>();
    const LuckyShotReward reward = await(event.sendTakeShot(0));
    EXPECT_TRUE(shots().targetIndexesAchieved.empty());
    ui().loadViewIntoLayer(
            CorvaneShotModal, LayerType::Screen,
            LuckyShotModalController::LoadData{event.getCurrentLuckyShotEventData(), reward, 1, 0, [] {}, [] {}, [] {}})
        .done();
    waitForView(OpenMysteryRewards);
    const auto ticks = [&] {
        return std::ranges::count_if(findView(CorvaneShotModal)->object().getComponentsInChildren<Looks>(),
                                     [](const Looks* looks) { return looks->shows("claimed"); });
    };
    EXPECT_EQ(ticks(), 3);
    for (int press = 0; press < 20 && findView(OpenMysteryRewards); ++press) pressBack(), frames(90);
    ASSERT_TRUE(waitToSee("Take the shot"));
    EXPECT_EQ(ticks(), 0);
}

TEST_F(LuckyShotPlayTest, AShotThatIsRefusedIsKeptAndMoreAreEarnedAndBought) {
    enter([](LuckyShotUserData& shots) { shots.freeShotsRemaining = 1; });
    takeShot();
    server.refuseNext<TakeLuckyShotCommand>("BUSY");
    miss();
    EXPECT_TRUE(waitToSee("hasn’t been used up"));
    waitAndPress("OK");
    takeShot();
    miss();
    picture("lucky-buy");
    press("Watch");
    settle();
    picture("lucky-watch");
    device().ads.watched.answerNext(true);
    waitAndPress("Free shot");
    waitForTurn();
    EXPECT_EQ(cueId(), "cue_freeLS");
    miss();
    EXPECT_FALSE(sees("Watch"));  // one a run

    const auto cash = server.user(player.id).globalProgress->premium;
    EXPECT_TRUE(sees("3 shots for 10"));
    press("Buy");
    waitForTurn();
    EXPECT_EQ(cueId(), "cue_paidLS");
    frames(120);
    picture("lucky-paid-table");
    miss();
    EXPECT_EQ(server.user(player.id).globalProgress->premium, cash - 10);
    EXPECT_EQ(shots().paidShotsRemaining, 2);
}
