// Shots that are only tried out: what the player is shown before he plays, and the trials of computer players.
#include "engine/base/Cancellation.h"
#include "tests/game/table/physics/TableTest.h"

// Tries out shots without playing them: getPreviewSimResult names what an aimed shot will touch,
// and simulate gives a trial its complete results. The work is done by workers, so a test finishes
// them and lets a frame pass before it reads the tasks. Each test also cancels one of two calls
// through its token, to see how an abandoned attempt ends. The balls on the table must keep their
// places throughout.
TEST_F(TableTest, PreviewsNameTheBallsOfTheShot) {
    const struct {
        const char* shot;
        std::vector<Vec3> places;
        float x, z;
        bool isKick, isBank;
        // An index into places, where -1 says that no second ball is struck by the first.
        int combo = -1;
        BodyType type = BodyType::Normal;
    } cases[] = {
        {"a ball first", {onCloth(-0.5f, 0), onCloth(0, 0.02f)}, 0, 0, false, false},
        {"a cushion first", {onCloth(-0.8f, 0.3f), onCloth(-0.2f, 0.38f)}, -0.4f, 0.56f, true, false},
        {"a bank shot", {onCloth(-0.5f, 0.2f), onCloth(-0.3f, 0.35f)}, -0.3f, 0.36f, false, true},
        {"a combination", {onCloth(-0.5f, 0), onCloth(0, 0), onCloth(0.2f, 0.02f)}, 0, 0.005f, false, false, 2},
        {"a dead ball", {onCloth(-0.5f, 0), onCloth(0, 0.02f)}, 0, 0, false, false, -1, BodyType::Dead},
    };
    // One object serves all cases, so each preview has to clear what the last one left, such as
    // the kick or bank flags.
    const auto result = std::make_shared<PartialPoolPhysicsSimulationData>();
    for (const auto& [name, places, x, z, isKick, isBank, combo, type] : cases) {
        SCOPED_TRACE(name);
        putBalls(places);
        balls[1]->setType(type);
        const PartialPoolPhysicsSimulationParameters parameters{
            balls, strike(x, z, 0.7f), {0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0.5f}, {}, result};
        // The player moves on: only the second preview counts, and the first one leaves it alone.
        CancellationSource aimedElsewhere;
        // The copy still points to the same result, so a cancelled preview that went on writing
        // would spoil the valid one.
        auto outdated = parameters;
        outdated.token = aimedElsewhere.token();
        const auto first = table->getPreviewSimResult(outdated), second = table->getPreviewSimResult(parameters);
        aimedElsewhere.cancel();
        headless.finishWorkers();
        frames();
        // A cancelled preview ends with null instead of failing; the other returns the very object
        // it was given.
        EXPECT_EQ(first.toPromise().value(), nullptr);
        ASSERT_EQ(second.toPromise().value(), result);

        EXPECT_EQ(result->isKickLine(), isKick);
        EXPECT_EQ(result->isBankLine(), isBank);
        EXPECT_EQ(result->targetPoolBall, balls[1]);
        EXPECT_EQ(result->comboPoolBall, combo < 0 ? nullptr : balls[combo].get());
        const Vec3 way = result->targetBallPositions.back() - result->targetBallPositions.front();
        // 0.95 is the cosine of about 18 degrees, which leaves room for a path that is not quite
        // straight.
        if (type == BodyType::Normal) EXPECT_GT(dot(result->targetBallDirection, normalize(way)), 0.95f);
        EXPECT_EQ(result->cueballReflectionPositions.size() == 2, type == BodyType::Dead);
        EXPECT_EQ(balls[0]->position(), places[0]) << "nothing moves on the table";
    }
}

TEST_F(TableTest, TrialShotsMoveNothing) {
    putBalls({onCloth(-0.5f, 0), onCloth(0.5f, 0.3f)});
    CancellationSource givenUp;
    const FImpulse hard = strike(0, 0, 0.5f);
    // The third argument moves the cue ball for the trial only. At z = 0.3 it is level with the
    // other ball; from its real place the same strike would start 0.3 to the side.
    const auto trial = table->simulate(balls, hard, onCloth(0.2f, 0.3f), nullptr, false, {});
    const auto abandoned = table->simulate(balls, hard, onCloth(0.2f, 0.3f), nullptr, false, givenUp.token());
    givenUp.cancel();
    headless.finishWorkers();
    frames();
    const auto& [results, cancelled] = trial.toPromise().value();
    EXPECT_FALSE(cancelled);
    EXPECT_NE(results->ballsStateAfterShot[1].position, results->ballsStateBeforeShot[1].position)
        << "from its new place the cue ball hits the other one";
    EXPECT_EQ(balls[1]->position(), onCloth(0.5f, 0.3f));
    // An abandoned trial still finishes with a value, so its flag has to be read before its
    // results.
    EXPECT_TRUE(abandoned.toPromise().value().cancelled);
}
