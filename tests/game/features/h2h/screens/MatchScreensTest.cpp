// A match as its player sees it: the search, the HUD, the pause menu, the chat and the results.
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/screens/MatchResultsRewards.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/game/features/h2h/driver/H2HTable.h"

namespace {

// Drives a headless client against a test server and compares what is on screen with what the
// server has stored. The fixture tests boot a player, reach a table through the search, a peer or
// the computer, and then press buttons by their visible words. The server, the player and the
// optional peer are shared with the helpers, so boot comes first and a peer must be seated before
// his actions count. Coins are read before the step under test and compared once the screens have
// settled. The trophy test at the end is pure arithmetic and needs none of this.
class MatchScreens : public H2HTableTest {
protected:
    // Dereferences the running table's controller, so call it once a match has been entered.
    static CommonPoolGameUIController& hud() { return *driver().gameUIController(); }
    static std::shared_ptr<H2HConfigItem> tour(int number) {
        return currentGameData()->h2hConfigs.at(TourType::eightball).at(number);
    }
    // Returns as soon as the search screen is up, not when an opponent is found. That lets a test
    // still press back, or bring in its peer's answer, while the search is running.
    void search(int number) {
        openScreen(TemplatePaths::LoadingVsMatch, LoadingVsMatchLoadData{tour(number), CurrencyType::Virtual});
        waitForView(TemplatePaths::LoadingVsMatch);
    }
};

TEST_F(MatchScreens, TheSearchLeadsToTheTableAndAForfeitToTheResults) {
    boot("veteran");
    // Read before the search, so the final comparison covers the whole match: the entry fee is
    // gone once and a forfeit gives nothing back.
    const std::int64_t before = coins();
    search(4);
    EXPECT_TRUE(sees("Searching"));
    ASSERT_TRUE(waitToSee("first", 3600));
    pressBack();  // too late
    // The amount depends on the weekday of the test's clock. Without the doubling it would be 800.
    EXPECT_TRUE(waitToSee("1,600", 240)) << "it is Saturday, which pays double";
    picture("versus-found");
    waitUntil("the table", [] { return running() != nullptr; });
    waitForTurn();
    pictureAfter(1, "match-first-turn");

    waitAndPress("Pause");
    waitAndPress("Right");
    waitAndPress("Rules");
    ASSERT_TRUE(waitToSee("Call the pocket for the 8-ball."));
    waitForView(TemplatePaths::InGameH2HRules);
    // Back closes the rules and must land in the pause menu, because the next press needs its
    // Resume button.
    pressBack();
    waitAndPress("Resume");
    pictureAfter(1, "match-meter-at-right");
    // Read from the server's user, so a choice that merely moved the meter on the client would
    // fail here.
    EXPECT_TRUE(server.user(player.id).clientSettings->useOpponentStickLocation);

    waitAndPress("Pause");
    waitAndPress("Forfeit");
    // A confirmation may or may not open. The short run gives it time to appear, and Yes is
    // pressed only if it did.
    headless.run(1);
    if (sees("Yes")) press("Yes");
    ASSERT_TRUE(waitToSee("Defeat", 1800));
    pictureAfter(4, "results-lost");
    EXPECT_TRUE(sees("By forfeit"));
    EXPECT_FALSE(sees("Rematch"));
    waitAndPress("Continue");
    waitUntil("the match has gone", [] { return !running(); });
    EXPECT_EQ(coins(), before - tour(4)->coinCost);
}

TEST_F(MatchScreens, AHostsTableThatDoesntArriveCostsNobodyHisMatch) {
    boot("veteran");
    // Must come before the peer's table becomes known to this client, or table_3 could still be
    // downloaded and the fallback would go untested.
    AssetManager::instance()->pauseAllDownloads();
    peer.emplace(server.peer([](User& host) { host.inventory->selectedBag().selectedTableId = "table_3"; }, "veteran"));
    // He joins with the same match config that search(1) uses, so the two are paired with each
    // other.
    peer->join(tour(1)->matchConfigId);
    search(1);
    waitUntil("the match is made", [this] { return peer->response() == "match"; });
    peer->sitDown();
    waitForTurn();
    // The peer has chosen table_3, but play must begin on table_1 instead of waiting for a
    // download that is paused.
    EXPECT_EQ(PoolGameSettings::instance()->tableSceneLoaderInfo.tableItem->id, "table_1");
    // A lock left over from loading would leave the player at a table he can't touch.
    EXPECT_FALSE(InputLockManager::isLocked());
}

TEST_F(MatchScreens, LeavingTheSearchCostsNothingAndLeadsBack) {
    boot("veteran");
    const std::int64_t before = coins();
    // The search is started from the cup screen so that back has a particular place to return to.
    // Ending up in some general menu would fail the test.
    openScreen(TemplatePaths::CorvaneCupScreen, CorvaneCupLoadData{player.id});
    waitForView(TemplatePaths::CorvaneCupScreen);
    search(2);
    pressBack();
    waitForView(TemplatePaths::CorvaneCupScreen);
    // Leaves time for a late answer to the abandoned search, which must neither reopen the search
    // view, take the fee nor start a match.
    headless.run(20);
    EXPECT_FALSE(findView(TemplatePaths::LoadingVsMatch));
    EXPECT_EQ(coins(), before);
    EXPECT_FALSE(running());
}

TEST_F(MatchScreens, ANewPlayerWhoseFirstSearchIsRefusedGetsToTheMenu) {
    boot("new", [](User& user) {
        user.ftueStages.insert("tutorialComplete");
        // With no coins he can't pay a fee. The test itself opens no search: after boot it just
        // waits for the refusal.
        user.globalProgress->virtualCoins = 0;
    });
    ASSERT_TRUE(waitToSee("Sorry", 1200));
    waitAndPress("OK");
    waitForView(TemplatePaths::MainMenuScreen);
}

TEST_F(MatchScreens, TwoPeopleChatAndTheWinnerIsPaid) {
    boot("veteran");
    const std::int64_t before = coins();
    playPeer();
    // The id and the text disagree on purpose. "Good luck!" must appear, which shows that the
    // words are looked up by the id and the sender's own text is ignored.
    const ChatMessage greeting(std::make_shared<PreCannedTextChatItem>("chat-text-1", "not his to choose"));
    peer->run<SendChatMessageCommand>({peer->info.chatChannelId, greeting.payload});
    EXPECT_TRUE(waitToSee("Good luck!"));
    waitAndPress("Chat");
    waitAndPress("Thanks!");
    pictureAfter(1, "match-chat");
    EXPECT_TRUE(sees("Thanks!"));
    EXPECT_TRUE(waitUntilGone("Thanks!"));

    // The peer gives up, so the player wins without a shot having to be played.
    peer->act(peer->action<UserForfeitMatchAction>());
    ASSERT_TRUE(waitToSee("Victory", 1800));
    pictureAfter(5, "results-won");
    EXPECT_TRUE(sees("Oak Case"));
    // The multiplier is optional in the match info and counts as 1 when absent. The same product
    // is expected on screen and in the balance, where the fee paid on entry is still missing.
    const int purse = tour(1)->getPurse(false) * peer->info.coinRewardMultiplier.value_or(1);
    EXPECT_TRUE(sees("+" + std::to_string(purse)));
    EXPECT_EQ(coins(), before - tour(1)->coinCost + purse);
    waitAndPress("AddFriend");
    EXPECT_TRUE(waitToSee("Request sent"));
    EXPECT_TRUE(service<FriendServiceApi>().hasSentFriendRequestToUser(peer->id()));
    waitAndPress("Continue");
    waitForView(TemplatePaths::StandingsModal);
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Points for your club", 1800));
    pictureAfter(1.1f, "club-points");
    // Waited for rather than checked once, because the figure may still be counting up when the
    // picture is taken.
    waitUntil("the club's five points are counted",
              [this] { return find("ClubPoints").findChild("Safe/Frame/Value")->getComponent<Text>()->text() == "5"; });
}

TEST_F(MatchScreens, AForfeitDuringTheIntroductionLeavesNothingOfIt) {
    boot("veteran");
    enterWithPeer(TourType::eightball, 1);
    // The forfeit has to arrive while this text is up. Waiting for a turn first would let the
    // introduction finish by itself.
    ASSERT_TRUE(waitToSee("breaks first", 1800));
    peer->act(peer->action<UserForfeitMatchAction>());
    ASSERT_TRUE(waitToSee("Victory", 1800));
    EXPECT_FALSE(sees("breaks first"));
}

TEST_F(MatchScreens, ARematchIsPaidWaitedForAndPlayed) {
    boot("veteran");
    playPeer();
    // The comma makes waitForTurn run before showsResults is asked, so a match that ends during
    // the wait leaves the loop without another shot. The limit of 300 turns stops a match that
    // doesn't end.
    for (int turn = 0; waitForTurn(), !showsResults(); ++turn) {
        ASSERT_LT(turn, 300);
        headless.run(0.5f);
        if (turn == 6 || turn == 11) picture("match-turn-" + std::to_string(turn));
        shoot();
    }
    waitAndPress("Rematch", 1800);
    // Read after the first match is settled, so that the rematch's fee is the one change measured.
    const std::int64_t before = coins();
    // The label is the price, a space and U+FFFC, the Unicode character that stands for an
    // embedded object, here the coin's picture.
    waitAndPress(std::to_string(tour(1)->coinCost) + " \uFFFC");  // and the coin
    ASSERT_TRUE(waitToSee("Rematch?"));
    pictureAfter(3, "results-rematch");
    // His own chat message pushes the request's bubble aside. It must come back afterwards, since
    // the request is still open.
    waitAndPress("Chat");
    waitAndPress("Thanks!");
    EXPECT_TRUE(waitUntilGone("Rematch?"));  // one bubble at a time
    EXPECT_TRUE(waitToSee("Rematch?"));
    peer->askRematch();
    waitForView(TemplatePaths::LoadingVsMatch);
    EXPECT_EQ(peer->response(), "match");
    EXPECT_EQ(coins(), before - tour(1)->coinCost);
}

TEST_F(MatchScreens, ARematchThatIsDeclinedOrWithdrawnCostsNothingAndLetsHimGo) {
    // Else a stage of the day's challenge may pay him on the way out.
    boot("veteran", [](User& user) { user.h2hChallenges->activeEntry->points = 1000; });
    // In the first round the peer declines. In the second nobody answers and the player leaves
    // while his request still stands.
    for (const bool isDeclined : {true, false}) {
        playPeer();
        playToResults();
        waitAndPress("Rematch", 1800);
        const std::int64_t before = coins();
        waitAndPress(std::to_string(tour(1)->coinCost) + " \uFFFC");
        ASSERT_TRUE(waitToSee("Rematch?"));
        if (isDeclined) {
            RejectH2HRematchMatchRequest no;
            no.matchId = peer->info.id;
            peer->send("h2h", no);
            // The spinner going inactive is the sign that the refusal has reached the client.
            // Pressing Continue earlier would test a withdrawal instead.
            waitUntil("he has stopped waiting", [this] { return !find("Rematch").findChild("Spinner")->isActive(); });
        }
        waitAndPress("Continue");
        // The condition also acts: whenever it is polled and a popup is open, it presses back,
        // because a popup on the way out would otherwise hold up the exit.
        waitUntil("the match has gone", [this] {
            if (layer(LayerType::Popups).getCurrentView(false)) pressBack();
            return !running();
        });
        waitForView(TemplatePaths::TourSelectionScreen);
        // The peer asks after the player has gone. He must not be matched with him, and the coins
        // must stay as they were before the request.
        peer->askRematch();
        headless.run(3);
        EXPECT_NE(peer->response(), "match");
        EXPECT_EQ(coins(), before);
    }
}

TEST_F(MatchScreens, TheBackKeyLeadsOutWhenNoGrantComes) {
    boot("veteran");
    playComputer();
    driver().onForfeit();
    waitSeconds("the match is over", 30, [] { return driver().getMatchSession()->matchOver(); });
    auto& rewards = service<RewardServiceApi>();
    waitUntil("its grant has come", [&] { return !rewards.getRewardsByGrantReason(GrantReason::h2hMatch).empty(); });
    // Claiming the grant here, before the results open, takes away what they wait for. They then
    // stay without "Defeat", and the back key has to be the way out.
    await(rewards.claimGlobalRewardGrants({rewards.getRewardsByGrantReason(GrantReason::h2hMatch).at(0)->grantId},
                                          GrantReason::h2hMatch));
    waitSeconds("the results are asked for", 30, showsResults);
    headless.run(5);
    ASSERT_FALSE(sees("Defeat"));
    pressBack();
    waitUntil("the match has gone", [] { return !running(); });
    waitForView(TemplatePaths::TourSelectionScreen);
}

TEST_F(MatchScreens, TheClockCountsItsLastSecondsAndMessagesTakeTurns) {
    boot("veteran");
    playComputer(TourType::nineball);
    PlayerHudElementController& plate = *hud().userHudElement;
    // Builds a 30 second timer that ends secondsLeft from now. With 12.4 it began 17.6 seconds
    // ago; a negative value puts its end in the past.
    const auto setClock = [&](double secondsLeft) {
        const Instant end = TimeUtil::gameTimeNow() + Duration::fromSeconds(secondsLeft);
        plate.setTimer(std::make_shared<GameTimer>(end - Duration::fromSeconds(30), end));
    };
    // The label is empty at 12.4 and 9.7 seconds, reads 8 at 8.4, still reads 0 one second after
    // the end and is empty again two seconds after it.
    const std::pair<double, const char*> shown[] = {{12.4, ""}, {9.7, ""}, {8.4, "8"}, {-1, "0"}, {-2, ""}};
    for (const auto& [left, text] : shown) {
        setClock(left);
        EXPECT_EQ(plate.object().findChild("Clock/Seconds/Label")->getComponent<Text>()->text(), text) << left;
    }
    // The loop leaves the clock two seconds past its end, which is what brings up this message.
    EXPECT_TRUE(waitToSee("Waiting for the shot"));
    setClock(9);

    headless.run(3);
    // Three messages are queued at once. The empty one must not hold up the queue: the first is
    // still up after a second, and "Third" follows it.
    for (const char* const words : {"Your opponent hit the wrong ball first. Ball in hand.", "", "Third"})
        hud().setGameMessage({words, true, false});
    pictureAfter(1, "match-nine-ball");
    EXPECT_TRUE(sees("wrong ball"));
    EXPECT_TRUE(waitToSee("Third", 120));
}

TEST_F(MatchScreens, AHeldPressSlidesToAnotherCueBallAndASlowClickShowsThemAll) {
    boot("veteran");
    playPeer();
    playUntilTurnOf(true);
    headless.run(1);
    const Vec2 button = screenPosition(*hud().cueBallButton->getComponent<RectTransform>());
    // Eighteen equal points are a press that doesn't move. It opens the full choice and leaves
    // cueball_1 selected, even though another ball is nearer.
    swipe(std::vector(18, Vec2{button.x * 1.6f, button.y}));  // there the row's second ball is the nearest
    waitForView(TemplatePaths::CueBallEquipModal);
    EXPECT_EQ(server.user(player.id).inventory->selectedBag().selectedCueBallId, "cueball_1");
    pressBack();
    settle();
    std::vector<Vec2> way(30, button);
    // After 30 points on the button the finger goes to four times its x and stays for 10. With the
    // button at x 100 that is 400, far enough along the row to pick another ball.
    way.insert(way.end(), 10, button + Vec2{button.x * 3, 0});
    swipe(way);
    headless.run(1);
    const std::string taken = server.user(player.id).inventory->selectedBag().selectedCueBallId;
    EXPECT_NE(taken, "cueball_1");
    // A longer hold without movement must change nothing, although the ball now under the finger
    // isn't the selected one.
    swipe(std::vector(40, button));  // he only looks: under his finger is another ball
    headless.run(1);
    EXPECT_EQ(server.user(player.id).inventory->selectedBag().selectedCueBallId, taken);
}

TEST_F(MatchScreens, ThePowerSliderTurnsPaleOverABall) {
    boot("veteran");
    playPeer();
    playUntilTurnOf(true);
    headless.run(2);
    // Held by reference, so the later check reads the alpha as it is after the ball has moved.
    const CanvasGroup& groove = *hud().userSlider->object().findChild("Groove")->getComponent<CanvasGroup>();
    EXPECT_EQ(groove.alpha, 1);
    // The ray runs from the camera through the slider's place on screen. Where it meets the table
    // plane is the spot that looks covered by the slider, and ball 3 is put there.
    const Ray behind = PoolCameraManager::instance()->gameCamera()->screenRay(
        screenPosition(*hud().userSlider->getComponent<RectTransform>()));
    table().getBallById(3)->setPosition(behind.at(PhysicsManager::tablePlane.rayCast(behind).distance));
    pictureAfter(1, "match-slider-over-ball");
    EXPECT_LT(groove.alpha, 0.5f);
}

TEST(MatchTrophies, StayWithinWhatTheTourHolds) {
    using enum h2HRewardsDefn::PlacementType;
    // The limit is 20, a win is worth 8 and a loss costs 3. Holding 10, a winner gets 8; from 18
    // he gets 2, to stop at 20; from 25 he gets 0, not minus 5. A loser holding 1 gives up 1, so
    // he doesn't fall below zero.
    const struct {
        h2HRewardsDefn::PlacementType placement;
        int held, his, opponents;
    } cases[] = {{WON, 10, 8, -3}, {WON, 18, 2, -3}, {WON, 25, 0, -3}, {LOST, 1, -1, 8}, {TIED, 10, 0, 0}};
    for (const auto& each : cases) {
        MatchResultsLoadData results;
        results.maxTrophies = 20;
        results.trophiesEarned = 8;
        results.trophiesLost = 3;
        results.startingTrophiesThisTourForUser = each.held;
        results.startingTrophiesThisTourOpponent = 5;
        results.userRewardGrant = std::make_shared<H2HMatchRewardGrant>();
        // The placement is the user's, so the opponent's result is its opposite. He holds 5: when
        // the user wins he loses the full 3, and when the user loses he gains the full 8.
        results.userRewardGrant->h2HRewardsDefn.placementType = each.placement;
        EXPECT_EQ(MatchRewardsTrophyAndCoinSpawner::calculateTrophiesEarned(results, true), each.his) << each.held;
        EXPECT_EQ(MatchRewardsTrophyAndCoinSpawner::calculateTrophiesEarned(results, false), each.opponents)
            << each.held;
    }
}

}  // namespace
