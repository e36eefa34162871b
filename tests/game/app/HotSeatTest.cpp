/*
 * Plays whole matches at the offline table without a window, through the same swipes, taps and
 * keys that a person would use. The fixture opens a table and waits until a rack is ready and its
 * first turn has begun; from then on a counter fed by the match's turn event tells the tests how
 * far play has come. A test shoots, runs the simulated time on, and then looks at the balls, the
 * texts on screen or whose turn it is. When a new table or rack replaces the old one, waitForRack
 * must be called again before the fixture's match is used.
 */
#include "engine/app/Application.h"
#include "engine/base/Random.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "game/app/GameByItself.h"
#include "game/app/GameTypes.h"
#include "game/app/OfflineTable.h"
#include "game/core/events/EventBusRef.h"
#include "game/online/models/BotLadder.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/BallMeshController.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/CueStickAnimator.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"
#include "game/table/shot/SpinButtonController.h"
#include "tests/support/ScreenTest.h"

// Two people share the screen unless the constructor is told to add a computer player. Its helpers
// act on the player whose turn it is.
class HotSeatTest : public ScreenTest {
protected:
    static void SetUpTestSuite() { registerGameTypes(); }

    explicit HotSeatTest(bool isAgainstComputer = false) : ScreenTest({.workers = WorkerMode::immediate}) {
        Screen::setResolution(540, 960, false);
        const auto computer = std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(1));
        TestModeConfig config = casualGame(TourType::eightball, isAgainstComputer ? computer : nullptr);
        config.matchId = "test-0";
        config.playFlyBy = false;
        playRacksAtOfflineTable(config).forget();
        waitForRack();
    }

    // Waits for a controller other than the one in match, which is null at first. In a second call
    // the finished match may still be the running one, and the comparison keeps it from being
    // taken for the new rack.
    void waitForRack() {
        const auto running = [] { return PoolEngineManager::tavGameModeDriver<TestPoolGameModeController>(); };
        ASSERT_TRUE(headless.runUntil([&] { return running() && match != running() && running()->isReadyToShow(); }));
        match = running();
        // The counter must be attached before the rack announces its first turn, or the wait below
        // would run into its limit.
        match->onTurn.add(*match, [this] { ++turns; });
        waitForTurn(turns + 1);
    }
    // The number has to be met exactly: a counter already past it never matches and the wait
    // fails. A failed ASSERT leaves only this helper, and a test body that called it continues.
    void waitForTurn(int number) {
        ASSERT_TRUE(headless.runUntil([&] { return turns == number; }, 3600)) << "turn " << number;
        headless.run(1);
    }
    SyncH2HPoolEngineManagerAdapter& table() const { return *match->poolEngineManager(); }
    bool isShotRunning() const { return table().physicsManager->anyShotInProgress(); }
    static int shooter() { return RuzuDuzuPlayer::currentPlayer()->playerId; }

    // Power is the share of the slider's full pull, so 0.5 drags half of fullPullInPixels towards
    // lower y. No shot is forced: if the slider refuses the swipe, isShotRunning() stays false,
    // and several tests rely on that.
    void shoot(float power) {
        const Vec2 middle = screenPosition(static_cast<const RectTransform&>(cue().uiShotSlider()->transform()));
        swipe({middle, middle - Vec2{0, cue().uiShotSlider()->fullPullInPixels() * power}});
        headless.run(0.5f);
    }
    void tapPocket(int id) {
        // The height is set to 0 before projecting, so the tap lands where the pocket meets that
        // plane and not at the height of its transform. A swipe with one point is a tap.
        const Vec3 place = table().getPocket(id)->transform().position();
        swipe({xy(InputOutput::WorldToScreenPoint({place.x, 0, place.z}))});
    }

    // The cue ball, ball 1 of the shooter's group, and the black far from both; nothing else.
    void layBalls(Vec3 cueBall, Vec3 ball1) {
        for (const Ref<PoolBall>& ball : table().poolBalls) {
            // Balls 0, 1 and 8 are in play. Another one, say ball 5, is given pocket 4 and so
            // counts as potted, although its position is the same as the black's.
            const bool isOnTable = ball->id < 2 || ball->id == 8;
            const Vec3 place = ball->id == 0 ? cueBall : ball->id == 1 ? ball1 : Vec3{0, 0.035f, -0.4f};
            ball->setMechanicalData({.id = ball->id,
                                     .pocketId = isOnTable ? -1 : 4,
                                     .position = FVector3::from(place),
                                     .rotation = ball->fRotation(),
                                     .outOfTable = false});
        }
        // With both flags off, the shot to come is neither a placing of the cue ball nor a break.
        table().gameState()->cueBallInHand = false;
        table().gameState()->setInBreak(false);
        // The order counts: the balls lie first, then the pivot moves to the cue ball, then the
        // cue turns, and the preview is refreshed last. The extra 0.3 along z turns the aim away
        // from ball 1, by about 17 degrees in the straight case, which leaves aimBallInto
        // something to correct.
        cue().updateCuePivotPosition();
        cue().rotateCueStickTowards(ball1 - cueBall + Vec3{0, 0, 0.3f});
        cue().refreshShot();
        headless.run(0.1f);
    }
    // What a player does: the mouse goes around the cue ball, by whole pixels, until the line of ball 1 leads into the
    // pocket.
    void aimBallInto(int pocket) {
        const Vec3 center = table().cueBall()->position(), ball = table().getBallById(1)->position();
        const Vec3 way = table().getPocket(pocket)->target() - ball;
        // The cue ball's centre has to be here when the two touch: behind ball 1 as seen from the
        // pocket, by 0.07, twice the height of 0.035 at which layBalls sets the black.
        const Vec3 contact = ball - normalize(way) * 0.07f;
        Vec2 mouse = xy(InputOutput::WorldToScreenPoint(center + cue().cuePivot->forward() * 0.7f));
        gameInput().moveMouse(mouse);
        headless.frames();
        gameInput().pressMouse();
        headless.frames();
        for (int look = 0; look < 30; ++look) {
            const PreviewLineInfo& line = cue().shotPreviewer->previewLineInfo();
            // This is the angle between where ball 1 would go and where it should go. With no ball
            // on the line it is 180, which can't pass for a good aim.
            const float miss = line.targetBall() ? signedAngle(line.targetBallDirection, way, Vec3::up()) : 180;
            if (std::abs(miss) < 0.6f) break;
            // A small turn of the cue changes the direction of ball 1 by far more, and the other
            // way, so the miss is scaled down. At a distance of 0.83, a miss of 10 degrees asks
            // for a turn of about -0.84. While no ball is on the line, the cue simply turns
            // towards the contact point.
            const float turn = line.targetBall() ? -miss * 0.07f / distance(contact, center)
                                                 : signedAngle(cue().cuePivot->forward(), contact - center, Vec3::up());
            // Five pixels stand for one degree, so a turn of -0.84 moves the mouse by 4. A turn of
            // -0.08 rounds to 0 and still moves it by one pixel, otherwise the loop would stand
            // still short of its goal.
            const float pixels = std::round(-turn * 5);
            mouse.x -= pixels == 0 ? std::copysign(1.f, -turn) : pixels;
            gameInput().moveMouse(mouse);
            // The preview needs time to follow the mouse before it is read again. If 30 looks are
            // not enough, the last aim stands and the test's own check for the pot decides.
            headless.run(0.4f);
        }
        gameInput().releaseMouse();
        headless.frames(2);
    }
    // Looked up anew in each call, so it follows the turn. A reference kept across a change of
    // turn would still be the other player's cue.
    static NewCueStickController& cue() { return *RuzuDuzuPlayer::currentPlayer()->cueStickController; }

    Ref<TestPoolGameModeController> match;
    // Counts on through all racks of a test and is never set back, hence the waits for turns + 1.
    int turns = 0;
};

