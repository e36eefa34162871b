/*
 * Simulates previews of a shot and checks the lines they leave for drawing. A test places its
 * balls, and preview readies the paths for them and lets the simulator fill the paths from a
 * strike towards a place on the table. linesOf then reduces the filled point lists to a string of
 * names, so a whole preview can be compared at once. The simulation works on the balls of the
 * paths, not on those passed in.
 */
#include <gtest/gtest.h>

#include "game/table/physics/simulation/PartialPoolPhysicsSimulator.h"
#include "tests/game/table/physics/simulation/Table.h"

namespace {

constexpr PreviewLineLengths half{0.5F, 0.5F, 0.5F, 0.5F, 0.5F, 0.5F};

void preview(PreviewPaths& paths, const BallBodies& balls, double x, double z, const PreviewLineLengths& lengths) {
    // The table is read from its file once and shared by all previews, which only read it.
    static const auto table = tableOfSize(8);
    // Tests use the same paths for several previews, so what the last one left must go before the
    // simulator gets them.
    paths.reset(balls);
    PartialPoolPhysicsSimulator simulator(paths, lengths, table, {});
    ASSERT_TRUE(simulator.simulateShot(strikeTowards(balls[0], x, z, 0.7)));
}

// The lines with something to draw.
std::string linesOf(const PreviewPaths& paths) {
    const std::pair<const char*, const PreviewPaths::Points&> lines[] = {
        {"aim ", paths.cueballPositions},
        {"kick ", paths.kickLinePositions},
        {"deflection ", paths.cueballReflectionPositions},
        {"target ", paths.targetBallPositions},
        {paths.isBankLine() ? "bank " : "carom ", paths.targetBallReflectionPositions},
        {"combo ", paths.comboBallPositions}};
    std::string drawn;
    for (const auto& [name, points] : lines)
        if (points.size() > 1) drawn += name;
    return drawn;
}

// Measures straight from end to end, not along the points, and needs at least one point.
double lengthOf(const PreviewPaths::Points& line) { return static_cast<double>(distance(line.front(), line.back())); }

}  // namespace

TEST(Preview, DrawsTheLinesOfTheShot) {
    const struct {
        const char* shot;
        std::vector<std::pair<double, double>> balls;  // the cue ball first
        double aimX, aimZ;
        const char* lines;
    } cases[] = {
        {"nothing in the way", {{-1, 0}}, -0.99, 0.01, "aim kick "},
        {"a ball first", {{-0.5, 0}, {0, 0.02}}, 0, 0, "aim deflection target "},
        {"a cushion first", {{-0.8, 0.3}, {-0.2, 0.38}}, -0.4, 0.56, "aim kick deflection target "},
        {"a bank shot", {{-0.5, 0.2}, {-0.3, 0.35}}, -0.3, 0.36, "aim deflection target bank "},
        {"a combination", {{-0.5, 0}, {0, 0}, {0.2, 0.02}}, 0, 0.005, "aim deflection target carom combo "},
    };
    PreviewPaths paths;
    for (const auto& [shot, places, aimX, aimZ, lines] : cases) {
        SCOPED_TRACE(shot);
        BallBodies balls;
        // The size before the push is the id, so ids match the places in the list and the cue ball
        // gets 0.
        for (const auto& [x, z] : places) balls.push_back(ballAt(static_cast<int>(balls.size()), x, z));
        preview(paths, balls, aimX, aimZ, half);
        EXPECT_EQ(linesOf(paths), lines);
        EXPECT_TRUE(balls[0]->isSleeping) << "the scene's balls stay where they are";
    }
}

TEST(Preview, LinesEndWithTheFirstPointBeyondTheirLength) {
    PreviewPaths paths;
    preview(paths, {ballAt(0, -0.5, 0), ballAt(1, 0, 0.02)}, 0, 0, {.targetLine = 0.3F, .cueBallLine = 0.2F});
    for (const auto& [line, length] :
         {std::pair(paths.targetBallPositions, 0.3), {paths.cueballReflectionPositions, 0.2}}) {
        EXPECT_GT(lengthOf(line), length);
        // Without its last point the line is still within its length, so it was cut at the first
        // point beyond. With one point only, the index wraps around and at() throws.
        EXPECT_LE(lengthOf({line.front(), line.at(line.size() - 2)}), length);
    }
    // Without a length there is no line, and the ball is out of the way at once.
    preview(paths, {ballAt(0, -0.5, 0), ballAt(1, 0, 0.02)}, 0, 0, {.cueBallLine = 0.2F});
    EXPECT_TRUE(paths.targetBallPositions.empty());
    EXPECT_TRUE(paths.targetBall->isInPocket);
}

TEST(Preview, ADeadBallEndsTheLineOfTheCueBall) {
    const BallBodies balls{ballAt(0, -0.5, 0), ballAt(1, 0, 0)};
    balls[1]->bodyType = BodyType::Dead;
    PreviewPaths paths;
    preview(paths, balls, 0, 0, half);
    // The line is just its two ends: the cue ball's path isn't followed any further.
    EXPECT_EQ(paths.cueballReflectionPositions.size(), 2U);
    // The target is the paths' own ball, not balls[1] of the scene.
    EXPECT_EQ(paths.targetBall, paths.simBalls[1]);
}
