// The layouts of a tie-break: the cue ball and one target ring. Both machines build the same two from the match's seed.
#pragma once
#include <optional>
#include <utility>

#include "game/table/layouts/PoolUtils.h"

namespace PoolUtils {

GameLayout getFastPlayTieBreakLayout(int tableSize);
Vec3 getFastPlayTieBreakerBallPosition(int tableSize);
bool isFastPlayTieBreakLayout(const GameLayout& layout);

// Ball and ring move along the line through the ball. Other layouts stay as they are, as with the next.
GameLayout alterFastPlayLayout(const GameLayout& layout, const Transform& clothSpace, Vec3 direction,
                               std::int32_t seed);
// The second player's copy, beside the first.
GameLayout getShiftedFastPlayLayout(const GameLayout& layout, float clothWidth);

struct LineSegment {
    Vec3 start, vector;
};
// The whole way through the box along a line; none for a point outside.
std::optional<LineSegment> getLineSegment(const Bounds& box, Vec3 position, Vec3 direction);
// Where ball and ring lie on that way. Without a position the ball gets one too.
std::pair<Vec3, Vec3> getPositions(const LineSegment& segment, SeededRandom& random, std::optional<Vec3> cuePosition);

}  // namespace PoolUtils
