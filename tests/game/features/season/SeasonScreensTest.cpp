// The season and its missions on the real screens, against the real server.
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/season/screens/SeasonPassScreenController.h"
#include "game/features/season/screens/SeasonRewardsViewController.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/widgets/UIUtil.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;

// The veteran has the pass and 56 of 80 points towards stage 8; stages 5 to 7 and one mission wait.
class SeasonScreensTest : public GameTest {
protected:
    static void withoutPass(User& user) { user.rewardSeason->activeEntry->boughtSeasonPass = false; }
    // Unlocks each stage below the number and locks the rest. What was collected and the points
    // towards the next stage stay as they are.
    static void reachStage(User& user, int number) {
        for (auto& stage : user.rewardSeason->activeEntry->stages) stage.unlocked = stage.stage < number;
    }

    void goToSeason() {
        waitAndPress("SeasonPassCard");
        waitForView(SeasonPassScreen);
        settle();
    }
    // Finds a row by the number it shows, not by its place in the list. The result belongs to the
    // screen, so it must be looked up again after the screen has been closed or the client
    // reloaded.
    const Object& partOfStage(int stage, const std::string& path) {
        for (const auto* row : findView(SeasonPassScreen)->object().getComponentsInChildren<SeasonRewardsRow>())
            if (row->object().findChild("Step/Label")->getComponent<Text>()->text() == std::to_string(stage))
                return *row->object().findChild(path);
        throw Exception("no row shows stage " + std::to_string(stage));
    }
    std::string labelOf(const std::string& path) {
        const Object& screen = findView(SeasonPassScreen)->object();
        return screen.findChild("Safe/Content/" + path + "/Label")->getComponent<Text>()->text();
    }
    // Takes the first control named "Claim" that a player could reach now, so which reward it is
    // depends on the order on the screen and on what has been claimed before.
    void pressFirstClaim() {
        for (const Object* control : reachableControls())
            if (control->name == "Claim") return press(*control);
        throw Exception("nothing can be claimed");
    }
    void watchCase(const std::string& name) {
        waitForView(OpenMysteryRewards);
        EXPECT_TRUE(waitToSee(name));
        // Goes back every half second until the stage is gone. The limit of 40 taps, 20 seconds,
        // keeps a case that never closes from hanging the test.
        for (int taps = 0; taps < 40 && findView(OpenMysteryRewards); ++taps) {
            headless.run(0.5f);
            pressBack();
        }
        settle();
    }
    RewardSeasonUserData season() { return *server.user(player.id).rewardSeason; }
};

TEST_F(SeasonScreensTest, CurrenciesFlyItemsComeInAModalAndCasesOnTheStage) {
    boot("veteran", [](User& user) {
        user.globalProgress->premium = 100;
        reachStage(user, 13);
    });
    goToSeason();
    picture("season-rewards");
    EXPECT_EQ(labelOf("Tabs/RewardsTab/Badge"), "16");
    // Kept for the second tap, which comes at once and may be refused, hence tryPress. However it
    // goes, the server must get only one claim.
    const Object& cash = partOfStage(11, "Premium/Claim");
    press(cash);
    tryPress(cash);
    headless.run(0.3f);
    // The claim brings 15 cash on top of the 100. The bar may show it only when the flying cash
    // has arrived, so it is looked at once in mid-flight and once after.
    EXPECT_FALSE(sees("115")) << "the bar waits for the cash to land";
    EXPECT_TRUE(waitToSee("115"));
    settle();
    EXPECT_EQ(server.count<ClaimRewardSeasonRewardCommand>(), 1);
    EXPECT_FALSE(findView(PurchasedItemModal));
    EXPECT_TRUE(partOfStage(11, "Premium/Texts/Claimed").isActive());
    EXPECT_EQ(labelOf("Tabs/RewardsTab/Badge"), "15");

    press(partOfStage(12, "Premium/Claim"));
    waitForView(PurchasedItemModal);
    waitAndPress("Continue");
    settle();

    // He moves on while the screen is open; the second that follows lets the change reach the
    // rows, so that stage 19 can be claimed.
    server.edit(player.id, [](User& user) { reachStage(user, 20); });
    headless.run(1);
    press(partOfStage(19, "Free/Claim"));
    watchCase("Amber Case");
    // Lets the bar finish counting before it is compared with the server's amount.
    headless.run(1.5f);
    EXPECT_TRUE(sees(UIUtil::amountText(server.user(player.id).globalProgress->premium)));
}

