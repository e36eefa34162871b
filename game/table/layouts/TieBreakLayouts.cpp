/*
 * Builds the tie-break table and varies it from the seed. alterFastPlayLayout cuts the line
 * through the ball to the used part of the cloth and lets getPositions put the ring somewhere on
 * it, while getShiftedFastPlayLayout moves whichever layout it gets to the side. Both hand a
 * layout back unchanged unless it has exactly one ball and one ring.
 */
#include "game/table/layouts/TieBreakLayouts.h"

#include <cmath>

#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"

namespace PoolUtils {
namespace {

constexpr float usedPartOfCloth = 0.95f;
constexpr float minDistance = 0.1f;  // of the ring from the ball and from the end of the way
constexpr float roomForRing = 0.3f;  // the ring doesn't go where less is left
constexpr float partOfTableApart = 0.3333f;

}  // namespace

Vec3 getFastPlayTieBreakerBallPosition(int tableSize) {
    const float z = tableSize == 9 ? 0.2119056f : tableSize == 7 ? 0.1718991f : 0.1868711f;
    return {-0.7638966f, BALL_RADIUS, z};
}

GameLayout getFastPlayTieBreakLayout(int tableSize) {
    GameLayout layout;
    GameLayout::MPoolBall& ball = layout.mPoolBalls.emplace_back();
    ball.position = getFastPlayTieBreakerBallPosition(tableSize);
    GameLayout::MTargetRing& ring = layout.mTargetRings.emplace_back();
    ring.position = flatten(ball.position) + Vec3::right();
    ring.rotation = lookRotation(-Vec3::up());
    return layout;
}

bool isFastPlayTieBreakLayout(const GameLayout& layout) {
    return layout.mPoolBalls.size() == 1 && layout.mTargetRings.size() == 1;
}

GameLayout alterFastPlayLayout(const GameLayout& layout, const Transform& clothSpace, Vec3 direction,
                               std::int32_t seed) {
    if (!isFastPlayTieBreakLayout(layout)) return layout;
    const Vec3 ball = layout.mPoolBalls[0].position;
    // Bounds takes half sizes, hence the 0.5: a cloth 2 long gives an extent of 0.95, which leaves
    // 0.05 free at either end.
    const Bounds box{clothSpace.position(), clothSpace.localScale() * (usedPartOfCloth * 0.5f)};
    const auto segment = getLineSegment(box, ball, direction);
    if (!segment) return layout;
    SeededRandom random(seed);
    GameLayout altered = layout;
    // The ball's place is passed in, so no number is drawn for it and the generator starts with
    // the ring.
    std::tie(altered.mPoolBalls[0].position, altered.mTargetRings[0].position) = getPositions(*segment, random, ball);
    altered.mPoolBalls[0].challengeBallConfig.reset();
    altered.mTargetRings[0].radius.reset();
    altered.challengeMetaInfo.reset();
    altered.name.clear();
    return altered;
}

std::optional<LineSegment> getLineSegment(const Bounds& box, Vec3 position, Vec3 direction) {
    const Vec3 along = normalize(direction);
    const RayHit back = box.rayCast({position, along}), ahead = box.rayCast({position, -along});
    // A ray can meet the box from outside as well, so contains is what turns such points away.
    if (!box.contains(position) || !back || !ahead) return {};
    // The length adds magnitudes, so distances of opposite sign can't cancel out, while the start
    // keeps the sign of the first.
    return LineSegment{position + along * back.distance, along * (std::abs(back.distance) + std::abs(ahead.distance))};
}

std::pair<Vec3, Vec3> getPositions(const LineSegment& segment, SeededRandom& random, std::optional<Vec3> cuePosition) {
    const float whole = length(segment.vector);
    const Vec3 along = normalize(segment.vector);
    const float behind =
        cuePosition ? distance(segment.start, *cuePosition)
                    : BALL_RADIUS + static_cast<float>(random.nextDouble() * static_cast<double>(whole - BALL_RADIUS));
    const float ahead = whole - behind;
    // With less than 0.3 behind the ball the side isn't drawn, and the next number goes to the
    // distance. Otherwise the draw comes before the check of the room ahead, so it is used up even
    // if that check fails.
    const bool isForward = behind < roomForRing || (random.next(0, 2) == 0 && ahead > roomForRing);
    // With 1.5 ahead the room is 1.3, so the ring lies from 0.1 to just below 1.4 away and keeps
    // 0.1 from the end.
    const double room = static_cast<double>((isForward ? ahead : behind) - minDistance - minDistance);
    const float apart = minDistance + static_cast<float>(random.nextDouble() * room);
    const Vec3 ball = segment.start + along * behind;
    return {ball, isForward ? ball + along * apart : ball - along * apart};
}

GameLayout getShiftedFastPlayLayout(const GameLayout& layout, float clothWidth) {
    if (!isFastPlayTieBreakLayout(layout)) return layout;
    // Ball and ring get the same shift, so their distance and direction from each other stay as
    // they were.
    const Vec3 shift = -Vec3::forward() * (clothWidth * partOfTableApart);
    GameLayout shifted = layout;
    shifted.mPoolBalls[0].position += shift;
    shifted.mPoolBalls[0].challengeBallConfig.reset();
    shifted.mTargetRings[0].position += shift;
    shifted.mTargetRings[0].radius.reset();
    shifted.challengeMetaInfo.reset();
    shifted.name.clear();
    return shifted;
}

}  // namespace PoolUtils
