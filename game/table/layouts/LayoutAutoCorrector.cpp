/*
 * Mends a layout in passes: each looks for overlaps and for balls at the rails, then corrects what
 * it found, until a pass finds neither or the passes run out. Two copies of the layout work
 * together. `layout` is the one that changes, while `originalLayout` stays as drawn, apart from
 * balls on one spot, and tells in which direction a ball is pushed.
 */
#include "game/table/layouts/LayoutAutoCorrector.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PhysicsManager.h"

namespace {

// The edges follow the world's axes, so the cloth must not be turned against them. With the
// normals pointing inwards, a signed distance is positive on the table and negative beyond the
// rail.
std::array<Plane, 4> getTableBoundaryPlanes(const Transform& clothSpace) {
    const Vec3 middle = flatten(clothSpace.position()), half = clothSpace.worldScale() * 0.5f;
    return {Plane::through(middle + Vec3{0, 0, half.z}, -Vec3::forward()),
            Plane::through(middle - Vec3{0, 0, half.z}, Vec3::forward()),
            Plane::through(middle - Vec3{half.x, 0, 0}, Vec3::right()),
            Plane::through(middle + Vec3{half.x, 0, 0}, -Vec3::right())};
}

// Balls on one spot, as new ones lie in the editor, would have no way apart: each gets one of its own.
GameLayout fannedOut(GameLayout layout) {
    // Multiples of this angle spread the balls around: ball 1 goes to 137.5°, ball 2 to 275°, ball
    // 3 to 52.5°. The step is tiny beside the diameter of 0.07, since only its direction matters
    // later.
    constexpr float goldenAngle = 137.5f, barelyAside = 0.001f;
    std::vector<GameLayout::MPoolBall>& balls = layout.mPoolBalls;
    for (std::size_t ball = 1; ball < balls.size(); ++ball)
        if (std::any_of(balls.begin(), balls.begin() + static_cast<std::ptrdiff_t>(ball), [&](const auto& other) {
                return equal(flatten(other.position), flatten(balls[ball].position));
            }))
            balls[ball].position +=
                angleAxis(goldenAngle * static_cast<float>(ball), Vec3::up()) * Vec3::forward() * barelyAside;
    return layout;
}

}  // namespace

// The planes are computed once from `clothSpace`, which must be declared before them. It is kept
// as a reference, so the transform has to outlive this object.
LayoutAutoCorrector::LayoutAutoCorrector(const GameLayout& layout, const PhysicsManager& physicsManager)
    : originalLayout(fannedOut(layout)),
      layout(layout),
      clothSpace(physicsManager.clothSpace()),
      boundaryPlanes(getTableBoundaryPlanes(clothSpace)) {}

const GameLayout& LayoutAutoCorrector::autoCorrect() {
    for (int pass = 0; pass <= MAX_ITERATIONS; ++pass) {
        // Both faults are looked up before either is mended. Pushing balls apart can drive one
        // into a rail, and moving one off a rail can make it overlap again; the next pass catches
        // that.
        const bool isOverlapping = isAnyBallOverlappingWithAnotherBall(), isAtRail = onOrOutsideRail();
        if (!isOverlapping && !isAtRail) break;
        if (isOverlapping) autoCorrectOverlappingBalls();
        if (isAtRail) moveOutsideRailBallsInToTheTable();
    }
    return layout;
}

// ---- overlaps ----

std::vector<std::size_t> LayoutAutoCorrector::getOverlappingBalls(std::size_t ball) const {
    const std::vector<Ball>& balls = layout.mPoolBalls;
    std::vector<std::size_t> overlapping;
    for (std::size_t other = 0; other < balls.size(); ++other)
        if (other != ball && distance(balls[other].position, balls[ball].position) < DIAMETER - TINY_VALUE)
            overlapping.push_back(other);
    return overlapping;
}

// If even the most overlapped ball has no neighbour too close, none has.
bool LayoutAutoCorrector::isAnyBallOverlappingWithAnotherBall() const {
    return !layout.mPoolBalls.empty() && !getOverlappingBalls(getMostOverlappedBall()).empty();
}

