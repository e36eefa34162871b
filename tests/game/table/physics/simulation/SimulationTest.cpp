/*
 * Plays whole shots on the real tables and checks the reports and the balls at the end. Shot keeps
 * the parameters of a simulation; play aims the first ball, runs a new simulator on them and
 * returns its reports, from which reportsOf picks one kind. The simulation moves the very balls in
 * the parameters, so tests can read their end there, and a second play would start from where the
 * first left them. Tests that need the simulator itself, for its steps or a cancelled run, set the
 * impulse and call it directly.
 */
#include <gtest/gtest.h>
#include <random>

#include "game/table/physics/simulation/PoolTableTemplates.h"
#include "tests/game/table/physics/simulation/Table.h"

namespace {

struct Shot {
    explicit Shot(BallBodies balls, int tableSize = 8) {
        parameters.simBalls = std::move(balls);
        parameters.poolTablePhysicsBody = tableOfSize(tableSize);
    }
    // Strikes the first ball towards a place on the table.
    SimProgressList play(double x, double z, double impulse) {
        parameters.fImpulse = strikeTowards(parameters.simBalls[0], x, z, impulse);
        return PoolPhysicsSimulator(parameters).simulateShot().value();
    }
    PoolPhysicsSimulatorParameters parameters;
};

}  // namespace

TEST(Tables, HaveTheirPocketsAndRailsWhereTheyBelong) {
    for (const int size : {7, 8, 9}) {
        const auto table = tableOfSize(size);
        for (int i = 0; i < PoolTablePhysicsBody::pocketCount; i++) {
            SCOPED_TRACE(testing::Message() << size << " feet, pocket and rail " << i);
            // Each roll gets a new ball in the middle of the table, since a shot leaves its ball
            // elsewhere.
            const auto rollTowards = [&, size = size](const FVector3& place) {
                return Shot({ballAt(0, 0, 0)}, size)
                    .play(static_cast<double>(place.x), static_cast<double>(place.z), 0.4);
            };
            const auto intoPocket = rollTowards(table->pocketPositions[i]);
            const auto pocketed = reportsOf<SimBallPocketed>(intoPocket);
            ASSERT_EQ(pocketed.size(), 1U);
            EXPECT_EQ(pocketed[0]->pocketInd, i);

            const PoolTableEdge& cushion = table->nonPocketTableEdges.at(i);
            EXPECT_EQ(cushion.railId, i);
            // Aims at the middle of the cushion, so the first thing the ball meets should be this
            // rail. Later collisions may be with others, which is why only the first is checked.
            const auto ontoRail = rollTowards((cushion.start + cushion.end) * Fix64::half);
            const auto collisions = reportsOf<SimCollision>(ontoRail);
            ASSERT_FALSE(collisions.empty());
            EXPECT_EQ(collisions[0]->ballTableCollisionResults.at(0).simCollisionResult.railId, i);
        }
    }
}

TEST(Tables, AreRefusedWhenTheirTemplateIsIncomplete) {
    const SerializablePoolTableBody whole = shotfile::toTable(readJson("content/table/8-foot.json"));
    auto table = whole;
    table.boundaryLine.clear();
    EXPECT_THROW(PoolTablePhysicsBody{table}, std::invalid_argument);
    // Starts again from the whole table, so that the missing pocket is the only reason for the
    // refusal.
    table = whole;
    table.pocketPositions.pop_back();
    EXPECT_THROW(PoolTablePhysicsBody{table}, std::invalid_argument);
}

// A size without a template gets the one of eight feet, and while that is missing too, one that is
// there: 9 gives "seven" first and "eight" later. With no templates at all it throws. Adding a
// size again replaces its template, so the count stays at 2.
TEST(Tables, FallBackToEightFeet) {
    PoolTableTemplates tables;
    EXPECT_THROW(tables.getTemplate(8), std::out_of_range);
    tables.addTemplate(7, "seven");
    EXPECT_EQ(tables.getTemplate(9), "seven");
    tables.addTemplate(8, "eight");
    tables.addTemplate(7, "new seven");
    EXPECT_EQ(tables.getTemplate(9), "eight");
    EXPECT_EQ(tables.getTemplate(7), "new seven");
    EXPECT_EQ(tables.templates.size(), 2U);
}

