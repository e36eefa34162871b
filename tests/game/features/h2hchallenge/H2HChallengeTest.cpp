// The day's challenge: points from real shots, the bar that claims what it passes, and the multiplier.
#include "game/app/SelfPlay.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/features/h2hchallenge/api/TemplatePaths.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/hud/H2HChallengeHudController.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"

namespace {

// A veteran has seen 180 points. The stages above lie at 300 (coins), 500 (cash) and 800.
class H2HChallengeTest : public GameTest {
protected:
    // Returns a copy of the server's present state, so call it again after an action instead of
    // keeping the result.
    H2HChallengeUserData::Entry entry() { return *server.user(player.id).h2hChallenges->activeEntry; }
    // Also a copy, which is why a wallet saved as before stays fixed while the server's balance
    // changes.
    GlobalProgress wallet() { return *server.user(player.id).globalProgress; }
    void openTours() {
        flow().loadFrontEndScreen(TemplatePaths::TourSelectionScreen).done();
        waitForView(TemplatePaths::TourSelectionScreen);
    }
};

TEST_F(H2HChallengeTest, TheBarClaimsEachStageThatItPassesAndTheMultiplierIsBoughtBack) {
    boot("veteran", [](User& user) {
        // At 560 the stages at 300 and 500 are passed but unclaimed, so both are listed as
        // available below.
        user.h2hChallenges->activeEntry->points = 560;
        user.h2hChallenges->activeEntry->multiplierIndex = 1;
        user.h2hChallenges->activeEntry->rewardsAvailable = {"stage_3", "stage_4"};
        user.clientSettings->hasSeenH2HChallenge = false;
    });
    const GlobalProgress before = wallet();
    openTours();
    waitForView(TemplatePaths::H2HChallengeInfoModal);
    waitAndPress("Got it");
    // The bar counts from the points last seen to the present ones: 560 - 180 = 380.
    ASSERT_TRUE(waitToSee("+380"));
    ASSERT_TRUE(waitUntilGone("+380", 1800));
    // Progress is counted from the last stage passed: 560 - 500 = 60, out of 800 - 500 = 300.
    EXPECT_TRUE(sees("60/300"));
    picture("tours-with-challenge");
    EXPECT_EQ(wallet().virtualCoins, before.virtualCoins + server.catalogue().fees(0.5, 12));
    EXPECT_EQ(wallet().premium, before.premium + 5);

    waitAndPress("Challenge");
    waitForView(TemplatePaths::H2HChallengeModal);
    // The seen points must move up to 560 on the server, or the same gain would be shown again.
    EXPECT_EQ(server.user(player.id).clientSettings->lastSeenH2HChallengePoints->points, 560);
    waitAndPress("Refill");
    waitAndPress("Cancel");
    // Opening the offer and cancelling it must not send the purchase.
    EXPECT_EQ(server.count<ResetH2HChallengeMultiplierCommand>(), 0);
    waitAndPress("Refill");
    waitAndPress("Buy");
    ASSERT_TRUE(waitUntilGone("Boost to the top"));
    EXPECT_TRUE(sees("15 45"));
    EXPECT_EQ(entry().multiplierIndex, 3);
    // The stage at 500 paid 5 and the refill took 5, so the balance is back where it started.
    EXPECT_EQ(wallet().premium, before.premium);
}

TEST_F(H2HChallengeTest, AMatchShowsTheMultiplierAndItsWinAnnouncesTheNext) {
    boot("veteran");
    MatchPeer rival(server.peer({}, "veteran"));
    // The rival joins the queue first, so that the player's search finds him. He sits down only
    // after the match has been answered.
    rival.join();
    await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)).toPromise());
    ASSERT_EQ(rival.response(), "match");
    rival.sitDown();
    waitUntil("the table shows the challenge", H2HChallengeHudController::isHudShowing);
    rival.act(rival.action<UserForfeitMatchAction>());
    waitAndPress("Continue", 1800);  // the results
    waitForView(TemplatePaths::StandingsModal);
    waitAndPress("Continue");
    ASSERT_TRUE(waitToSee("Multiplier up!", 1800));
    pictureAfter(1.5, "challenge-multiplier-toast");
    EXPECT_EQ(entry().multiplierIndex, 1);

    // Given straight to the notifications, without a match, so the figures are known. The toast
    // first announces the multiplier and then the result: 4321 * 2 = 8642.
    UINotificationManager::instance()->addH2HChallengeProgressNotification({4321, 8642, 2});
    ASSERT_TRUE(waitToSee("Applying current"));
    ASSERT_TRUE(waitToSee("8,642"));
    picture("challenge-points-toast");
}

TEST(H2HChallengeServer, PotsEarnByKindALossResetsAndTheDaysEndGrantsWhatIsLeft) {
    TestServer server;
    MatchPeer me(server.peer(
        [](User& user) {
            user.h2hChallenges->activeEntry->points = 280;
            user.h2hChallenges->activeEntry->multiplierIndex = 1;
        },
        "veteran"));
    MatchPeer rival(server.peer({}, "veteran"));
    // Reads the server afresh on each call, so the checks below see the state after the latest
    // shot.
    const auto entry = [&] { return *server.user(me.id()).h2hChallenges->activeEntry; };
    me.join(), rival.join();
    // Joins both answers into one string, so a single comparison fails if either player was not
    // matched.
    ASSERT_EQ(me.response() + rival.response(), "matchmatch");
    me.sitDown(), rival.sitDown();
    server.run(5);
    auto shot = me.shot(0, H2HShotResult::CONTINUE_TURN);
    shot.shotStats = {.ballsPocketed = 3, .solidsPocketed = 3, .bankShots = 1};
    ASSERT_TRUE(me.act(shot));
    // 280 + 22 + 14 = 316, which passes the stage at 300 and makes stage_3 available.
    EXPECT_EQ(entry().points, 280 + 22 + 2 * 7);
    EXPECT_THAT(entry().rewardsAvailable, testing::ElementsAre("stage_3"));
    server.run(30);
    shot = me.shot(1, H2HShotResult::LOSE_GAME);
    shot.shotStats = {.ballsPocketed = 1, .sunk8Ball = true};
    ASSERT_TRUE(me.act(shot));
    // The losing shot adds just one more 7, from 316 to 323.
    EXPECT_EQ(entry().points, 280 + 22 + 3 * 7) << "an 8 that loses the game earns nothing";
    EXPECT_EQ(entry().multiplierIndex, 0);

    // 35 days, far beyond the end of the challenge's day. The points start again from 0.
    server.jump(Duration::fromMinutes(5 * 7 * 24 * 60));
    EXPECT_EQ(entry().points, 0);
    const User later = server.user(me.id());
    // The unclaimed stage must arrive as exactly one grant, however many days were skipped in the
    // jump.
    EXPECT_EQ(
        std::ranges::count(later.rewards->rewardsToClaim, GrantReason::h2hChallengeComplete, &RewardGrant::reason), 1);
}

}  // namespace
