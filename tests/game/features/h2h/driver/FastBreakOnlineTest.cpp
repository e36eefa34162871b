// Fast break from the tour's card to the results, against the computer and against a peer whose shots are worked out
// on the client's copy of his table.
#include "engine/app/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/app/SelfPlay.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/SimultaneousH2HGameModeController.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogicProcessor.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/framework/Dialogs.h"
#include "tests/game/features/h2h/driver/H2HTable.h"

namespace {

using Player = std::shared_ptr<SimultaneousH2HPoolPlayer>;

// Plays one client's table against the test server. me() and him() are the two players as this
// client holds them, while peer is the scripted client of the opponent and is empty in matches
// against the computer. The helpers are public because the misfortunes further down are plain
// functions that call them from outside the class.
class FastBreakOnline : public DuelTest {
public:
    // Both players are looked up at each call, since a reload builds the table anew and a kept
    // pointer would show the old one. For the same reason the helpers take the function itself and
    // not a player.
    static Player me() { return SimultaneousH2HPoolPlayer::mainPlayer(); }
    static Player him() { return SimultaneousH2HPoolPlayer::otherPlayer(); }
    static SimultaneousH2HGameModeController& driver() {
        return *PoolEngineManager::tavGameModeDriver<SimultaneousH2HGameModeController>();
    }
    static SimultaneousH2HGameManager& match() {
        return dynamic_cast<SimultaneousH2HGameManager&>(*RuzuDuzuGameManager::instance());
    }
    static SimultaneousH2HPoolGameUIController& hud() { return *findFirst<SimultaneousH2HPoolGameUIController>(); }
    // His balls are in view in two ways: through a camera of their own, or through the game camera
    // once the layer of the own balls is taken out of its mask.
    static bool seesOpponentsBalls() {
        const PoolCameraManager& cameras = *PoolCameraManager::instance();
        return cameras.opponentCamera()->enabled() ||
               !(cameras.gameCamera()->cullingMask & GameLayers::Balls_Layer_Mask);
    }
    // A missing player counts as having no turn, so this can be polled while the table is still
    // loading.
    static bool isOpenFor(const Player& player) {
        return player && player->isTimerRunning() && !match().gameIsComplete;
    }

    // The peer's client is always ready for what the server announces.
    void waitFor(const std::string& what, float seconds, const std::function<bool()>& condition) {
        waitSeconds(what, seconds, [&] {
            // Reading the events empties them, so this is done at each poll and an announced input
            // is answered at once. The ready action carries a running shot index that starts at 0
            // in each stage. Without a peer there is nothing to answer.
            if (peer && peer->events().find("input(me") != std::string::npos)
                peer->act(inStage(peer->action<UserShotReadyAction>(peersInputs[stage()]++)));
            return condition();
        });
    }
    void waitForTurnOf(Player (*who)()) {
        // The results end the wait as well, so that a match that is over does not cost the full
        // 100 seconds. The caller may therefore come back without an open turn.
        waitFor("a turn begins", 100, [&] { return isOpenFor(who()) || showsResults(); });
    }
    // The stage is the one the peer was last told of: 0 for the racks and 1 for the tie-break.
    int stage() { return peer->last<H2HStageStartedEvent>().stageIndex; }
    template<class Action>
    Action inStage(Action action) {
        action.stageIndex = stage();
        return action;
    }

    void playPeer(int tour = 1) {
        enterWithPeer(TourType::fastbreak, tour);
        waitForTurnOf(me);
    }
    // Comes back as soon as the turn is closed, while the balls are still rolling. Whoever reads
    // scores or positions next has to call waitForStillBalls first.
    void shoot() {
        waitForTurnOf(me);
        await(SelfPlay::playEasiestShot().toPromise());
        waitFor("the balls roll", 10, [] { return !isOpenFor(me()); });
    }
    void waitForStillBalls() {
        waitFor("the balls lie still", 40, [] { return !driver().isShotInPlay(); });
    }