TEST(PoolPhysicsConstants, DampingOfAStepBelongsToThatOfASecond) {
    using namespace PoolPhysicsConstants;
    // The factor for a step is the factor for a second raised to the length of the step. Both are
    // constants that must match to the last bit, so a change to the step or to one factor needs
    // the other changed with it.
    EXPECT_EQ(pow(linearDamping, simulationStep), defaultLinearDampingFactor);
    EXPECT_EQ(pow(angularDamping, simulationStep), defaultAngularDampingFactor);
}

TEST(Shot, ReportsKeepTheBallsAsTheyWere) {
    Shot shot({ballAt(0, -0.5, 0), ballAt(1, 0, 0)});
    const SimProgressList reports = shot.play(0, 0, 0.4);
    // An id is the report's index in the list; the trap ring test relies on this to find the
    // report before a push.
    for (std::size_t i = 0; i < reports.size(); i++) EXPECT_EQ(reports[i]->id, static_cast<int>(i));
    const auto updates = reportsOf<SimPeriodicUpdate>(reports);
    // simBall is the live ball, shared with the parameters and asleep once the shot is over.
    // progressReportingSimBall is its state when the report was made, so in the first update it is
    // still awake.
    EXPECT_EQ(updates[0]->balls[0].simBall, shot.parameters.simBalls[0]);
    EXPECT_FALSE(updates[0]->balls[0].progressReportingSimBall->isSleeping);
    EXPECT_TRUE(updates[0]->balls[0].simBall->isSleeping);
    const auto& hit = reportsOf<SimCollision>(reports).at(0)->ballBallCollisionResults.at(0);
    EXPECT_EQ(hit.simCollisionResult.ball2, shot.parameters.simBalls[1]);
    EXPECT_GT(hit.progressReportingCollisionResult.ball2->linearVelocity.x, Fix64::zero);
}

TEST(Shot, PlaybackSpeedPacksMoreStepsIntoAReport) {
    const struct {
        float speed;
        int steps;
    } cases[] = {{1, 10}, {1.3F, 12}, {1.6F, 16}, {1.8F, 17}};  // as floats 1.3 and 1.8 lie just below these numbers
    for (const auto& [speed, steps] : cases) {
        Shot shot({ballAt(0, 0, 0)});
        shot.parameters.playbackSpeed = Fix64(speed);
        shot.parameters.fImpulse = strikeTowards(shot.parameters.simBalls[0], 1, 0, 0.1);
        PoolPhysicsSimulator simulator(shot.parameters);
        const auto reports = simulator.simulateShot().value();
        // Rounds up, because the steps left over at the end get a report too: 25 steps at 10 to a
        // report make (25 + 9) / 10 = 3.
        EXPECT_EQ(reportsOf<SimPeriodicUpdate>(reports).size(), (simulator.steps() + steps - 1) / steps) << speed;
    }
}

TEST(Shot, ATrapRingPushesTheBallsOutOnce) {
    // The cue ball stops on the ring after a soft strike. A ball close by is pushed as well, a far one isn't.
    Shot shot({ballAt(0, 0, 0), ballAt(1, 0, 0.3), ballAt(2, 0, -0.5)});
    // The ring's centre is at x = 0.02 and its radius is 0.24. The ball at z = 0.3 lies just
    // outside, about 0.301 from the centre, and the one at z = -0.5 about 0.5 away.
    shot.parameters.miscForces = {std::make_shared<FNoStopForce>(FVector3{Fix64(0.02), {}, {}}, Fix64(0.24))};
    const SimProgressList reports = shot.play(1, 0, 0.01);
    const auto pushes = reportsOf<SimExternalForceApplied>(reports);
    ASSERT_EQ(pushes.size(), 1U);
    // At least one unit of simulated time passes between the previous report and the push.
    EXPECT_GE(pushes[0]->timeElapsed - reports.at(pushes[0]->id - 1)->timeElapsed, Fix64::one);
    const auto& end = reportsOf<SimComplete>(reports).at(0)->balls;
    EXPECT_GT(length(end[0].progressReportingSimBall->position.flat()), Fix64(0.24));
    EXPECT_GT(end[1].progressReportingSimBall->position.z, Fix64(0.31));
    // Compared exactly: the far ball must not have moved by even one step.
    EXPECT_EQ(end[2].progressReportingSimBall->position.z, Fix64(-0.5));
}

