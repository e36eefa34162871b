// Cases in slots, the free case, the pins' case, videos and promo codes, played against the server.
#include "engine/canvas/InputField.h"
#include "engine/device/Device.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/screens/PromoCodeController.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/widgets/UIUtil.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;

class CasesTest : public GameTest {
protected:
    // A veteran has an amber and an amethyst case in his slots, both locked.
    void bootWithReadyCase() {
        // With entry 0 unlocked, a press on Slot0 goes straight to the opening stage, and
        // MysteryBoxUnlockModal does not come first.
        boot("veteran", [](User& user) { user.mysteryBoxUserData->entries[0].locked = false; });
    }
    void bootWaitingForFreeCase(double minutes) {
        // The instant is worked out once, before the boot, and captured by value, so the minutes
        // count from here and not from the moment the edit runs.
        const Instant time = TimeUtil::now() + Duration::fromMinutes(minutes);
        boot("veteran", [time](User& user) { user.mysteryBoxUserData->bronzeBag->openTime = time; });
    }
    // Reads the user from the server again on each call and hands out a copy. Checks made through
    // it test what was really stored, not what the client shows; a result that is kept does not
    // follow later changes.
    User stored() { return server.user(player.id); }
    // Beyond those with which a veteran begins. His division adds three to the eleven of an amber case.
    int cards() {
        const auto cardsOf = [](const User& user) {
            return sumOf(user.inventory->cues, [](const auto& cue) { return cue->upgradePoints; });
        };
        // The baseline is another veteran, freshly made on the server without edits, so the
        // difference holds only what this player has gained. An amber case gives 11 + 3 = 14.
        return cardsOf(stored()) - cardsOf(server.user(server.makeUser({}, "veteran").id));
    }
    void waitUntilClosed(const char* path) {
        waitUntil("it has closed", [&] { return !findView(path); });
    }
    void openAllAndLeave() {
        waitAndPress("Open all");
        // The screens behind "Open all" may ask for "Continue" several times or not at all, so
        // each poll presses it if it is there and only then looks whether the view is gone.
        // tryPress is used since a visible button need not take the tap yet.
        waitUntil("the case has closed", [&] {
            if (sees("Continue")) tryPress("Continue");
            return !findView(OpenMysteryRewards);
        });
    }
    void watchVideo(const char* button, bool toItsEnd = true) {
        // The outcome must be queued before the press, because the press starts the video. With
        // false the player leaves before the end, which must pay nothing.
        device().ads.watched.answerNext(toItsEnd);
        waitAndPress(button);
    }
    void openFreeRewards() {
        press("Free");
        waitForView(FreeRewardsScreen);
    }
    void redeem(const std::string& code) {
        // The text goes into the field as it stands, blanks included, so a test can see how untidy
        // input is treated.
        findView(FreeRewardsScreen)->getComponentInChildren<InputField>()->setText(code);
        waitAndPress("Redeem");
    }
    void expectBarToEndOnServersNumbers() {
        // The expected amounts are read from the server when this is called, so call it once all
        // payments are stored; the wait then gives the bar time to count up to them.
        EXPECT_TRUE(waitToSee(UIUtil::amountText(stored().globalProgress->virtualCoins)));
        EXPECT_TRUE(waitToSee(UIUtil::amountText(stored().globalProgress->premium)));
        waitUntil("no lock is left", [] { return !InputLockManager::isLocked(); });
    }
};

TEST_F(CasesTest, ACaseIsUnlockedHurriedByAVideoAndOpenedForCash) {
    // Without the pass "Speed up" is missing from the modal at first, and the unlocking time is
    // the 45 minutes on the button.
    boot("veteran", [](User& user) { user.rewardSeason->activeEntry->boughtSeasonPass = false; });
    press("Slot0");
    waitForView(MysteryBoxUnlockModal);
    EXPECT_FALSE(sees("Speed up"));
    waitAndPress("Start unlock · 45 minutes");
    waitUntilClosed(MysteryBoxUnlockModal);

    // While Slot0 is unlocking, Slot1 only tells that it must wait, but its modal still opens and
    // has to be closed again.
    waitAndPress("Slot1");
    EXPECT_TRUE(waitToSee("Another case is unlocking"));
    waitForView(MysteryBoxUnlockModal);
    picture("unlock-in-line");
    pressBack();
    waitUntilClosed(MysteryBoxUnlockModal);

    waitAndPress("Slot0");
    waitForView(MysteryBoxUnlockModal);
    picture("unlock-running");
    watchVideo("Video");
    // The video takes a quarter of an hour off: 45 - 15 leaves 30 minutes, and the clock has just
    // begun to run down from there. The text is cut after "29:5" so that any second from 29:59 to
    // 29:50 will do.
    EXPECT_TRUE(waitToSee("29:5"));
    // Read before paying, since the price and the cash from the case both change it.
    const std::int64_t cash = stored().globalProgress->premium;
    waitAndPress("Pay");
    waitForView(OpenMysteryRewards);
    openAllAndLeave();
    EXPECT_FALSE(findView(MysteryBoxUnlockModal));
    EXPECT_EQ(stored().globalProgress->premium, cash - 7 + 3);  // two thirds of the price, and the case's own cash
    // The opened case has left its slot and the amethyst one remains.
    EXPECT_EQ(stored().mysteryBoxUserData->entries.size(), 1u);
    EXPECT_EQ(cards(), 14);
    expectBarToEndOnServersNumbers();
}