class AgainstTheComputer : public HotSeatTest {
protected:
    // The seed is set after the base constructor has waited for the rack, so what is drawn from
    // here on does not depend on how much was drawn before.
    AgainstTheComputer() : HotSeatTest(true) { sharedRandom().seed(1); }
};

TEST_F(AgainstTheComputer, ThePersonHasTheSliderInHisTurnsOnly) {
    shoot(1);
    ASSERT_TRUE(isShotRunning()) << "the break";
    waitForTurn(2);
    // Player 0 is the person. If he keeps the turn after the break, ending his time hands it to
    // the computer, so the next swipe falls in the computer's turn either way.
    if (shooter() == 0) {
        table().gameManager()->callOnEndTimer(true);
        waitForTurn(3);
    }
    shoot(1);
    // isShotRunning() doesn't tell whose shot it is, so this has to be asked before the computer
    // plays.
    EXPECT_FALSE(isShotRunning()) << "in the computer's turn";
    while (shooter() != 0 && !HasFailure()) waitForTurn(turns + 1);
    shoot(0.5f);
    EXPECT_TRUE(isShotRunning()) << "after the computer's turn";
}

TEST_F(HotSeatTest, TheGameMayReloadInTheMiddleOfAStroke) {
    shoot(1);
    headless.run(0.2f);
    // With all roots gone in mid-stroke, whatever still waits on the stroke finds its objects
    // destroyed. The test passes if the time that follows brings no failure.
    for (Object* const root : allRoots()) destroy(root);
    headless.run(2);
    EXPECT_THAT(headless.takeFailures(), testing::IsEmpty());
}

