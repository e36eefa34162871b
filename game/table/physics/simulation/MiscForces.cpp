/*
 * Lets a trap ring push balls outwards once, measuring distances in the plane of the table. The
 * cue ball must lie inside the radius, but balls up to one and a half times as far away are pushed
 * too, the cue ball included.
 */
#include "game/table/physics/simulation/MiscForces.h"

#include <algorithm>
#include <stdexcept>

bool FNoStopForce::isWithin(const FVector3& position, Fix64 distance) const {
    return distanceSquared(position.flat(), origin) < distance * distance;
}

bool FNoStopForce::canApplyForce(const BallBodies& balls) const {
    if (!active) return false;
    const auto cueBall = std::ranges::find_if(balls, [](const BallBody& ball) { return ball->isCueBall(); });
    if (cueBall == balls.end()) throw std::invalid_argument("a trap ring needs a cue ball");
    return !(*cueBall)->isInPocket && isWithin((*cueBall)->position, radius);
}

bool FNoStopForce::applyForce(const BallBodies& balls) {
    if (!canApplyForce(balls)) return false;
    for (const BallBody& ball : balls)
        if (!ball->isInPocket && isWithin(ball->position, radius + radius * Fix64::half)) push(*ball);
    active = false;
    return true;
}

void FNoStopForce::push(PoolBallPhysicsBody& ball) const {
    const FVector3 offset = ball.position.flat() - origin;
    FVector3 direction = normalize(offset);
    // A ball exactly on the centre has no direction of its own.
    if (direction == FVector3::zero) direction = FVector3::right;
    // The push weakens with distance: for a radius of 0.2 it is 0.4 at the centre and 0.1 at a
    // distance of 0.3.
    ball.addImpulse(direction * (radius + (radius - length(offset))));
}
