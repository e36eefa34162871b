// The checkpoint ladder as a player climbs it, loses on it and starts it again.
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/checkpoint/api/CheckpointCommands.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/h2h/driver/GenericH2HController.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/TemplatePaths.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"

namespace {

// The one that always runs. A veteran has three wins in it; the next reaches the third of its four stages.
UserCheckpointChallenge& nineBall(User& user) {
    // The reference points into the given user, who must outlive it and have at least one active
    // run. It takes the first entry of the map, so it depends on the order of the ids.
    return user.checkpointChallenges->activeCheckpointChallenges.begin()->second;
}

// Only sends the request. The outcome, "match" or an error code, is read afterwards with
// response(), so two peers can join before either one's answer is looked at.
void join(MatchPeer& peer, const std::string& challengeId, const std::string& matchConfigId = "nine-ball") {
    JoinH2HMatchRequest request;
    request.matchConfigId = matchConfigId;
    request.currencyType = CurrencyType::CheckpointChallengeToken;
    request.checkpointChallengeId = challengeId;
    peer.send("h2h", request);
}

// Drives a real client against a test server, with a MatchPeer as the rival. Screens are checked
// through the client, while wins, lives and money are read from the server.
class CheckpointTest : public GameTest {
protected:
    // Asks the server anew on every call and returns a copy, since the local user is gone when it
    // returns. A result kept in a variable does not follow later changes.
    UserCheckpointChallenge run() {
        User user = server.user(player.id);
        return nineBall(user);
    }
    GlobalProgress wallet() { return *server.user(player.id).globalProgress; }

