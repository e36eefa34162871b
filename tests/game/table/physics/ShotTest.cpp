#include "tests/game/table/physics/TableTest.h"

namespace {

struct RecordedShot {
    std::vector<BallMechanicalData> balls;
    FImpulse impulse;
    static void describe(TypeDescription<RecordedShot>& type) {
        type.field("balls", &RecordedShot::balls).field("impulse", &RecordedShot::impulse);
    }
};

}  // namespace

TEST_F(TableTest, ABreakRolls) {
    const auto recorded = fromJson<RecordedShot>(readFile("tests/data/shots/break-medium.json"));
    std::vector<Vec3> places;
    for (const auto& ball : recorded.balls) places.push_back(ball.position.to<Vec3>());
    putBalls(places);
    auto config = makeOwner<SimConfig>(nullptr, balls, recorded.impulse, nullptr, true);
    const auto results = table->startShotSimulation(config);
    ASSERT_TRUE(table->playShotSimulation(config));
    headless.finishWorkers();
    ASSERT_TRUE(headless.runUntil([&] { return !table->anyShotInProgress(); }, 3000));
    ASSERT_EQ(results.status(), TaskStatus::finished);
}
