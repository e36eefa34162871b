/*
 * Checks where a struck ball has to come to rest on a target of rings to win, and that simulated
 * records and the live table agree on it. The fixture lays a cue ball, one ball and a target;
 * rings already won are passed to its setUp. One test plays computed shots and resets the table
 * between them, the others ask the game state and the target directly.
 */
#include "engine/scene/Transform.h"
#include "game/table/driver/ITavrixLuckyShotDriver.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/rules/luckyshot/LuckyShotGameLogic.h"
#include "game/table/rules/luckyshot/LuckyShotGameManager.h"
#include "tests/game/table/modes/SoloMatch.h"

namespace {

class LuckyDriver : public SoloDriver<ITavrixLuckyShotDriver> {
    void onAddingNewTargetBall(const Player&, PoolBall&) override {}
};

class LuckyShotTest : public SoloMatch<LuckyDriver> {
protected:
    void setUp(std::set<int> achieved = {}) {
        const auto config = std::make_shared<LuckyShotAdapterConfig>(scene());
        config->luckyShotUserData.instanceId = "run-1";
        config->luckyShotUserData.targetIndexesAchieved = std::move(achieved);
        LuckyShotData& event = config->luckyShotData;
        event.maxTargetRings = 4;
        // Three sizes for four rings. The full target reaches out to 0.23, which is 0.05 + 0.06 +
        // 0.07 and another 0.05.
        event.config.ringRadiusSizes = {0.05f, 0.06f, 0.07f};
        event.layout.mPoolBalls = {ballAt(0, -0.5f, 0), ballAt(1, 0, 0)};
        event.layout.mTargetRings.emplace_back().position = {0.4f, 0, 0};
        event.layout.mTargetRings.back().rotation = lookRotation(-Vec3::up());  // as layouts have it
        setUpEngine("table/EngineLuckyShot", config);
    }
    TargetRingController& target() const {
        return *dynamic_cast<LuckyShotPoolEngineManagerAdapter&>(*engine).targetRingController;
    }
};

}  // namespace

TEST_F(LuckyShotTest, TheBallRollsOntoTheTarget) {
    setUp();
    // The layout's rotation looks straight down, yet the target has to lie flat with its upper
    // side up.
    EXPECT_NEAR(target().transform().up().y, 1, 1e-5f);
    auto& match = manager<LuckyShotGameManager>();
    std::optional<int> fromRecords, live;
    driver->onRecords = [&](const ShotSimResults& shot) {
        fromRecords = LuckyShotGameLogicProcessor().processSimResults(shot, *engine).ringIndexReached;
    };
    // Read at the moment of rest, from where the ball really lies, to be compared with the ring
    // worked out from the records.
    driver->onRest = [&] { live = target().getRingIndex(engine->poolBalls[1]->position()); };
    // The second round shows that a reset leaves a game that can be played and won again.
    for (int attempt = 0; attempt < 2; ++attempt) {
        match.playNextShot(nullptr);
        frames(2);
        playBestShot();
        EXPECT_TRUE(live);
        EXPECT_EQ(live, fromRecords);
        EXPECT_EQ(driver->message, "Great shot!");
        // Reads the flag and clears it, so the next round has to set it anew.
        EXPECT_TRUE(std::exchange(driver->isOver, false));

        dynamic_cast<LuckyShotPoolEngineManagerAdapter&>(*engine).reset({});
        frames(20);
        EXPECT_FALSE(match.currentGameState()->gameIsComplete);
    }
}

// Distances are from the centre: 0.0499 is still within the first radius of 0.05, 0.051 is in ring
// 1, and 0.24 lies beyond the last edge at 0.23. A pocketed ball wins nothing, even right at the
// centre.
TEST_F(LuckyShotTest, OnlyABallThatRestsInARingWins) {
    setUp();
    const struct {
        const char* name;
        float distance;
        int pocket;
        std::optional<int> ring;
    } places[] = {{"the middle", 0, -1, 0},          {"at the innermost line", 0.0499f, -1, 0},
                  {"just outside", 0.051f, -1, 1},   {"the last ring", 0.22f, -1, 3},
                  {"off the target", 0.24f, -1, {}}, {"pocketed below it", 0, 2, {}}};
    for (const auto& place : places) {
        BallMechanicalData ball;
        ball.pocketId = place.pocket;
        ball.position = FVector3::from(target().position() + Vec3{0, 0.035f, place.distance});
        EXPECT_EQ(LuckyShotGameState().onEndShot(ball, &target()).ringIndexReached, place.ring) << place.name;
    }
    EXPECT_FALSE(LuckyShotGameState().onEndShot({}, nullptr).ringIndexReached) << "there is no target";
}

TEST_F(LuckyShotTest, RingsThatWereWonLeaveTheirRoomToTheNextOne) {
    // Rings 1 and 2 are won, so 0 and 3 remain. Ring 0 keeps its radius of 0.05, and the other now
    // fills everything from there to the old outer edge at 0.23.
    setUp({1, 2});
    EXPECT_EQ(target().numRings(), 2);
    EXPECT_NEAR(target().getRingRadius(0), 0.05f, 1e-5f);
    EXPECT_NEAR(target().getRingRadius(1), 0.23f, 1e-5f);
}
