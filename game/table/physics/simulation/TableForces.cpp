/*
 * Adds forces and torques to a ball according to what carries it: nothing, a pocket's rim or the
 * cloth.
 */
#include "game/table/physics/simulation/TableForces.h"

using namespace PoolPhysicsConstants;

void applyGravity(PoolBallPhysicsBody& ball, const PoolTablePhysicsBody& table) {
    const FVector3& gravity = ball.mass().gravityForce;
    if (ball.isFlying) return ball.addForce(gravity);
    if (table.isBallInSafeArea(ball)) return;
    const auto pocket = table.pocketUnder(ball);
    if (!pocket) return;
    if (!pocket->touchesRim) return ball.addForce(gravity);
    // One radius from the rim this has length one, and the rim cancels the part of gravity that
    // presses against it. With the rim at 45 degrees below, half of gravity is left downwards and
    // as much away from the rim.
    const FVector3 towardsRim = (pocket->rimPoint - ball.position) / ball.radius;
    ball.addForce(gravity - towardsRim * dot(gravity, towardsRim));
}

void applyTableFriction(PoolBallPhysicsBody& ball) {
    const FVector3 contact = ball.position + FVector3::down * ball.radius;
    // The velocity of the ball's lowest point, which is zero when it rolls.
    const FVector3 sliding = ball.linearVelocity - cross(ball.angularVelocity, FVector3::up) * ball.radius;
    const Fix64 sideSpin = ball.angularVelocity.y, rollingFriction = ball.mass().tableRollingFriction;
    if (abs(sideSpin) > rollingFriction) ball.addTorque({{}, Fix64(sign(sideSpin)) * -tableSideSpinFriction, {}});
    if (lengthSquared(sliding) < ballRollingThreshold) {
        ball.setToRolling();
        const FVector3 force = (normalize(ball.linearVelocity) * -rollingFriction).flat();
        ball.addForce(force);
        // The sign is turned because a backward force at the cloth would speed up the roll.
        ball.addTorqueAtPoint(-force, contact);
    } else {
        const FVector3 force = (normalize(sliding) * -ball.mass().tableSlidingFriction).flat();
        ball.addForceAtPoint(force, contact);
    }
}
