// What the preview promises: to follow the finger at once, in order, and to recover.
#include "game/table/physics/GameLayers.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/SimBasedPreviewLine.h"
#include "game/table/shot/SimLineCache.h"
#include "game/table/shot/StandardPreviewLineTracer.h"
#include "tests/game/table/shot/HandTest.h"

namespace {

// Checks how preview requests are queued, cancelled and recovered, and whether the lines shown
// agree with the table. A request goes through ask to the current cue's ShotPreview, which
// simulates on workers and then names the ball that would be hit; aimedAt reads that answer. Tests
// hold the workers back to act while a preview is still running, then let them finish and run
// frames so that the outcome arrives. SimLineCache is tested by itself at the end, with paths made
// from formulas and no table.
class PreviewTest : public HandTest {
protected:
    // Seen from the cue ball, ball 1 lies at (0.9, 0.02) and ball 2 at (0.9, -0.3); these are the
    // directions that the tests ask for.
    void SetUp() override { start({onCloth(-0.5f, 0), onCloth(0.4f, 0.02f), onCloth(0.4f, -0.3f)}); }
    // The direction is meant from the cue ball and may have any length but zero. The shot point
    // lies one radius, 0.035, behind the ball's centre.
    Task<bool> ask(float x, float z) const {
        const Vec3 direction = normalize(Vec3{x, 0, z});
        return preview().queuePreviewShot(direction, engine->cueBall()->position() - direction * 0.035f);
    }
    static ShotPreview& preview() { return *cue().shotPreviewer; }
    PoolBall& ball(std::size_t id) const { return *engine->poolBalls[id]; }
    // -1 stands for no ball aimed at, since 0 is the id of the cue ball.
    static int aimedAt() { return preview().targetPoolBall() ? preview().targetPoolBall()->id : -1; }
};

TEST_F(PreviewTest, RequestsDuringAPreviewCompleteInOrder) {
    std::vector<int> aims;
    // The third direction, (0, 1), meets no ball. Each callback reads the target at the moment its
    // own request completes, so an outcome that is overwritten or arrives out of turn shows in the
    // list.
    for (const Vec2 place : {Vec2{0.9f, 0.02f}, {0.9f, -0.3f}, {0, 1}, {0.9f, 0.02f}})
        ask(place.x, place.y).toPromise().done(*hand, [&](bool) { aims.push_back(aimedAt()); });
    EXPECT_TRUE(aims.empty());
    frames(10);
    EXPECT_THAT(aims, testing::ElementsAre(1, 2, -1, 1));
}

TEST_F(PreviewTest, HidingCancelsWhatWaitsAndTheNextRequestRunsAtOnce) {
    // With the workers held the first request cannot finish, which forces the second to wait.
    headless.setWorkers(WorkerMode::held);
    const auto running = ask(0.9f, 0.02f), waiting = ask(0.9f, -0.3f);
    // The waiting request is cancelled inside this call, with no frame in between. The running one
    // cannot be stopped, so it ends as finished and only its result is ignored.
    preview().hidePreviewLines(true, false).forget();
    EXPECT_EQ(waiting.status(), TaskStatus::cancelled);
    EXPECT_EQ(aimedAt(), -1);
    // Asked while the old work is still held. The target must end as 2; a late result of the first
    // request would make it 1.
    const auto next = ask(0.9f, -0.3f);
    headless.finishWorkers();
    ASSERT_TRUE(headless.runUntil(next));
    EXPECT_EQ(running.status(), TaskStatus::finished) << "its outcome is dropped";
    EXPECT_EQ(aimedAt(), 2);
}

TEST_F(PreviewTest, AFailedPreviewDoesNotBlockTheNext) {
    // Takes the table away from the engine so that the request fails at once, and keeps it for
    // putting back before the next one.
    const Ref<PhysicsManager> physics = std::exchange(engine->physicsManager, nullptr);
    const auto failing = ask(0.9f, -0.3f);
    EXPECT_EQ(failing.status(), TaskStatus::failed);
    engine->physicsManager = physics;
    const auto next = ask(0.9f, -0.3f);
    ASSERT_TRUE(headless.runUntil(next));
    EXPECT_EQ(aimedAt(), 2);
    // Letting go of the failed task hands its failure to the scene's list, where exactly this one
    // is expected.
    failing.forget();
    frames();
    EXPECT_EQ(headless.takeFailures().size(), 1u);
}

TEST_F(PreviewTest, ATableThatIsLeftDuringAPreviewIsNoFailure) {
    headless.setWorkers(WorkerMode::held);
    ask(0.9f, -0.3f).forget();
    // The line that should show the result is gone before the worker returns, so the result must
    // be dropped quietly.
    destroy(&cue().previewLinesController->simBasedPreviewLine().object());
    headless.finishWorkers();
    frames(2);
    EXPECT_THAT(headless.takeFailures(), testing::IsEmpty());
}

TEST_F(PreviewTest, APointerMoveShowsItsPreviewInTheNextFrame) {
    // The last place of the cue ball in the line now shown, which moves when the aim does.
    const auto end = [] {
        return cue().previewLinesController->simBasedPreviewLine().getCurrentLineSimData()->cueballPositions.back();
    };
    gameInput().touch(1, onScreen({0, 0, 0.2f}));
    frames(3);
    // Nine moves of 0.03, from z = 0.23 to 0.47. Cue and line are read before each one, so a
    // single preview that comes late fails the test.
    for (int i = 1; i < 10; ++i) {
        const Vec3 before = cue().cuePivot->forward();
        const Vec3 shown = end();
        gameInput().moveTouch(1, onScreen({0, 0, 0.2f + 0.03f * static_cast<float>(i)}));
        frames(2);  // the one that reads the finger, and the next
        EXPECT_FALSE(equal(end(), shown));
        EXPECT_LT(dot(cue().cuePivot->forward(), before), 0.9999999f) << "and the cue turns with it";
    }
}

TEST_F(PreviewTest, LinesFromCastsLeadWhereTheSimulatedOnesDo) {
    PreviewLinesController& lines = *cue().previewLinesController;
    StandardPreviewLineTracer tracer(PreviewLineConfig::longest(), GameLayers::Ball_And_Board_Layer_Mask);
    // Asks for the same direction from the simulation and from the tracer. The aim lines must end
    // within 0.01 of each other, and both must agree on whether a ball is hit.
    const auto compare = [&](float x, float z) {
        ASSERT_TRUE(headless.runUntil(ask(x, z)));
        const auto simulated = lines.simBasedPreviewLine().getCurrentLineSimData();
        const auto& traced = tracer.trace({engine->cueBall()->position(), {x, 0, z}});
        EXPECT_LT(distance(traced.aimLine->lineSegment.endingPoint, simulated->cueballPositions.back()), 0.01f);
        EXPECT_EQ(traced.targetLine.has_value(), bool(simulated->targetPoolBall));
        lines.draw(traced);
        EXPECT_TRUE(lines.simBasedPreviewLine().isActive());
    };
    // Passes ball 1 a little off its centre, so the cue ball has a deflection to draw.
    compare(0.9f, 0.03f);
    const auto& target = *tracer.getLineData().targetLine;
    EXPECT_EQ(target.ballListener, ball(1).listener);
    EXPECT_LT(angle(target.lineSegment.direction(), preview().previewLineInfo().targetBallDirection), 3);
    EXPECT_TRUE(tracer.getLineData().cueballDeflectionLine);
    // Meets no ball and runs to the cushion on the +z side, so the line after it must lead back to
    // negative z.
    compare(0.3f, 1);
    EXPECT_LT(tracer.getLineData().kickLine->lineSegment.direction().z, 0) << "back from the cushion";
}

// ---- the path on the cloth ----

std::vector<Vec3> path(int count, auto place) {
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i) points.push_back(place(static_cast<float>(i) / static_cast<float>(count - 1)));
    return points;
}