TEST_F(SeasonScreensTest, AClaimThatIsCutOffOrRefusedLosesNothing) {
    boot("veteran", [](User& user) { user.globalProgress->premium = 100; });
    goToSeason();
    // Cut before the press, so the claim cannot get out. It has to wait and be sent when the
    // connection is back, which makes 100 + 5 = 105.
    server.cut();
    press(partOfStage(6, "Free/Claim"));
    headless.run(2);
    server.mend();
    EXPECT_TRUE(waitToSee("105"));
    settle();

    server.refuseNext<ClaimRewardSeasonRewardCommand>("BUSY");
    press(partOfStage(6, "Premium/Claim"));
    headless.run(2);
    // A refusal must release the lock as well, or no reward could be collected any more.
    EXPECT_FALSE(InputLockManager::hasLock("SEASON_REWARD_COLLECT_LOCK"));
    reload();
    goToSeason();
    // The refused reward was not lost: after the reload it can be claimed again, and 105 + 15
    // gives 120.
    press(partOfStage(6, "Premium/Claim"));
    EXPECT_TRUE(waitToSee("120"));
}

TEST_F(SeasonScreensTest, MissionsFillTheBarAndTheLastOneBringsTheCase) {
    boot("veteran", [](User& user) {
        // Each step counts as achieved, so only the claims are left to do. They are made one by
        // one, each after settle(), since the points of one must land before the next is checked.
        for (auto& step : user.achievements->activeAchievements.begin()->second.items)
            step.state = UserAchievement::Item::State::Achieved;
    });
    flow().loadInternalHyperlink("missions").done();
    waitForView(SeasonPassScreen);
    settle();
    picture("season-missions");
    EXPECT_TRUE(sees("3/3")) << "the prize for the whole group";
    EXPECT_EQ(labelOf("Tabs/MissionsTab/Badge"), "3");
    pressFirstClaim();
    headless.run(0.4f);
    EXPECT_TRUE(sees("56/80")) << "the points are still flying";
    EXPECT_TRUE(waitToSee("76/80"));
    settle();
    pressFirstClaim();
    // Each of the two missions brings 20 points: 56 + 20 = 76, then 96, which passes the 80 of the
    // stage and leaves 16 for the next.
    EXPECT_TRUE(waitToSee("16/80"));
    settle();
    EXPECT_FALSE(findView(PurchasedItemModal));
    pressFirstClaim();
    watchCase("Steel Case");
    EXPECT_TRUE(waitToSee("All done"));
    EXPECT_EQ(server.user(player.id).clientSettings->achievementItemNotifsSeen.size(), 1u);

    // Exactly the price of the pins' case for one who has the pass, so that none are left after
    // the claim.
    server.edit(player.id, [](User& user) { user.numberOfPinsEarned = 6; });
    EXPECT_TRUE(waitToSee("6/6"));
    picture("season-pins");
    pressFirstClaim();
    watchCase("Pin Case");
    EXPECT_TRUE(waitToSee("0/6"));
}

TEST_F(SeasonScreensTest, ProgressIsToastedWhereverHeIs) {
    boot("veteran");
    server.edit(player.id,
                [](User& user) { ++user.achievements->activeAchievements.begin()->second.items[1].progressAmount; });
    // Copied from the client for its config alone. The step's progress may not have arrived yet,
    // so the expected count is worked out below: the veteran stands at half of what is required,
    // and the edit adds one.
    const UserAchievement::Item step = currentUser()->achievements->activeAchievements.begin()->second.items[1];
    const std::string goal = step.config->localizedDescription(*currentGameData());
    EXPECT_TRUE(waitToSee(goal));
    EXPECT_TRUE(waitToSee(std::to_string(step.config->amountRequired / 2 + 1) + "/" +
                          std::to_string(step.config->amountRequired)));
    picture("season-toast");
    press("SeasonPassCard");  // it lies under the toast
    EXPECT_TRUE(waitUntilGone(goal));
}

TEST_F(SeasonScreensTest, ARankCostsThePointsThatAreMissing) {
    boot("veteran", [](User& user) { user.globalProgress->premium = 100; });
    goToSeason();
    press("Rank up");
    // 80 - 56 = 24 points are missing and each costs one cash, so 76 of his 100 remain. The points
    // start again at 0 in the new stage.
    EXPECT_TRUE(waitToSee("Get Stage 8 now for 24"));
    waitAndPress("Buy");
    EXPECT_TRUE(waitToSee("0/80"));
    EXPECT_EQ(server.user(player.id).globalProgress->premium, 76);
    EXPECT_TRUE(season().activeEntry->stages[8].unlocked);
}