    void enterLadder() {
        waitAndPress("Checkpoint1");
        waitForView(TemplatePaths::CheckpointChallengeInfoModal);
        waitAndPress("Got it");
        settle();
    }
    // Plays one match from the ladder and returns when the ladder is back. The rival queues first,
    // so that the player's entry finds a partner. The optional meanwhile runs at the table, before
    // anyone forfeits.
    void playMatch(bool isWon, const std::function<void()>& meanwhile = {}) {
        MatchPeer rival(server.peer({}, "veteran"));
        join(rival, run().checkpointChallengeId);
        waitAndPress("Play");
        waitForView(TemplatePaths::EquipmentSelectModal);
        waitAndPress("Enter");
        waitUntil("the match is made", [&] { return server.user(player.id).h2hUserData->activeMatch.has_value(); });
        // A failed assertion here leaves playMatch() only; the calling test goes on.
        ASSERT_EQ(rival.response(), "match");
        rival.sitDown();
        // The stage follows from the wins, not from the coming result: three wins play for
        // checkpoint 3, four for checkpoint 4. So playMatch(false) fits only after a won match.
        ASSERT_TRUE(waitToSee(isWon ? "Checkpoint 3" : "Checkpoint 4", 1200));  // where others show their stakes
        pictureAfter(1, "checkpoint-versus");
        waitUntil("the table", [] { return GameModeManager::getCurrentGameMode(); });
        headless.run(8);
        if (meanwhile) meanwhile();
        // No shots are needed: the rival's forfeit gives the win, the player's own the loss.
        if (isWon)
            rival.act(rival.action<UserForfeitMatchAction>());
        else
            dynamic_cast<GenericH2HController&>(*GameModeManager::getCurrentGameMode()).onForfeit();
        waitUntil(
            "the ladder is back",
            [&] {
                // Popups can cover the ladder after a match, so whatever is on top is dismissed at
                // every poll until the ladder shows.
                if (auto* const news = dynamic_cast<UIScreen*>(layer(LayerType::Popups).getCurrentView()))
                    news->dismiss();
                return findView(TemplatePaths::CheckpointChallenge);
            },
            3600);
    }
};

TEST_F(CheckpointTest, AWinClimbsAndIsPaidAndALossOnlyCostsItsLife) {
    boot("veteran");
    const User before = server.user(player.id);
    enterLadder();
    ASSERT_TRUE(waitToSee("1 more win"));
    picture("checkpoint-ladder");

    playMatch(true);
    ASSERT_TRUE(waitToSee("Checkpoint reached!"));
    // The fourth win reaches stage 3. The last stage needs six wins, hence two more.
    ASSERT_TRUE(waitToSee("2 more wins", 1200));
    EXPECT_THAT(run().rewardsCollected, testing::ElementsAre("stage_1", "stage_2", "stage_3"));
    // The exact sum also shows that entering the match cost no coins.
    EXPECT_EQ(wallet().virtualCoins, before.globalProgress->virtualCoins + server.catalogue().fees(1, 12));
    headless.run(2);

    playMatch(false);
    ASSERT_TRUE(waitToSee("Life lost"));
    pictureAfter(0.5, "checkpoint-life-lost");
    ASSERT_TRUE(waitUntilGone("Life lost"));
    // The loss leaves the four wins alone and takes a life. Trophies stay the same through both
    // matches.
    EXPECT_EQ(std::pair(run().wins, run().lives), std::pair(4, 1));
    EXPECT_EQ(server.user(player.id).h2hUserData->getTotalTrophies(), before.h2hUserData->getTotalTrophies());
    headless.run(1);
    pressBack();
    waitForView(TemplatePaths::MainMenuScreen);
}

TEST_F(CheckpointTest, AWinAfterTheLaddersEndIsPaidOnTheSpot) {
    boot("veteran");
    const std::int64_t before = coins();
    // Leaves two minutes on the ladder, enough to enter a match but not to finish it in time.
    server.jump(*run().expirationTime - server.now() - Duration::fromMinutes(2));
    enterLadder();
    playMatch(true, [this] {
        const auto hasEnded = [this] {
            return !server.user(player.id).checkpointChallenges->completedCheckpointChallenges.empty();
        };
        // Holds the match open until the server has moved the run to the completed ones, so the
        // win is counted after the end.
        waitUntil("the ladder ends", hasEnded, 7200);
    });
    ASSERT_TRUE(waitToSee("you still have rewards"));
    pictureAfter(1, "checkpoint-ended");
    waitAndPress("OK");
    waitForView(TemplatePaths::OpenMysteryRewards);
    // The reward is paid although the run is no longer active.
    EXPECT_EQ(coins(), before + server.catalogue().fees(1, 12));
}

TEST_F(CheckpointTest, WhoWasAwayTooLongIsToldInTheMainMenu) {
    boot("veteran");
    enterLadder();
    playMatch(true, [this] {
        // Six cuts of 20 with 5 connected after each: 120 away in total, yet never more than 20 at
        // a stretch.
        for (int cuts = 0; cuts < 6; ++cuts) {
            server.cut(TestServer::Cut::silent);
            headless.run(20);
            server.mend();
            headless.run(5);
        }
    });
    // Although playMatch(true) has the rival forfeit, the absence decides the match and costs a
    // life. The explanation waits for the main menu.
    ASSERT_TRUE(waitToSee("Life lost"));
    ASSERT_TRUE(waitUntilGone("Life lost"));
    headless.run(1);
    pressBack();
    EXPECT_TRUE(waitToSee("You were away too long"));
}

TEST_F(CheckpointTest, TheGrandPrizeIsClaimedAndARefusedRestartCanBeTriedAgain) {
    // Six wins finish the ladder, and stage_4 is the one reward still to be claimed, so entering
    // opens it straight away.
    boot("veteran", [](User& user) {
        nineBall(user).wins = 6;
        nineBall(user).rewardsCollected.push_back("stage_3");
        nineBall(user).rewardsAvailable = {"stage_4"};
    });
    enterLadder();
    waitForView(TemplatePaths::OpenMysteryRewards);
    // Dismissing is repeated until the view is gone, since one attempt may come too early.
    waitUntil("the case is put away", [this] {
        if (auto* const open = dynamic_cast<UIScreen*>(findView(TemplatePaths::OpenMysteryRewards))) open->dismiss();
        return !findView(TemplatePaths::OpenMysteryRewards);
    });
    pictureAfter(2, "checkpoint-finished");
    // Taken before both attempts, so the final difference of 10 shows that the refused restart
    // cost nothing.
    const std::int64_t cash = wallet().premium;
    const auto restart = [this] {
        waitAndPress("Restart");
        headless.run(1);
        // The warning appears only near the end of the challenge, so the helper must cope with and
        // without it.
        if (findView(TemplatePaths::EntryWarningModal)) waitAndPress("Enter");  // in the challenge's last hour
    };

    // Has to be set up before Restart is pressed, as it applies to the next such command.
    server.refuseNext<ResetCheckpointChallengeCommand>("CHALLENGE_OVER");
    restart();
    waitAndPress("OK");
    EXPECT_EQ(run().wins, 6);
    restart();
    ASSERT_TRUE(waitToSee("1 more win"));
    EXPECT_EQ(std::pair(run().wins, run().totalResets), std::pair(0, 1));
    EXPECT_EQ(wallet().premium, cash - 10);
}

TEST_F(CheckpointTest, WithoutLivesPlayOffersSomeAndBuyingThemLiftsTheDeadline) {
    // No lives, a life timer that starts now and nine minutes until progress is reset: the state
    // in which play is blocked but the run can still be rescued.
    boot("veteran", [this](User& user) {
        nineBall(user).lives = 0;
        nineBall(user).refreshLifeTimeStart = server.now();
        nineBall(user).resetProgressTimeout = server.now() + Duration::fromMinutes(9);
    });
    enterLadder();
    ASSERT_TRUE(waitToSee("Next life in"));
    picture("checkpoint-no-lives");
    waitAndPress("Buy lives");
    UIView& shop = waitForView(TemplatePaths::CheckpointChallengePurchaseModal);
    settle();
    press(*shop.object().findChild("Frame/Body/Packs/Pack2/Buy"));
    ASSERT_TRUE(waitToSee("Play"));
    // Bought lives are held as tokens in the wallet and not in the run's own lives. Having them
    // also clears the reset deadline.
    EXPECT_EQ(wallet().checkpointChallengeToken, 3);
    EXPECT_FALSE(run().resetProgressTimeout);
}

TEST_F(CheckpointTest, ALinkLeadsToAFinishedLadderAndFromThereToTheOther) {
    boot("veteran", [](User& user) {
        // Finishes every active run, so both links lead to a completed ladder.
        for (auto& [id, run] : user.checkpointChallenges->activeCheckpointChallenges) run.wins = 6;
    });
    await(flow().loadHyperlink("checkpointchallenge"));
    waitAndPress("Got it");
    ASSERT_TRUE(waitToSee("Nine-Ball"));
    const auto& runs = currentUser()->checkpointChallenges->activeCheckpointChallenges;
    // Without an id the link opened Nine-Ball; with one it opens that run. Taking the second entry
    // needs at least two active runs.
    await(flow().loadHyperlink("checkpointchallenge/" + std::next(runs.begin())->first));
    waitAndPress("Got it");
    ASSERT_TRUE(waitUntilGone("Nine-Ball"));
}

TEST_F(CheckpointTest, ALinkSaysThatNoneIsRunning) {
    boot("veteran");
    // Empties only the client's copy; the server's user keeps its runs.
    currentUser()->checkpointChallenges->activeCheckpointChallenges.clear();
    headless.openLink("corvane://checkpointchallenge");
    ASSERT_TRUE(waitToSee("No checkpoint challenge is running"));
    settle();
    press("OK");
    settle();
    EXPECT_TRUE(findView(TemplatePaths::MainMenuScreen));
    // The menu must still respond once the message has been closed.
    press("Play Pool");
    waitForView(TemplatePaths::ModeSelectScreen);
}

TEST_F(CheckpointTest, WhatWasLeftAtTheEndIsHandedOutAtTheNextStart) {
    // The player is made without starting the client, so the wallet can be read before the start
    // pays out. The run expires at this very moment with stage_3 unclaimed.
    makePlayer("veteran", [this](User& user) {
        nineBall(user).rewardsAvailable = {"stage_3"};
        nineBall(user).expirationTime = server.now();
    });
    const std::int64_t coins = wallet().virtualCoins;
    startClient();
    ASSERT_TRUE(waitToSee("you still have rewards", 3600));
    waitAndPress("OK", 1800);
    waitForView(TemplatePaths::OpenMysteryRewards);
    EXPECT_EQ(wallet().virtualCoins, coins + server.catalogue().fees(1, 12));
}

// Speaks to the server directly, without a client, and follows one player from the last life
// through the bonus life to none and back.
TEST(CheckpointServer, LivesThenBonusLivesPayAndComeBackByTimeAndVideo) {
    TestServer server;
    MatchPeer me(server.peer(
        [](User& user) {
            nineBall(user).lives = 1;
            user.globalProgress->checkpointChallengeToken = 1;
        },
        "veteran"));
    const auto run = [&] {
        User user = server.user(me.id());
        return nineBall(user);
    };
    const std::string id = run().checkpointChallengeId;
    // An eight-ball match is refused for the nine-ball run, with the same code as for a challenge
    // that is over.
    join(me, id, "eightball-1");
    EXPECT_EQ(me.response(), "CHALLENGE_OVER");
    // Two forfeits: the first uses up the run's one life and leaves the token, the second takes
    // the token, 1 to 0. A new rival is needed for each match.
    for (const int bonusLivesLeft : {1, 0}) {
        MatchPeer rival(server.peer({}, "veteran"));
        join(me, id), join(rival, id);
        ASSERT_EQ(me.response(), "match");
        me.act(me.action<UserForfeitMatchAction>());
        EXPECT_EQ(server.user(me.id()).globalProgress->checkpointChallengeToken, bonusLivesLeft);
    }
    join(me, id);
    EXPECT_EQ(me.response(), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(me.refusalOf<ResetCheckpointChallengeCommand>({id}), "CHALLENGE_NOT_FINISHED");
    // Such a claim is not refused as an error; it succeeds with no rewarded item.
    for (const char* const stage : {"stage_1", "stage_3"})  // claimed, and not reached
        EXPECT_FALSE(
            me.run<ClaimCheckpointStageRewardCommand>({id, "all", stage}).checkpointChallengeReward.rewardedItem);

    // Eleven minutes are enough for one life to come back, from 0 to 1.
    server.jump(Duration::fromMinutes(11));
    EXPECT_EQ(run().lives, 1);
    me.restart();
    ClaimWatchAndEarnRewardParams video;
    video.placement = "sideevent";
    video.rewardContext.checkpointChallengeId = id;
    me.run<ClaimWatchAndEarnRewardCommand>(video);
    // The video adds a life on top of the one that time gave back, 1 to 2.
    EXPECT_EQ(run().lives, 2);
}

}  // namespace