TEST(SimLineCache, KeepsWhatAPathNeeds) {
    SimLineCache line;
    line.setPositions(path(100, [](float t) { return Vec3{t, 0.035f, 0}; }), {}, false);
    ASSERT_EQ(line.positions().size(), 3u) << "straight";
    // The straight path keeps its ends and one point near the start, at 0.025 along the way.
    EXPECT_NEAR(line.positions()[1].x, 0.025f, 1e-4f);
    EXPECT_NEAR(line.totalLineLength(), 1, 1e-4f);
    EXPECT_EQ(line.positions()[2].y, 0) << "a ball that rolls draws its line on the cloth";

    const auto bow = path(100, [](float t) { return Vec3{t, 0.035f, 0.3f * t * t}; });
    line.setPositions(bow, {}, false);
    EXPECT_GT(line.positions().size(), 8u) << "bent";
    EXPECT_LT(line.positions().size(), 60u);
    // The points that were kept must still lie on the curve z = 0.3 * x * x, to within 0.003.
    for (const Vec3 point : line.positions()) EXPECT_NEAR(point.z, 0.3f * point.x * point.x, 0.003f);

    const auto jump = path(100, [](float t) { return Vec3{t, 0.035f + 0.8f * t * (1 - t), 0}; });
    line.setPositions(jump, {}, false);
    // The centre of the ball is highest at t = 0.5: 0.035 + 0.8 * 0.25 = 0.235. Less the radius of
    // 0.035 that is 0.2 above the cloth.
    const auto highest = std::ranges::max(line.positions(), {}, &Vec3::y);
    EXPECT_NEAR(highest.y, 0.2f, 0.01f) << "jumping";
    line.setPositions(jump, {}, true);
    EXPECT_EQ(line.positions().size(), 3u) << "its shadow is straight";

    line.setPositions(std::vector<Vec3>{{0, 0.035f, 0}, {1, 0.035f, 0}}, {}, false);
    EXPECT_NEAR(line.totalLineLength(), 1, 1e-4f) << "two points are a line, too";
}

}  // namespace