    // Works out a shot of the opponent without sending it, so that a test can change it, hold it
    // back or send it during a cut. Without a given shot the table's AI picks his easiest pot. The
    // shot is simulated on his balls as they lie here, judged by the rules, and packed with the
    // state before it, its impulse, its duration and the table it leaves. His turn must be open
    // when this is called.
    H2HUserShotTakenAction peersShot(ShotPtr shot = nullptr) {
        waitForTurnOf(him);
        if (!shot) shot = await(match().aiManager->easiestPot(him()).toPromise());
        const FImpulse impulse = him()->cueStickController->getImpulse(*shot);
        PhysicsManager& physics = *match().physicsManager;
        // Taken before the simulation, because the receiver replays the shot from these positions.
        const auto before = physics.syncAndGetBallsMechanicalState(him()->allBalls());
        ShotSimResults results =
            *await(physics.simulate(him()->allBalls(), impulse, shot->cueBallPosition, him(), false, {}).toPromise())
                 .results;
        // The simulation returns its own players. The one who shot is picked out first, as he goes
        // into the end state below with his result.
        results.shotPlayer = RuzuDuzuGameManager::getShotPlayer(results.players, *him());
        const SimultaneousH2HSimResults judged = SimultaneousH2HGameLogicProcessor().processSimResults(results);

        auto action = inStage(peer->action<H2HUserShotTakenAction>(him()->shotIndex()));
        action.result = judged.shotResults;
        action.fastbreakShotInfo = judged.fastbreakShotInfo;
        action.shotData = {before, impulse};
        // The last result carries the time at which the shot was over.
        action.shotSettleTime = static_cast<double>(results.shotResults.back()->timeElapsed);
        SimultaneousH2HEndState endState;
        endState.ballsState = results.ballsStateAfterShot;
        endState.player = std::static_pointer_cast<SimultaneousH2HPoolPlayer>(results.shotPlayer);
        action.endState = endState;
        return action;
    }
    void peerShoots(const H2HUserShotTakenAction& shot) {
        // The server's acceptance is part of the check: a refused shot fails here and not in a
        // later wait.
        ASSERT_TRUE(peer->act(shot));
        waitFor("his turn ends", 10, [] { return !isOpenFor(him()); });
    }
    void letTimeRunOut(Player (*who)()) {
        waitForTurnOf(who);
        // The own clock is ended directly on the table. The opponent instead sends a shot without
        // result or shot data, which stands for a turn in which he did not play.
        if (who()->isLocalPlayer()) return match().endPlayersTimer(me());
        peerShoots(inStage(peer->action<H2HUserShotTakenAction>(him()->shotIndex())));
    }
    // The server has closed the turn when the shot arrives: it is taken back.
    void shootTooLate(const std::function<void()>& strike) {
        waitForTurnOf(me);
        const int points = me()->totalScore(), index = me()->shotIndex();
        const Vec3 ball = me()->cueball()->position();
        // This empty shot for the current index is what closes the turn on the server.
        const auto timeOut = std::make_shared<H2HUserShotTakenAction>(me()->userId, peer->info.id, 0, index);
        // The delay has to be set before sending. During these 4 seconds the client does not know
        // that its turn is closed and lets the player strike.
        server.delay(Duration::fromSeconds(4));
        service<H2HServiceApi>().sendShotTakenAction(timeOut, *me()).done();
        strike();
        server.delay({});
        waitFor("the next turn", 30, [&] { return me()->shotIndex() > index; });
        // Just the 2 points for the lost turn remain. Whatever the late shot scored is gone, and
        // the cue ball is back on the exact spot where it lay.
        EXPECT_EQ(me()->totalScore(), points + 2);
        EXPECT_EQ(me()->cueball()->position(), ball);
    }
    void stopOnMine() {
        waitForTurnOf(me);
        const std::size_t balls = me()->allBalls().size();
        // The origin of the trap is raised by the ball's radius to give the centre of a ball lying
        // on it. The cue ball is set 0.05 beside that point and then tapped gently towards it, so
        // that it comes to rest there.
        const Vec3 mine = me()->traps.at(0).pointOfOrigin + Vec3::up() * me()->cueball()->radius;
        me()->cueball()->setPosition(mine - Vec3::right() * 0.05f);
        me()->cueball()->syncSceneTransform();
        ShotInfo tap(me(), me()->cueball()->position(), mine, ShotType::Straight);
        tap.setShotImpulse(0.03f, true);
        me()->cueStickController->playShot(me()->cueStickController->getImpulse(tap));
        // A sprung mine adds a ball to the player's own, so the grown count is the sign that it
        // worked.
        waitFor("the mine brings a ball", 6, [&] { return me()->allBalls().size() > balls; });
    }
    void playToTheEnd() {
        for (int turns = 0; !showsResults(); ++turns) {
            // The limit keeps a match that does not come to an end from running for ever.
            ASSERT_LT(turns, 100);
            waitFor("somebody's turn", 200,
                    [&] { return isOpenFor(me()) || (peer && isOpenFor(him())) || showsResults(); });
            if (isOpenFor(me())) shoot();
            // Not an else: both play at the same time, so his turn may be open along with the own
            // one or may have opened during the own shot.
            if (peer && isOpenFor(him())) peerShoots(peersShot());
        }
        waitForView(TemplatePaths::MatchResultsScreen);
    }
    // Nobody clears the table.
    void tie() {
        // Both lose every turn to the clock and collect the same penalties, so the totals are
        // equal when the shots are used up.
        for (int shot = 0; shot < me()->maxShotsAllowed; ++shot)
            for (const auto who : {me, him}) letTimeRunOut(who);
    }