TEST_F(HotSeatTest, TheTableMayGoJustAsTheCueRetreats) {
    // The animation is left unawaited, so it is under way when the new table replaces the cue that
    // it moves.
    cue().cueStickAnimator->playPostShotAnimation(0.01f, 0).forget();
    TestModeConfig next = casualGame();
    next.playFlyBy = false;
    openOfflineTable(next).forget();
    waitForRack();
    EXPECT_THAT(headless.takeFailures(), testing::IsEmpty());
}

TEST_F(HotSeatTest, WhoFollowsTheLinesPots) {
    PoolCameraManager::instance()->setCamMode(CamMode::TwoD);
    const Vec3 pocket = table().getPocket(2)->target(), straight = normalize(Vec3{-1, 0, -0.25f});
    for (const auto& [what, toBall, cut] :
         {std::tuple("over the length of the table", 1.1f, 0.f), {"cut by 45 degrees", 0.5f, 45.f}}) {
        const Vec3 ball = pocket + straight * toBall;
        // The cue ball lies behind ball 1 on the line to the pocket, swung around ball 1 by the
        // cut. Straight, it is 0.9 from ball 1 and 2.0 from the pocket; with a cut of 45 it is 0.5
        // from ball 1.
        layBalls(ball + angleAxis(-cut, Vec3::up()) * straight * (cut == 0 ? 0.9f : 0.5f), ball);
        aimBallInto(2);
        shoot(0.5f);
        ASSERT_TRUE(headless.runUntil([&] { return !isShotRunning(); }, 3600));
        EXPECT_TRUE(table().getBallById(1)->inPocket()) << what << ", player " << shooter() + 1;
        // The next position must be laid in a turn that has begun, not while this shot is still
        // being judged.
        waitForTurn(turns + 1);
    }
}

TEST_F(HotSeatTest, AfterARackTheOtherPlayerBreaks) {
    ASSERT_EQ(shooter(), 0);
    // The player passed in is the one who is then announced as the winner: index 1 gives Player 2.
    table().gameManager()->forfeit(RuzuDuzuPlayer::players()[1]);
    EXPECT_TRUE(waitToSee("Player 2 wins!", 180));

    waitForRack();
    EXPECT_FALSE(sees("wins"));
    EXPECT_EQ(shooter(), 1);
    EXPECT_EQ(table().poolBalls.size(), 16u);
    // One marker for each pocket; a set left over from the first match would raise the count.
    EXPECT_EQ(findAll<CallPocketController>(true).size(), 6u) << "the markers of the last match are gone";
    shoot(1);
    EXPECT_TRUE(isShotRunning());
}

TEST_F(HotSeatTest, AfterAWeakBreakTheOtherPlayerBreaksANewRack) {
    const Vec3 tip = table().getBallById(1)->position();
    shoot(0.15f);
    ASSERT_TRUE(headless.runUntil([&] { return !isShotRunning(); }, 3600));
    // Ball 1 must have moved, otherwise finding it at the same place later would not prove that
    // the balls were racked again.
    ASSERT_NE(table().getBallById(1)->position(), tip);
    EXPECT_TRUE(waitToSee("Too weak a break", 240));
    waitForTurn(2);
    EXPECT_EQ(shooter(), 1);
    EXPECT_EQ(table().getBallById(1)->position(), tip);
    shoot(1);
    EXPECT_TRUE(isShotRunning());
}

TEST_F(HotSeatTest, TheBlackIsPlayedWhenItsPocketHasBeenTapped) {
    match->poolEngineManager()->gameState()->cueBallInHand = false;
    for (const int id : {0, 1}) {
        SCOPED_TRACE(id);
        RuzuDuzuPlayer::SetTurn(id);
        auto& player = dynamic_cast<AightRuzuDuzuPlayer&>(*RuzuDuzuPlayer::currentPlayer());
        player.setIsStripes(id == 1);
        // The flags are set before onBeginTurn, because it is the beginning of the turn that asks
        // for a pocket.
        player.isBlack = true;
        match->onBeginTurn(table().gameManager()->timer());
        headless.run(1);
        EXPECT_TRUE(sees("a pocket to call it"));
        shoot(0.5f);
        EXPECT_FALSE(isShotRunning());
        // The tap is near the middle of the 540 by 960 screen, away from the pockets, so it must
        // neither call one nor leave the view from above.
        swipe({{270, 500}});
        headless.run(1);
        EXPECT_TRUE(PoolCameraManager::instance()->isIn2DView()) << "all pockets stay in sight";

        tapPocket(3);
        headless.run(2);
        EXPECT_EQ(player.calledPocketId, 3);
        EXPECT_FALSE(sees("a pocket to call it"));
        EXPECT_FALSE(PoolCameraManager::instance()->isIn2DView());
        press("Change");
        headless.run(1);
        tapPocket(5);
        headless.run(2);
        EXPECT_EQ(player.calledPocketId, 5);
    }
    // Player 1 is still at the table with pocket 5 called, so the swipe that was refused before
    // now shoots.
    shoot(0.5f);
    EXPECT_TRUE(isShotRunning());
}

