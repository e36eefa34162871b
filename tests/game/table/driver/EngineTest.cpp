// What the table's driver does between and during shots.
#include "engine/input/Input.h"
#include "game/table/driver/PlayerStateObserver.h"
#include "game/table/physics/AimState.h"
#include "game/table/shot/InputOutput.h"
#include "tests/game/table/driver/TableMatch.h"

TEST_F(TableMatch, APocketIsCalledByAFinger) {
    setUp("table/Engine8Ball", "match-1");
    startTurn();
    playBreak();
    startTurn();
    frames(60);
    // Touch and release get a frame each, so that both are noticed. The screen position is worked
    // out anew for every tap, as the camera may have moved.
    const auto tap = [&](int pocketId) {
        gameInput().touch(1, xy(InputOutput::WorldToScreenPoint(engine->getPocket(pocketId)->pocketCenter())));
        frames();
        gameInput().releaseTouch(1);
        frames();
    };
    const Promise<int> called = engine->enableCallPocketVisuals();
    tap(4);
    ASSERT_EQ(called.state(), PromiseState::resolved);
    EXPECT_EQ(called.value(), 4);
    // A promise settles only once, so a later tap on another pocket can't change the call.
    tap(2);
    EXPECT_EQ(called.value(), 4);
}

TEST_F(TableMatch, HybridViewStaysAboveShortPots) {
    setUp("table/Engine8Ball", "match-1");
    startTurn();
    playBreak();  // else the view always changes
    // Clears the table by putting every ball on one far spot, the cue ball too; its place in a
    // shot comes from the AimState. Only ball 1 is then put back as the target.
    for (const auto& ball : engine->poolBalls) ball->setPosition({-1, 0.035f, 0});
    const Vec3 cueBall{0.6f, 0.035f, 0.3f}, target{0.8f, 0.035f, 0.38f};
    const Vec3 pocket = normalize(engine->getPocket(2)->target() - target);
    engine->getBallById(1)->setPosition(target);
    const Vec3 ahead = normalize(target - cueBall);
    // The second and third rows each change one thing in the short pot, which covers about 0.22
    // from ball to ball: the target's way is reversed, or the force falls from 0.6 to 0.4. The
    // last two have full force and no target, and differ only in place and direction.
    const struct {
        const char* name;
        Vec3 from, ahead;
        std::optional<Vec3> target;
        Vec3 targetsWay;
        float force;
        bool toggles;
    } shots[] = {{"a short pot", cueBall, ahead, target, pocket, 0.6f, false},
                 {"not towards a pocket", cueBall, ahead, target, -pocket, 0.6f, true},
                 {"too soft", cueBall, ahead, target, pocket, 0.4f, true},
                 {"full power", cueBall, ahead, {}, {}, 1, false},
                 {"into the open", {-0.7f, 0.035f, 0}, {1, 0, 0}, {}, {}, 1, true}};
    for (const auto& shot : shots) {
        const auto aim = std::make_shared<AimState>();
        aim->cueBallPosition = shot.from;
        aim->cueBallHitDirection = shot.ahead;
        aim->targetBallPosition = shot.target;
        aim->targetBallDirection = shot.targetsWay;
        aim->forceApplied = shot.force;
        // The question is answered from this stored aim, so no shot has to be played.
        RuzuDuzuPlayer::currentPlayer()->cueStickController->aimStateBeforeShot = aim;
        EXPECT_EQ(engine->shouldToggleViewOnStartOfShotInHybridMode(), shot.toggles) << shot.name;
    }
}

TEST_F(TableMatch, APocketedBallReturnsToAFreePlace) {
    setUp("table/Engine8Ball", "match-1");
    PoolBall& ball = *engine->getBallById(3);
    // The place asked for is occupied by ball 8, so reactivateBall has to look for another one
    // nearby.
    const Vec3 taken = engine->getBallById(8)->position();
    ball.setInPocketState(true, 2);
    ball.setPosition({0, -100, 0});
    ASSERT_TRUE(engine->reactivateBall(ball, engine->physicsManager->clothSpace(), taken));
    EXPECT_FALSE(ball.inPocket());
    EXPECT_TRUE(ball.inSpace());
    // Balls touch at a distance of 0.07; the limit lies slightly below it to allow for rounding.
    for (const auto& other : engine->poolBalls)
        if (other != &ball) EXPECT_GE(distance(other->position(), ball.position()), 0.0699f) << other->id;
    // The simulation's fixed-point place and the visible one must agree, or the next shot would
    // start from somewhere else.
    EXPECT_EQ(ball.fPosition().to<Vec3>(), ball.position());
    // Pockets are numbered from 0 to 5; an id on either side of that gives null.
    EXPECT_EQ(engine->getPocket(-1), nullptr);
    EXPECT_EQ(engine->getPocket(6), nullptr);
}

TEST_F(TableMatch, AShotCanBeTakenBack) {
    setUp("table/Engine8Ball", "match-1");
    startTurn();
    // As text the whole state is compared at once, so a difference in a single ball is noticed.
    const auto balls = [&] { return toJson(engine->physicsManager->getCurrentMechanicalStateOfBalls()); };
    const std::string before = balls();
    playBreak();
    // Without this the test would also pass if the break had moved nothing.
    EXPECT_NE(balls(), before);
    engine->resetBallsToLastState();
    EXPECT_EQ(balls(), before);
}

TEST(CueState, OnlyChangesAreSent) {
    PlayerStateObserver::CueState sent;
    // A fresh state already equals the default one, so there is nothing to send.
    EXPECT_FALSE(sent.updateStateIfChanged({}));
    // Each entry differs from the default in one field, so every field has to take part in the
    // comparison, and small steps such as 0.001 count.
    PlayerStateObserver::CueState changes[4];
    changes[0].cuePivotRotation = angleAxis(1, Vec3::up());
    changes[1].cueUISliderValue = 0.1f;
    changes[2].cueStickShotPoint.y = 0.001f;
    changes[3].cueSliderAngle = 0.5f;
    for (const auto& change : changes) {
        EXPECT_TRUE(sent.updateStateIfChanged(change));
        // The same state again is no change, which shows that the call before has stored it.
        EXPECT_FALSE(sent.updateStateIfChanged(change));
    }
}