// Ties go to the lowest index. Without overlaps the answer is 0, so callers have to check for
// overlaps themselves.
std::size_t LayoutAutoCorrector::getMostOverlappedBall() const {
    std::size_t most = 0, count = 0;
    for (std::size_t ball = 0; ball < layout.mPoolBalls.size(); ++ball) {
        const std::size_t overlapping = getOverlappingBalls(ball).size();
        if (overlapping <= count) continue;
        most = ball;
        count = overlapping;
    }
    return most;
}

void LayoutAutoCorrector::autoCorrectOverlappingBalls() {
    const int count = static_cast<int>(layout.mPoolBalls.size());
    // Each try starts at the currently worst ball with a fresh budget. With 15 balls there are at
    // most 25 tries.
    for (int tries = 0; tries < count + 10 && isAnyBallOverlappingWithAnotherBall(); ++tries) {
        int movesLeft = count;
        autoCorrectOverlappingBallsOf(getMostOverlappedBall(), movesLeft);
    }
}

// Pushes its neighbours away, and these push theirs. Balls may push each other in a circle, so the chain has an end.
void LayoutAutoCorrector::autoCorrectOverlappingBallsOf(std::size_t ball, int& movesLeft) {
    // The budget is shared by the whole chain through the reference, not given to each branch.
    if (movesLeft-- <= 0) return;
    const std::vector<std::size_t> overlapping = getOverlappingBalls(ball);
    // Directions come from the drawn layout, so a ball stays on its side however often it was
    // pushed. Drawn 0.05 to the right of its neighbour, it ends 0.07 to the right, and at that
    // neighbour's height.
    const auto drawnAt = [&](std::size_t one) { return originalLayout.mPoolBalls[one].position; };
    for (const std::size_t other : overlapping)
        layout.mPoolBalls[other].position =
            layout.mPoolBalls[ball].position + normalize(flatten(drawnAt(other) - drawnAt(ball))) * DIAMETER;
    // Runs only after all neighbours have moved, so that the chain sees their new places.
    for (const std::size_t other : overlapping) autoCorrectOverlappingBallsOf(other, movesLeft);
}

// ---- rails ----

bool LayoutAutoCorrector::isIntersectingOrOutsideRail(const Ball& ball) const {
    return !Geometry::SphereInCube(ball.position, NEW_BALL_RADIUS, clothSpace);
}
bool LayoutAutoCorrector::onOrOutsideRail() const {
    return std::ranges::any_of(layout.mPoolBalls, [&](const Ball& ball) { return isIntersectingOrOutsideRail(ball); });
}

Vec3 LayoutAutoCorrector::getDirectionToMoveTheBallToKeepitInsideTable(const Ball& ball) const {
    Vec3 way;
    for (const Plane& rail : boundaryPlanes) {
        const float fromRail = rail.signedDistance(ball.position);
        if (fromRail < NEW_BALL_RADIUS) way += rail.normal * (NEW_BALL_RADIUS + TINY_VALUE - fromRail);
    }
    return way;
}

// A racked group keeps its shape.
void LayoutAutoCorrector::moveOutsideRailBallsInToTheTable() {
    std::vector<Ball>& balls = layout.mPoolBalls;
    // Groups are found anew for each ball because earlier moves may have changed them. A lone ball
    // is a group of one, so it moves too, and as groups don't share balls, each member moves once.
    for (std::size_t ball = 0; ball < balls.size(); ++ball) {
        if (!isIntersectingOrOutsideRail(balls[ball])) continue;
        const Vec3 way = getDirectionToMoveTheBallToKeepitInsideTable(balls[ball]);
        std::vector<Vec3> positions;
        for (const Ball& one : balls) positions.push_back(one.position);
        for (const std::set<int>& group : PoolUtils::findRackedGroups(positions))
            if (group.contains(static_cast<int>(ball)))
                for (const int member : group) balls[static_cast<std::size_t>(member)].position += way;
    }
}