TEST_F(CasesTest, TheLastCardOfACaseTurnsIntoCueCardsForAVideo) {
    bootWithReadyCase();
    press("Slot0");
    waitForView(OpenMysteryRewards);
    // Taps go on only while "Open all" is shown, that is while cards are left in the case. The
    // last screen, with its offer of a video, is therefore reached card by card and is not tapped
    // away.
    waitUntil("the prize shows", [&] {
        if (sees("Open all")) tryPress("Tap");
        return sees("Watch a video");
    });
    pictureAfter(1, "case-prize");
    watchVideo("Watch a video", false);
    // Gives a wrong payment a second to arrive before the cards are counted; the count must still
    // be 14.
    headless.run(1);
    EXPECT_EQ(cards(), 14);
    watchVideo("Watch a video");
    EXPECT_TRUE(waitUntilGone("Bonus cards"));
    // The whole video adds two cards to the 14.
    EXPECT_EQ(cards(), 16);
}

TEST_F(CasesTest, ARefusedOpeningOrClaimLosesNothing) {
    bootWithReadyCase();
    const auto meetRefusal = [&] {
        waitAndPress("Slot0");
        waitUntil("the client has given up", [&] { return findView(GenericModal); });
        // Starts the client afresh, so whatever it knows afterwards comes from the server and not
        // from its own memory of the failed attempt.
        reload();
    };
    // Only the next such command is refused. The opening itself fails here, so both cases must
    // still be in their slots.
    server.refuseNext<ClaimMysteryBoxRewardCommand>("INTERNAL_ERROR");
    meetRefusal();
    EXPECT_EQ(stored().mysteryBoxUserData->entries.size(), 2u);

    // This time the opening succeeds and the claim of its grant fails. The grant stays in
    // rewardsToClaim, and after the reload the menu claims it without a tap by the player.
    server.refuseNext<ClaimGlobalRewardGrantsCommand>("INTERNAL_ERROR");
    meetRefusal();
    waitUntil("the menu has claimed it", [&] { return stored().rewards->rewardsToClaim.empty(); });
    EXPECT_EQ(cards(), 14);
    expectBarToEndOnServersNumbers();
}

TEST_F(CasesTest, AClaimThatIsCutOffGoesOnAndPaysOnce) {
    bootWithReadyCase();
    // The delay opens a gap between the claim's departure and its answer, in which the connection
    // can be cut.
    server.delay(Duration::fromSeconds(0.3));
    press("Slot0");
    waitUntil("the claim is on its way", [&] { return findView(OpenMysteryRewards); });
    server.cut();
    headless.run(2);
    // The stage is up but its rewards have not come, so there is nothing to open yet.
    EXPECT_FALSE(sees("Open all"));
    server.mend();
    openAllAndLeave();
    // Still 14: the claim that went on after the break was not paid a second time.
    EXPECT_EQ(cards(), 14);
    expectBarToEndOnServersNumbers();
}

TEST_F(CasesTest, TheFreeCaseIsOpenedAndThenCountsDown) {
    boot("veteran");
    picture("main-menu-cases");
    openFreeRewards();
    picture("free-rewards-ready");
    waitAndPress("Open");
    waitForView(OpenMysteryRewards);
    EXPECT_TRUE(sees("Free Case"));
    openAllAndLeave();
    EXPECT_TRUE(waitToSee("Next one in"));
    EXPECT_EQ(cards(), 1);
}