TEST(Shot, ADeadBallVanishesAndTheOtherRollsOn) {
    Shot shot({ballAt(0, -0.5, 0), ballAt(1, 0, 0)});
    shot.parameters.simBalls[1]->bodyType = BodyType::Dead;
    shot.play(0, 0, 0.15);
    EXPECT_TRUE(shot.parameters.simBalls[1]->isInPocket);
    // The dead ball lay at x = 0, so the cue ball has passed through its place.
    EXPECT_GT(shot.parameters.simBalls[0]->position.x, Fix64(0.1));
}

TEST(Shot, ACancelledRunGivesNoReports) {
    struct CancelOnFirstReport : SimProgressSink {
        std::stop_source source;
        int reports = 0;
        void report(const std::shared_ptr<const SimProgress>&) override {
            reports++;
            // Asks for the stop from inside the first report, so the run has to look at its token
            // before it makes a second one.
            source.request_stop();
        }
    } sink;
    Shot shot({ballAt(0, 0, 0)});
    shot.parameters.fImpulse = strikeTowards(shot.parameters.simBalls[0], 1, 0, 0.5);
    shot.parameters.token = sink.source.get_token();
    shot.parameters.simProgress = &sink;
    EXPECT_FALSE(PoolPhysicsSimulator(shot.parameters).simulateShot());
    EXPECT_EQ(sink.reports, 1);
}

// Strikes and balls come from other players' machines.
TEST(Shot, AnyNumbersEndInAResult) {
    std::mt19937_64 random(1);
    int endless = 0;
    for (int run = 0; run < 16; run++) {
        // From balls inside each other to numbers at their limits.
        const int widest = 30 + static_cast<int>(random() % 35);
        const auto number = [&] { return Fix64::fromRaw(static_cast<std::int64_t>(random()) >> (64 - widest)); };
        // Braces evaluate their parts from left to right, so the draws fall in the same order with
        // every compiler. Arguments of a call don't, which is why the rotation below is drawn on
        // its own before the position.
        const auto vector = [&] { return FVector3{number(), number(), number()}; };
        BallBodies balls;
        for (int id = 0; id < 3; id++) {
            const FQuat rotation{number(), number(), number(), number()};
            balls.push_back(std::make_shared<PoolBallPhysicsBody>(vector(), rotation, id));
        }
        Shot shot(balls);
        shot.parameters.fImpulse = {vector(), vector(), number()};
        shot.parameters.miscForces = {std::make_shared<FNoStopForce>(FVector3::zero, Fix64(100))};
        PoolPhysicsSimulator simulator(shot.parameters);
        const SimProgressList reports = simulator.simulateShot().value();
        EXPECT_EQ(reportsOf<SimComplete>(reports).size(), 1U);
        // These are the bodies the shot moved, as the list holds shared pointers. They must sleep
        // even if the run was cut off at its limit.
        for (const BallBody& ball : balls) EXPECT_TRUE(ball->isSleeping);
        EXPECT_LE(simulator.steps(), 2 * 60 * 600);
        // Counts the runs that used up all 72,000 steps. The checks at the end want some runs of
        // this kind and some that end earlier, so that both ways out are tested.
        endless += simulator.steps() == 2 * 60 * 600;
    }
    EXPECT_GT(endless, 0);
    EXPECT_LT(endless, 16);
}