    // The HUD's cards, the players on this table and the server's rows.
    void expectCardsAgree() {
        for (const MatchLeaderboardEntry& row : driver().getMatchSession()->matchCompleteEvent()->results) {
            const bool isOwn = row.userId == player.id;
            // Entry 0 is the stage with the racks. The cards show its points even when a tie-break
            // decided the match.
            const auto counted = static_cast<int>(row.fastbreakStageResults.at(0).score);
            EXPECT_EQ((isOwn ? me() : him())->totalScore(), counted) << "own: " << isOwn;
            EXPECT_EQ((isOwn ? hud().playersScoreCard : hud().opponentsScoreCard)->totalScore(), counted);
            const Object& results = findView(TemplatePaths::MatchResultsScreen)->object();
            const Object& card = *results.findChild(isOwn ? "Safe/Stage/Cards/Player" : "Safe/Stage/Cards/Opponent");
            EXPECT_EQ(card.getComponent<SimultaneousScoreCardWidget>()->totalScore(), counted);
        }
    }
    int halvesOfPurse() {
        const H2HMatchSession& session = *driver().getMatchSession();
        // Counted in halves so that a tie can be paid in whole numbers: 2 for a win, 1 for a tie,
        // 0 for a defeat.
        return session.didMatchEndInTie() ? 1 : session.didLocalUserWinMatch() ? 2 : 0;
    }
    void forfeitByPeer() {
        // The last shot has to be settled first, otherwise the cards would be compared while
        // points are still to come.
        waitForStillBalls();
        peer->act(peer->action<UserForfeitMatchAction>());
        waitForView(TemplatePaths::MatchResultsScreen);
    }

