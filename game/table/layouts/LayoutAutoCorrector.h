// Mends a layout that was drawn by hand: overlapping balls move apart, and those that stick into a rail move inside.
#pragma once
#include <array>

#include "engine/math/Plane.h"
#include "game/online/models/GameLayout.h"

class PhysicsManager;
class Transform;

class LayoutAutoCorrector {
public:
    static constexpr float NEW_BALL_RADIUS = 0.035f, DIAMETER = 0.07f, TINY_VALUE = 1e-6f;
    static constexpr int MAX_ITERATIONS = 20;

    LayoutAutoCorrector(const GameLayout& layout, const PhysicsManager& physicsManager);

    // Faults may remain when they can't all be mended: ask `isValid`.
    const GameLayout& autoCorrect();
    bool isValid() const { return !isAnyBallOverlappingWithAnotherBall() && !onOrOutsideRail(); }
    bool isAnyBallOverlappingWithAnotherBall() const;
    bool onOrOutsideRail() const;

private:
    using Ball = GameLayout::MPoolBall;

    std::vector<std::size_t> getOverlappingBalls(std::size_t ball) const;
    std::size_t getMostOverlappedBall() const;
    void autoCorrectOverlappingBalls();
    void autoCorrectOverlappingBallsOf(std::size_t ball, int& movesLeft);
    bool isIntersectingOrOutsideRail(const Ball& ball) const;
    void moveOutsideRailBallsInToTheTable();
    Vec3 getDirectionToMoveTheBallToKeepitInsideTable(const Ball& ball) const;

    const GameLayout originalLayout;
    GameLayout layout;
    const Transform& clothSpace;
    std::array<Plane, 4> boundaryPlanes;  // of the cloth; their normals point into the table
};
