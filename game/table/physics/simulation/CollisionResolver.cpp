/*
 * Turns a detected collision into new velocities and spins. For balls and cushions the velocity is
 * split into the part along the contact normal, which restitution changes, and the part across it,
 * where friction takes away some of the sliding and feeds it into the spin. A landing has no
 * friction and leaves the spin alone. The ball then starts from its place at the contact and
 * travels on with its new velocity. Because time offsets are negative, subtracting velocity times
 * offset moves it forwards: 2 m/s with an offset of -0.001 gives 2 mm.
 */
#include "game/table/physics/simulation/CollisionResolver.h"

using namespace PoolPhysicsConstants;

namespace {

// Friction takes away at most this part of the sliding.
constexpr Fix64 largestGrip = Fix64::one / Fix64(7);

// The normal must have length one, as the result grows with the square of its length: a normal
// twice as long would give four times the part.
FVector3 alongNormal(const FVector3& velocity, const FVector3& normal) { return dot(velocity, normal) * normal; }

// Collisions on the cloth never lift a ball slightly.
void keepDown(FVector3& velocity) {
    if (abs(velocity.y) < ballFlyVelocityThreshold) velocity.y = Fix64::zero;
}

}  // namespace

void resolveBallBallCollision(const BallBallCollisionResult& collision) {
    PoolBallPhysicsBody &ball1 = *collision.ball1, &ball2 = *collision.ball2;
    // Touching a dead ball exchanges no momentum: the dead ball leaves the table and the other one
    // keeps its motion.
    if (ball1.isDeadBall() || ball2.isDeadBall()) {
        if (ball1.isDeadBall()) ball1.disablePhysics();
        if (ball2.isDeadBall()) ball2.disablePhysics();
        return;
    }
    const FVector3 &contact = collision.contactPoint, &normal = collision.normal;
    const FVector3 center1 = contact + normal * ball1.radius;
    const FVector3 push1 = alongNormal(ball1.linearVelocity, normal), push2 = alongNormal(ball2.linearVelocity, normal);
    const FVector3 slide1 = ball1.linearVelocity - push1, slide2 = ball2.linearVelocity - push2;
    // Both balls count as equally heavy. With a restitution of 0.9, say, and normal speeds of 1
    // and 0, ball1 keeps (1 + 0 - 0.9) / 2 = 0.05 and ball2 gets the remaining 0.95, so the sum
    // stays 1.
    const FVector3 newPush1 = (push1 + push2 + ballToBallRestitution * (push2 - push1)) * Fix64::half;
    const FVector3 newPush2 = push1 - newPush1 + push2;

    const FVector3 toContact = contact - center1;
    // Seen from ball2 the contact lies in the opposite direction, which is why the spins are added
    // and not subtracted.
    const FVector3 sliding = slide1 - slide2 + cross(ball1.angularVelocity + ball2.angularVelocity, toContact);
    const Fix64 slidingSpeed = length(sliding);
    FVector3 rub;
    if (slidingSpeed != Fix64::zero)
        rub = min(length(newPush1 - push1) * ballToBallFriction / slidingSpeed, largestGrip) * -sliding;

    FVector3 velocity1 = newPush1 + (slide1 + rub), velocity2 = newPush2 + (slide2 - rub);
    keepDown(velocity1);
    keepDown(velocity2);
    const FVector3 outwards = normalize(toContact);
    const FVector3 spin1 = ball1.angularVelocity + cross(outwards, rub) * inverseSphereInertiaFactor;
    const FVector3 spin2 = ball2.angularVelocity + cross(-outwards, -rub) * inverseSphereInertiaFactor;
    const FVector3 center2 = contact - normal * ball1.radius;
    ball1.resolveCollision(center1 - velocity1 * collision.collisionTimeOffset, velocity1, spin1);
    ball2.resolveCollision(center2 - velocity2 * collision.collisionTimeOffset, velocity2, spin2);
}

void resolveCushionCollision(const BallTableCollisionResult& collision) {
    PoolBallPhysicsBody& ball = *collision.ball;
    const FVector3 push = alongNormal(ball.linearVelocity, normalize(collision.normal));
    const FVector3 slide = ball.linearVelocity - push;
    const FVector3 toContact = collision.contactPoint - collision.collisionBallPosition;
    const FVector3 sliding = slide + cross(ball.angularVelocity, toContact);
    const Fix64 slidingSpeed = length(sliding);
    FVector3 rub;
    if (slidingSpeed > zeroRange)
        rub =
            min(length(push) / slidingSpeed * (Fix64::one + ballToRailRestitution) * ballToRailFriction, largestGrip) *
            -sliding;

    FVector3 velocity = -push * ballToRailRestitution + (slide + rub);
    const FVector3 spin = ball.angularVelocity + cross(normalize(toContact), rub) * inverseSphereInertiaFactor;
    FVector3 position = collision.collisionBallPosition - velocity * collision.collisionTimeOffset;
    // Friction or a tilted normal can give a vertical part, so a ball on the cloth is put back to
    // its resting height.
    if (!ball.isFlying) {
        velocity.y = Fix64::zero;
        position.y = ball.radius;
    }
    ball.resolveCollision(position, velocity, spin);
}

void resolveLanding(const BallTableCollisionResult& collision) {
    PoolBallPhysicsBody& ball = *collision.ball;
    const bool onCloth = collision.type == BallTableCollisionType::BallCloth;
    // A slow touch of the cloth ends the flight instead of starting ever smaller bounces. The top
    // of a rail has no such limit.
    const bool settles = onCloth && ball.linearVelocity.y > -ballFlyVelocityThreshold;
    FVector3 velocity;
    if (settles) {
        velocity = ball.linearVelocity.flat();
    } else {
        const FVector3 push = alongNormal(ball.linearVelocity, collision.normal);
        velocity = -push * (onCloth ? ballToClothRestitution : ballToRailTopRestitution) + (ball.linearVelocity - push);
    }
    const FVector3 position = collision.collisionBallPosition - velocity * collision.collisionTimeOffset;
    ball.resolveCollision(position, velocity, ball.angularVelocity);
    // resolveCollision can set this flag but doesn't clear it, so the flight has to be ended here.
    if (settles) ball.isFlying = false;
}

void resolveCueTipContact(PoolBallPhysicsBody& ball, const FVector3& hitPoint) {
    const FVector3 push = alongNormal(ball.linearVelocity, normalize(ball.position - hitPoint));
    const FVector3 slide = ball.linearVelocity - push;
    ball.resolveCollision(ball.position, push + cueTipToBallRestitution * slide, ball.angularVelocity);
}