    // The next shot index for the peer's ready action, counted separately for each stage.
    std::array<int, 2> peersInputs{};  // by stage
    using DuelTest::cutFor20Seconds, DuelTest::headless, DuelTest::peer, DuelTest::reload, DuelTest::server,
        DuelTest::waitToSee;
};

TEST_F(FastBreakOnline, IsPlayedAgainstAComputerFromTheToursCardBackToTheTours) {
    boot("veteran");
    openScreen(TemplatePaths::TourSelectionScreen,
               TourSelectLoadData{TourType::fastbreak, currentGameData()->h2hConfigs.at(TourType::fastbreak).at(12)});
    waitForView(TemplatePaths::TourSelectionScreen);
    const std::int64_t before = coins();
    waitAndPress("Play");
    waitForView(TemplatePaths::FastBreakRules);
    EXPECT_TRUE(sees("+2 for a ball in a closed pocket."));
    waitAndPress("Let’s play");
    waitForView(TemplatePaths::EquipmentSelectModal);
    waitAndPress("Enter");
    ASSERT_TRUE(waitToSee("Playing on", 3600));
    ASSERT_TRUE(waitToSee("Ready", 3600));
    pictureAfter(0.4f, "fastbreak-ready");
    waitForTurnOf(me);
    pictureAfter(1, "fastbreak-first-turn");
    shoot();
    EXPECT_TRUE(waitToSee("Shot"));
    pictureAfter(0.3f, "fastbreak-penalty");
    playToTheEnd();
    pictureAfter(4, "fastbreak-results");
    EXPECT_EQ(halvesOfPurse() == 2, me()->isWinner);
    // The entry is paid after the coins were noted. With 25000 for each half of the purse, a win
    // leaves +25000, a tie 0 and a defeat -25000 against that amount.
    EXPECT_GE(coins(), before + (halvesOfPurse() - 1) * 25000);  // the table's bonuses come on top
    // The server must have dropped the active match, or the client would be offered to resume a
    // finished one.
    EXPECT_EQ(server.user(player.id).h2hUserData->activeMatch, std::nullopt);
    leaveResults();
    EXPECT_TRUE(waitToSee("Clear 6 balls"));
}

// MATCHES=36 makes it the long run, through all tours. It begins with two mines.
TEST_F(FastBreakOnline, TheTableAndTheServerAgreeOnTheWinner) {
    const char* const wanted = std::getenv("MATCHES");
    // Enough coins for the entries of a long run, however many matches are lost.
    boot("veteran", [](User& user) { user.globalProgress->virtualCoins = 1'000'000'000; });
    for (int played = 0; played < (wanted ? std::atoi(wanted) : 1); ++played) {
        // The first match is on tour 1 + 9 % 12 = 10, then come 11, 12 and 1 + 12 % 12 = 1, so 36
        // matches pass through the twelve tours three times.
        enter(TourType::fastbreak, 1 + (9 + played) % 12);
        playToTheEnd();
        // The left side is the server's verdict, the right side that of the table.
        EXPECT_EQ(halvesOfPurse(), me()->isWinner ? 2 : him()->isWinner ? 0 : 1);
        if (wanted)
            std::printf("%d : %d with %zu and %zu balls%s\n", me()->totalScore(), him()->totalScore(),
                        me()->allBalls().size(), him()->allBalls().size(), me()->inTieBreak ? ", tie-break" : "");
        leaveResults();
    }
    for (const Headless::Line& line : headless.log())
        EXPECT_THAT(line.text, testing::Not(testing::ContainsRegex("doesn't think|Some thing wrong|Ignored a")));
}

TEST_F(FastBreakOnline, IsPlayedAgainstAPersonWhoseCueAndBallsAreSeen) {
    boot();
    const std::int64_t before = coins();
    playPeer();
    const auto cue = std::make_shared<CueControl>();
    cue->cuePivotRotation = lookRotation(Vec3{0, 0, 1});
    cue->cueStickShotPoint = him()->cueball()->position() - Vec3{0, 0, 0.035f};
    MatchPlayerStateUpdateMessage aim;
    aim.matchId = peer->info.id;
    aim.update.setUpdatedState(H2HPlayerStateUpdate{0, {}, {}, cue});
    peer->send("match", aim);
    headless.run(2);
    EXPECT_LT(angle(him()->cueStickController->cuePivot->forward(), Vec3{0, 0, 1}), 1);
    // Empties the peer's list, so that what is read after the aiming comes from the aiming alone.
    peer->events();
    me()->aimTowardsDir({0, 0, -1});
    headless.run(1);
    EXPECT_EQ(peer->events(), "aim");

    const H2HUserShotTakenAction shot = peersShot();
    peerShoots(shot);
    waitForStillBalls();
    EXPECT_FALSE(sees("Shot")) << "only the own penalties fly";
    const auto endState = shot.endState.decode();
    // The client replays the shot by itself, yet the balls must lie exactly where the end state
    // puts them. Ball 0 and pocketed balls are left out.
    for (const BallMechanicalData& ball : endState->ballsState)
        if (ball.id != 0 && !ball.isInPocket())
            EXPECT_EQ(him()->allBalls().at(ball.id)->position(), ball.position.to<Vec3>());
    playToTheEnd();
    expectCardsAgree();
    expectPaid(before, halvesOfPurse());
}

TEST_F(FastBreakOnline, AShotAfterTheEndLeavesTheScoreAsCounted) {
    boot();
    playPeer();
    // The cut comes first so that the client does not hear of the forfeit and plays on. Its shot
    // counts on its own card, but the server had ended the match before it, so the score falls
    // back to 0 once the connection returns.
    server.cut(TestServer::Cut::silent);
    peer->act(peer->action<UserForfeitMatchAction>());
    shoot();
    waitForStillBalls();
    ASSERT_GT(hud().playersScoreCard->totalScore(), 0);
    cutFor20Seconds();
    waitSeconds("the results", 60, showsResults);
    EXPECT_EQ(hud().playersScoreCard->totalScore(), 0);
}

TEST_F(FastBreakOnline, AGlimpseEndsWithAPauseButWatchingForGoodDoesNot) {
    boot("veteran");
    playPeer(7);
    peerShoots(peersShot());
    EXPECT_TRUE(waitToSee("how your opponent is doing"));
    pictureAfter(0.5f, "fastbreak-watch-tip");
    // Queued before he starts watching, to see that it is held back as long as he is at the table.
    UINotificationManager::instance()->addGuildPointsNotification(5);
    const auto pauseAndResume = [this] {
        for (const bool paused : {true, false}) headless.application.pause(paused);
        headless.run(1);
    };
    waitAndPress("Watch");
    pictureAfter(1, "fastbreak-glimpse");
    EXPECT_FALSE(sees("Points for your club")) << "it waits until he has left the table";
    EXPECT_TRUE(seesOpponentsBalls());
    EXPECT_THAT(server.user(player.id).clientSettings->shownToolTips, testing::Contains("manual-watch-mode"));
    pauseAndResume();
    EXPECT_FALSE(seesOpponentsBalls());

    while (!me()->reachedMaxShotLimit()) letTimeRunOut(me);
    pictureAfter(3, "fastbreak-watching");
    pauseAndResume();
    // With his own shots used up, nothing is left for him to return to, so the pause that ended
    // the glimpse above must not end this view.
    EXPECT_TRUE(seesOpponentsBalls());
    EXPECT_TRUE(sees("Watching"));
    EXPECT_FALSE(sees("Reconnecting"));
}

TEST_F(FastBreakOnline, ATieLeadsToTheTieBreakWhichSurvivesARestart) {
    boot();
    const std::int64_t before = coins();
    playPeer();
    tie();
    ASSERT_TRUE(waitToSee(":09", 900));
    pictureAfter(1, "fastbreak-tie");
    ASSERT_TRUE(waitToSee(":00", 660));
    waitFor("the second stage", 1, [this] { return stage() == 1; });
    ASSERT_TRUE(peer->act(inStage(peer->action<H2HUserStageReadyAction>())));
    waitForTurnOf(him);
    pictureAfter(1, "fastbreak-tie-break");

    // Over a side cushion. On his own table he has the lane that is the local player's here.
    const Vec3 start = him()->cueball()->position();
    const auto hard = std::make_shared<ShotInfo>(him(), start, start + Vec3{1, 0, 0.3f}, ShotType::Straight);
    hard->setShotImpulse(0.35f, true);
    H2HUserShotTakenAction shot = peersShot(hard);
    const auto endState = shot.endState.decode<SimultaneousH2HEndState>();
    // Noted before the mirroring below, since this is where the ball has to end on the client's
    // table.
    const Vec3 end = endState->ballsState.front().position.to<Vec3>();
    // The two lanes mirror each other along z, so what his client reports has the opposite sign:
    // an impulse with z = 0.1 here is sent as -0.1. The impulse, the point it acts on and the
    // ball's places before and after the shot have to be turned together.
    shot.shotData->fImpulse.impulse.z = -shot.shotData->fImpulse.impulse.z;
    for (FVector3* const place : {&shot.shotData->fImpulse.point, &shot.shotData->ballsMechStateBeforeShot[0].position,
                                  &endState->player->allBallsMechanicalData[0].position})
        place->z = -place->z;
    endState->player->tieBreakTargetPosition = me()->tieBreakTargetPosition;
    // The decoded state is a copy, so it must be set again for the changes to be sent.
    shot.endState = *endState;
    peerShoots(shot);
    waitForStillBalls();
    EXPECT_LT(distance(him()->cueball()->position(), end), 0.001f);
    // After the restart the ball's place has to come from the recorded shot, mirrored back into
    // his lane.
    reload();
    waitForTurnOf(me);
    EXPECT_LT(distance(him()->cueball()->position(), end), 0.001f);

    shoot();
    waitForStillBalls();
    picture("fastbreak-tie-break-played");
    waitForView(TemplatePaths::MatchResultsScreen);
    pictureAfter(4, "fastbreak-results-tie-break");
    ASSERT_TRUE(me()->tieBreakShotResult->isValid());
    // A tie-break is won by the smaller distance to the target; the peer's is the one judged along
    // with his shot.
    const bool isNearer =
        me()->tieBreakShotResult->distanceToTarget < shot.fastbreakShotInfo->tieBreakerDistance.value();
    EXPECT_TRUE(sees(isNearer ? "Victory" : "Defeat"));
    EXPECT_TRUE(sees(me()->finalTieBreakDistance));
    expectCardsAgree();
    expectPaid(before, isNearer ? 2 : 0);
}

TEST_F(FastBreakOnline, ATieBreakTellsAMissFromATurnThatRanOut) {
    boot();
    playPeer();
    tie();
    EXPECT_TRUE(waitToSee("Nobody cleared the table"));
    waitFor("the second stage", 20, [this] { return stage() == 1; });
    ASSERT_TRUE(peer->act(inStage(peer->action<H2HUserStageReadyAction>())));
    waitForTurnOf(him);
    const Vec3 start = him()->cueball()->position();
    const auto soft = std::make_shared<ShotInfo>(him(), start, start + Vec3::right(), ShotType::Straight);
    // Too weak to reach the cushion, so the shot is played but does not count. The own turn then
    // passes without any shot, and the results have to word the two cases differently.
    soft->setShotImpulse(0.05f, true);
    peerShoots(peersShot(soft));
    letTimeRunOut(me);
    picture("fastbreak-tie-break-missed");
    waitForView(TemplatePaths::MatchResultsScreen);
    pictureAfter(4, "fastbreak-results-missed");
    EXPECT_TRUE(sees("Missed the cushion"));
    EXPECT_TRUE(sees("No shot"));
}

TEST_F(FastBreakOnline, ABeginnerIsToldTheRulesUntilHeBreaks) {
    boot();
    // Set before the match begins, because the tips are for players who have not finished the
    // tutorial.
    editableClientSettings().isTutorialFinished = false;
    editableClientSettings().perspectiveState = CamMode::TwoD;
    playPeer();
    ASSERT_TRUE(waitToSee("the lower total wins"));
    pictureAfter(0.5f, "fastbreak-tips-rules");
    EXPECT_TRUE(sees("before your clock"));
    shoot();
    ASSERT_TRUE(waitToSee("Your opponent’s", 1200));
    pictureAfter(0.5f, "fastbreak-tips-balls");
    EXPECT_FALSE(sees("the lower total wins"));
}

TEST_F(FastBreakOnline, FastPlayCostsNothingAndLeadsBackToItsRacks) {
    boot("veteran");
    const std::int64_t before = coins();
    openScreen(TemplatePaths::ModeSelectScreen);
    waitAndPress("FastPlay");
    waitForView(TemplatePaths::FastPlayModeSelectScreen);
    pictureAfter(1, "fastplay-racks");
    waitAndPress("Play");
    waitForTurnOf(me);
    EXPECT_EQ(me()->targetBalls().size(), 3u);
    // The first turn is given away to see the message for it; the remaining ones are played
    // normally.
    letTimeRunOut(me);
    EXPECT_TRUE(waitToSee("You ran out of time"));
    for (int turns = 0; !match().gameIsComplete; ++turns) {
        ASSERT_LT(turns, 20);
        waitFor("a turn", 400, [] { return isOpenFor(me()) || match().gameIsComplete; });
        if (isOpenFor(me())) shoot();
    }
    EXPECT_TRUE(waitToSee(me()->isWinner ? "Victory" : him()->isWinner ? "Defeat" : "Draw"));
    pictureAfter(1, "fastplay-end");
    waitForView(TemplatePaths::FastPlayModeSelectScreen);
    EXPECT_EQ(coins(), before);
}

// ---- misfortunes ----

struct Misfortune {
    const char* name;
    std::function<void(FastBreakOnline&)> strikes;
    friend void PrintTo(const Misfortune& misfortune, std::ostream* out) { *out << misfortune.name; }
};

using Table = FastBreakOnline;

// Nobody acts here: the turn is left to its real clock, unlike in letTimeRunOut, and must cost
// exactly 2 points.
void expectClockToCostTwo(Table& m, Player (*who)()) {
    m.waitForTurnOf(who);
    const int points = who()->totalScore(), shot = who()->shotNumber;
    m.waitFor("the next turn", 100, [&] { return who()->shotNumber > shot; });
    EXPECT_EQ(who()->totalScore(), points + 2);
}

const Misfortune misfortunes[] = {
    {"TheOwnClockRunsOut", [](Table& m) { expectClockToCostTwo(m, Table::me); }},
    {"TheOpponentsClockRunsOut", [](Table& m) { expectClockToCostTwo(m, Table::him); }},
    {"BothShootDuringACut",
     [](Table& m) {
         // Worked out while the connection stands. His shot then reaches the server during the
         // silence and the own one is played without an answer, so both have to be sorted out when
         // the connection is back.
         const H2HUserShotTakenAction shot = m.peersShot();
         m.waitForTurnOf(Table::me);
         m.server.cut(TestServer::Cut::silent);
         EXPECT_TRUE(m.peer->act(shot));
         m.shoot();
         m.cutFor20Seconds();
     }},
    {"Delay", [](Table& m) { m.server.delay(Duration::fromSeconds(0.3)); }},
    {"RestartAfterTurnsThatRanOut",
     [](Table& m) {
         for (const auto who : {Table::me, Table::him}) m.letTimeRunOut(who);
         m.waitForTurnOf(Table::me);
         // The values are copied into the tuple, so those noted before the reload outlive the old
         // table.
         const auto standing = [] {
             return std::tuple(Table::hud().playersScoreCard->totalScore(),
                               Table::hud().opponentsScoreCard->totalScore(), Table::me()->shotNumber,
                               Table::me()->targetBalls().back()->position(),
                               Table::him()->targetBalls().back()->position());
         };
         const auto before = standing();
         m.reload();
         m.waitForTurnOf(Table::me);
         EXPECT_EQ(standing(), before);
     }},
    {"TheOpponentShootsDuringARestart",
     [](Table& m) {
         // The shot is worked out on the client's table, so this has to happen before the reload.
         // It is sent right after it, before any turn is awaited.
         const H2HUserShotTakenAction shot = m.peersShot();
         m.reload();
         EXPECT_TRUE(m.peer->act(shot));
     }},
    {"AShotThatSpringsAMineComesTooLate",
     [](Table& m) {
         const std::size_t balls = Table::me()->allBalls().size();
         // The ball that the late shot brought has to vanish with it. The mine must then work
         // again, and this time its ball has to survive a restart: the count ends at one more than
         // at the start.
         m.shootTooLate([&] { m.stopOnMine(); });
         EXPECT_EQ(Table::me()->allBalls().size(), balls);
         m.stopOnMine();
         m.waitForStillBalls();
         m.reload();
         m.waitForTurnOf(Table::me);
         EXPECT_EQ(Table::me()->allBalls().size(), balls + 1);
     }},
    {"TheOpponentIsAwayForAWhile",
     [](Table& m) {
         m.waitForTurnOf(Table::me);
         m.peer->cut();
         // Taken out of the fixture so that waitFor does not try to answer through a closed
         // connection. It is put back before it resumes.
         std::optional<MatchPeer> away = std::exchange(m.peer, std::nullopt);
         m.shoot();
         EXPECT_TRUE(m.waitToSee("Waiting for your opponent"));
         m.peer = std::move(away);
         m.peer->resume();
     }},
    {"AReportedTableIsAnothersOrWild",
     [](Table& m) {
         // The first round reports a table under the local player's id, the second one with a ball
         // 700 that does not exist. Both claim 50 points for shot 1, so a sum below 50 shows that
         // the reported score was not taken over.
         for (const bool isAnothers : {true, false}) {
             H2HUserShotTakenAction shot = m.peersShot();
             const auto endState = shot.endState.decode<SimultaneousH2HEndState>();
             if (isAnothers) endState->player->userId = Table::me()->userId;
             if (!isAnothers) endState->player->allBallsMechanicalData.emplace_back().id = 700;
             endState->player->resultPerShot.at(1).totalPenaltyThisShot = 50;
             shot.endState = *endState;
             shot.shotSettleTime = 0;  // so that it is skipped to that end
             shot.result = H2HShotResult::CONTINUE_TURN;
             m.peerShoots(shot);
             m.waitForTurnOf(Table::him);
             EXPECT_LT(Table::me()->totalScore() + Table::him()->totalScore(), 50);
         }
     }},
};

class FastBreakMisfortunes : public FastBreakOnline, public testing::WithParamInterface<Misfortune> {};

// Each misfortune strikes after one normal shot from both sides and is followed by another, which
// shows that the match goes on. Tour 10 is chosen because it begins with mines, which one of the
// cases needs. The peer's forfeit then ends the match early, and all score cards must agree with
// the server's rows.
TEST_P(FastBreakMisfortunes, LeaveScoreCardsThatAgree) {
    boot("veteran");
    playPeer(10);
    peerShoots(peersShot());
    shoot();
    waitForStillBalls();

    GetParam().strikes(*this);

    shoot();
    peerShoots(peersShot());
    forfeitByPeer();
    expectCardsAgree();
}

INSTANTIATE_TEST_SUITE_P(FastBreakOnline, FastBreakMisfortunes, testing::ValuesIn(misfortunes),
                         [](const auto& each) { return each.param.name; });

}  // namespace