TEST_F(CasesTest, TheModalOfTheFreeCaseOpensItOnceHoweverSlowTheAnswer) {
    bootWaitingForFreeCase(12);
    press("FreeCaseTile");
    waitForView(FreeCaseScreen);
    // Set only once the screen is open, so that the boot is not slowed down. For two seconds the
    // case is due but unanswered, and a client that asked again meanwhile would raise the count
    // below above one.
    server.delay(Duration::fromSeconds(2));
    watchVideo("Speed up");
    waitForView(OpenMysteryRewards);
    waitUntilClosed(FreeCaseScreen);
    EXPECT_EQ(server.count<ClaimMysteryBoxRewardCommand>(), 1);
}

TEST_F(CasesTest, PinsOpenTheirCaseWhenThereAreEnough) {
    boot("veteran", [](User& user) { user.numberOfPinsEarned = 5; });
    press("5/6");  // with his pass; 8 without
    EXPECT_TRUE(waitToSee("Every match earns you pins"));
    waitAndPress("OK");
    // Two pins more than he had make 7, one above the price. The surplus is kept: 7 - 6 leaves the
    // 1/6 seen after the case.
    server.edit(player.id, [](User& user) { user.numberOfPinsEarned = 7; });
    waitAndPress("7/6");
    waitForView(OpenMysteryRewards);
    picture("case-pins");
    openAllAndLeave();
    EXPECT_TRUE(waitToSee("1/6"));
    // Losing the pass raises the price at once from 6 to 8, while the pin he holds stays.
    server.edit(player.id, [](User& user) { user.rewardSeason->activeEntry->boughtSeasonPass = false; });
    EXPECT_TRUE(waitToSee("1/8"));
}

TEST_F(CasesTest, TheTrackPaysOneRewardForEachWholeVideo) {
    bootWaitingForFreeCase(12);
    openFreeRewards();
    const std::int64_t coins = stored().globalProgress->virtualCoins;
    // Breaking off pays nothing and does not move the track on, so the same button is pressed
    // again afterwards.
    watchVideo("Watch for 6,250 Coins", false);
    EXPECT_TRUE(waitToSee("Watch the whole video"));
    waitAndPress("OK");
    watchVideo("Watch for 6,250 Coins");
    watchVideo("Watch for 2 cue balls");
    // Cue balls are shown in a modal that must be left before the next video can be started.
    waitAndPress("Continue");
    waitUntilClosed(PurchasedItemModal);
    picture("free-rewards-track");
    watchVideo("Watch for 3 Cash");
    watchVideo("Watch for 12,500 Coins");
    expectBarToEndOnServersNumbers();
    // The two coin rewards make 6,250 + 12,500 = 18,750. This is checked before the Steel Case is
    // opened, whose contents could change the sum.
    waitUntil("it is paid", [&] { return stored().globalProgress->virtualCoins == coins + 18750; });
    watchVideo("Watch for 1 Steel Case");
    waitForView(OpenMysteryRewards);
    openAllAndLeave();
    EXPECT_TRUE(sees("All collected!"));
    expectBarToEndOnServersNumbers();
}

TEST_F(CasesTest, APromoCodeIsRedeemedOrRefusedWithItsReason) {
    boot("veteran");
    openFreeRewards();
    // Small letters and blanks around the code do not matter: it is accepted here, and the tidy
    // spelling below counts as the same code, already used.
    redeem(" chalkup ");
    waitForView(OpenMysteryRewards);
    openAllAndLeave();
    EXPECT_TRUE(sees("Code accepted"));
    EXPECT_EQ(stored().inventory->cueBalls.at("cueball_2")->quantity, 33);
    redeem("CHALKUP");
    EXPECT_TRUE(waitToSee("again in 23 hours"));
    picture("promo-refused");
    redeem("NOSUCH");
    EXPECT_TRUE(waitToSee("We don’t know that code"));

    // A response without any error details still gets a text, one that blames the check and not
    // the code.
    EXPECT_THAT(*PromoCodeController::refusalText({}), testing::HasSubstr("couldn’t check"));
    RedeemPromoCodeResponse soldOut;
    soldOut.promoCodeError.emplace().errorCode = "MAX_TOTAL_CLAIMS_REACHED";
    // The tiers are added up for the text: 100 + 0 + 50 gives "first 150", and the empty tier
    // counts for nothing.
    soldOut.promoCodeError->promoCodeConfig.emplace().rewardTiers = {{100}, {}, {50}};
    EXPECT_THAT(*PromoCodeController::refusalText(soldOut), testing::HasSubstr("first 150"));
    openModal(PromoCodeScreen);
    waitForView(PromoCodeScreen);
}

}  // namespace