TEST_F(HotSeatTest, AShotGoesItsWayWhateverHappensToTheWindow) {
    std::shared_ptr<const ShotSimResults> computed;
    // Subscribed before the shot, since the result is announced while the shot is being made.
    EventBusRef::instance()->eventBus().subscribe<ShotSimulationCompleteEvent>(
        *match, [&](const ShotSimulationCompleteEvent& event) { computed = event.simulationResults; });
    shoot(0.8f);
    headless.focus(false);
    gameInput().loseFocus();
    Screen::setResolution(900, 700, false);
    headless.longFrame(3);
    headless.focus(true);
    ASSERT_TRUE(headless.runUntil([&] { return !isShotRunning(); }, 3600));
    ASSERT_TRUE(computed);
    // The balls must stop exactly where the simulation put them, not merely near. Potted balls are
    // left out, as their place on the table no longer matters.
    for (const BallMechanicalData& ball : computed->ballsStateAfterShot)
        if (!ball.isInPocket()) EXPECT_EQ(table().getBallById(ball.id)->position(), ball.position.to<Vec3>());
}

TEST_F(HotSeatTest, AnEquippedCueBallTakesThePlaceOfThePlainOne) {
    PoolBall& cueBall = *match->poolEngineManager()->cueBall();
    const auto wear = [&](const std::string& id) {
        EXPECT_TRUE(headless.runUntil(cueBall.updateMesh(id)));
        headless.frames();
        const bool hasOwn = cueBall.getComponentInChildren<BallMeshController>();
        // Exactly one of the two may be visible: the plain renderer is on just when the ball has
        // no mesh of its own.
        EXPECT_NE(cueBall.look->child(0)->getComponent<Renderer>()->enabled(), hasOwn);
        return hasOwn;
    };
    EXPECT_FALSE(wear("cueball_1"));
    EXPECT_TRUE(wear("cueball_2"));
    // An unknown id still completes. Coming after cueball_2, it also shows that the earlier mesh
    // is taken off and the plain ball returns.
    EXPECT_FALSE(wear("no such ball"));
}

TEST_F(HotSeatTest, EscapeAsksBeforeItLeaves) {
    gameInput().press(Key::Escape);
    gameInput().release(Key::Escape);
    headless.frames(3);
    EXPECT_FALSE(application().isQuitting());
    waitAndPress("Leave");
    headless.run(1);
    EXPECT_TRUE(application().isQuitting());
}

TEST_F(HotSeatTest, NoControlCoversAPocketSeenFromAbove) {
    PoolCameraManager::instance()->setCamMode(CamMode::TwoD);
    for (const auto& [width, height] : {std::pair(540, 960), {450, 975}, {720, 960}, {1280, 720}}) {
        Screen::setResolution(width, height, false);
        headless.run(1);
        findFirst<SpinButtonController>()->onShow();
        for (const char* const name : {"PowerSlider", "SpinButton", "Panel", "AngleButton", "View", "Pause"}) {
            const auto& control = static_cast<const RectTransform&>(find(name).transform());
            const float unit = findFirst<Canvas>()->scaleFactor();
            const Vec2 half = control.rect().size() / 2 * unit;
            const Vec2 middle = xy(control.toWorld().transformPoint(withZ(control.rect().center(), 0)));
            for (int id = 0; id < 6; ++id) {
                const Vec3 pocket = table().getPocket(id)->pocketCenter();
                const Vec2 place = xy(InputOutput::WorldToScreenPoint(pocket)), way = place - middle;
                // The pocket's size in pixels is measured by projecting a point 0.08 beside its
                // centre, so it follows each resolution.
                const float radius = distance(place, xy(InputOutput::WorldToScreenPoint(pocket + Vec3{0.08f, 0, 0})));
                // Being clear on one axis is enough. For a control 80 by 60 pixels and a radius of
                // 20, the pocket's centre must be more than 60 away in x or more than 50 in y.
                EXPECT_TRUE(std::abs(way.x) > half.x + radius || std::abs(way.y) > half.y + radius)
                    << name << " covers pocket " << id << " at " << width << " x " << height;
            }
        }
    }
}

// Each play has a fresh game with the same options. The check for a winner comes first, since two
// games that broke off alike would also give equal scores.
TEST(GameByItself, PlaysTheSameRackTwice) {
    registerGameTypes();
    for (const bool isNineBall : {false, true}) {
        const GameOptions options{.isNineBall = isNineBall, .seed = 3};
        const std::string score = GameByItself(options).play();
        EXPECT_THAT(score, testing::HasSubstr("won after"));
        EXPECT_EQ(GameByItself(options).play(), score);
    }
}