TEST_F(SeasonScreensTest, ALockedRewardLeadsToThePassAndTheBundleBringsStages) {
    boot("veteran", withoutPass);
    goToSeason();
    picture("season-without-pass");
    // Without the pass the row offers information in place of the claim, and that leads on to the
    // purchase.
    EXPECT_FALSE(partOfStage(7, "Premium/Claim").isActive());
    press(partOfStage(7, "Premium/Info"));
    EXPECT_TRUE(waitToSee("A premium reward"));
    waitAndPress("Get Premium");
    waitForView(SeasonPassPurchaseScreen);
    EXPECT_TRUE(sees("1.3x"));
    EXPECT_TRUE(sees("+10"));

    // The payment fails first. Nothing may be bought, and the screen must stay open with its price
    // so that he can try again.
    device().appStore.payment.answerNext(false);
    waitAndPress("$9.99");
    settle();
    EXPECT_FALSE(season().activeEntry->boughtSeasonPass);
    device().appStore.payment.answerNext(true);
    waitAndPress("$9.99");
    waitForView(KrellPassUnlockScreen);
    waitAndPress("Continue");
    settle();
    EXPECT_FALSE(findView(SeasonPassPurchaseScreen));
    EXPECT_FALSE(sees("Get Premium"));
    // The bar runs through the ten new stages one after the other, which takes some seconds.
    headless.run(8);
    // The bundle's ten stages on top of the 8 he was working towards.
    EXPECT_EQ(labelOf("Header/Strip/Progress/Stage"), "18");
    EXPECT_TRUE(partOfStage(17, "Premium/Claim").isActive());
}

TEST_F(SeasonScreensTest, TheMenuOffersThePassBeforeTheStoresOffers) {
    boot("veteran", withoutPass);
    picture("menu-pass-offer");
    // The same tile can hold offers of the store; for a player without the pass it must lead to
    // the pass.
    waitAndPress("OfferTile");
    waitForView(SeasonPassPurchaseScreen);
}

TEST_F(SeasonScreensTest, TheVaultPaysOneStageAfterTheOther) {
    boot("veteran", [](User& user) {
        for (auto& stage : user.rewardSeason->activeEntry->stages) {
            // Stages up to 30 are unlocked and everything up to 29 is collected, so the premium
            // reward of stage 30 is the only one waiting.
            stage.unlocked = stage.stage < 31;
            stage.collectedStandardReward = true;
            stage.collectedPremiumReward = stage.stage < 30;
        }
    });
    goToSeason();
    picture("season-vault");
    EXPECT_FALSE(sees("Rank up"));
    press("Claim");
    // With that reward paid, the next one in line is shown.
    EXPECT_TRUE(waitToSee("The reward of stage 31"));
    EXPECT_TRUE(season().activeEntry->stages[30].collectedPremiumReward);
}

TEST_F(SeasonScreensTest, TheLastSeasonIsShownUntilNothingWaitsInIt) {
    // Made without starting the client, because the season has to end before he logs in. One
    // reward, the premium one of stage 6, is left behind in it.
    makePlayer("veteran", [](User& user) {
        for (auto& stage : user.rewardSeason->activeEntry->stages)
            stage.collectedStandardReward = stage.collectedPremiumReward = true;
        user.rewardSeason->activeEntry->stages[6].collectedPremiumReward = false;
    });
    server.jump(Duration::fromDays(14));
    startClient();
    waitForFirstScreen();
    goToSeason();
    waitAndPress("Yes");
    headless.run(1);
    picture("season-previous");
    EXPECT_TRUE(sees("Ended"));
    // The points of the new season must not be mixed into the view of the old one.
    EXPECT_FALSE(sees("0/80"));
    press("MissionsTab");
    EXPECT_TRUE(waitToSee("0/80")) << "missions belong to the new season";
    press("RewardsTab");
    EXPECT_TRUE(waitToSee("Ended"));
    // This was the last thing waiting, so the screen changes over to the new season by itself. The
    // pass belonged to the old one and is on offer again.
    press("Claim");
    EXPECT_TRUE(waitToSee("Get Premium"));
    EXPECT_TRUE(sees("Ends in"));
    // The claim is booked on the finished season, which has moved from activeEntry to
    // completedEntries.
    EXPECT_TRUE(season().completedEntries.at(0).stages[6].collectedPremiumReward);
}

TEST_F(SeasonScreensTest, ASeasonThatEndsUnderHisEyesOffersWhatHeLeft) {
    boot("veteran");
    goToSeason();
    // The client keeps running on the open screen here, so it has to notice the end of the season
    // without a reload.
    server.jump(Duration::fromDays(14));
    EXPECT_TRUE(waitToSee("You left rewards in the last season"));
}

}  // namespace
