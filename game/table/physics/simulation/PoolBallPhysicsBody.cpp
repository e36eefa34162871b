/*
 * Keeps the motion of one ball and advances it in fixed steps. Forces and torques are summed up
 * during a step, integrate turns them into velocity, position and rotation, and onCompletingStep
 * clears the sums and decides whether the ball falls asleep. Impulses and collision results skip
 * the sums and change the velocities at once. A sleeping ball is not integrated until a force, an
 * impulse or a collision wakes it.
 */
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

using namespace PoolPhysicsConstants;

PoolBallPhysicsBody::PoolBallPhysicsBody(const FVector3& position, const FQuat& rotation, int id)
    : id(id), ballMass(id == 0 ? &cueBallMass : &objectBallMass) {
    this->position = position;
    this->rotation = rotation;
}

PoolBallPhysicsBody::PoolBallPhysicsBody(const PoolBallPhysicsBody& other)
    : BallMotion(other), id(other.id), ballMass(other.ballMass) {}

void PoolBallPhysicsBody::addForce(const FVector3& force) {
    isSleeping = false;
    totalForce += force;
}

void PoolBallPhysicsBody::addForceAtPoint(const FVector3& force, const FVector3& point) {
    addForce(force);
    addTorqueAtPoint(force, point);
}

void PoolBallPhysicsBody::addTorqueAtPoint(const FVector3& force, const FVector3& point) {
    totalTorque += cross(point - position, force);
}

void PoolBallPhysicsBody::addImpulse(const FVector3& impulse) {
    isSleeping = false;
    linearVelocity += impulse * ballMass->inverseMass;
    if (linearVelocity.y < Fix64::zero) isFlying = true;
}

void PoolBallPhysicsBody::addAngularImpulseAtPoint(const FVector3& impulse, const FVector3& point) {
    angularVelocity += cross(point - position, impulse) * ballMass->inverseInertia;
}

void PoolBallPhysicsBody::addImpulseAtPoint(const FVector3& impulse, const FVector3& point) {
    addImpulse(impulse);
    addAngularImpulseAtPoint(impulse, point);
}

void PoolBallPhysicsBody::setToRolling() {
    constexpr Fix64 perRadius = Fix64::one / radius;
    // This spin makes the lowest point of the ball stand still on the cloth. At 1 m/s along x it
    // is -1 / radius around z. The spin around the vertical axis doesn't affect rolling and is
    // kept.
    const FVector3 spin = cross(FVector3::up, linearVelocity) * perRadius;
    angularVelocity = {spin.x, angularVelocity.y, spin.z};
}

void PoolBallPhysicsBody::resolveCollision(const FVector3& newPosition, const FVector3& newVelocity,
                                           const FVector3& newSpin) {
    position = newPosition;
    linearVelocity = newVelocity;
    angularVelocity = newSpin;
    isSleeping = false;
    // The flag is only switched on here; a ball that was flying remains so until someone clears
    // it.
    if (abs(newVelocity.y) > ballFlyVelocityThreshold) isFlying = true;
}

void PoolBallPhysicsBody::forceStop() {
    linearVelocity = angularVelocity = linearAccel = angularAccel = FVector3::zero;
    isFlying = false;
    angularDampingFactor = defaultAngularDampingFactor;
    isSleeping = true;
}

void PoolBallPhysicsBody::disablePhysics() {
    // Not repeatable without effect: each call lowers the ball once more.
    position += FVector3::down;
    isInPocket = true;
    pocketId = 0;
    forceStop();
}

void PoolBallPhysicsBody::integrate() {
    if (isSleeping) return;
    linearAccel = totalForce * ballMass->inverseMass;
    angularAccel = totalTorque * ballMass->inverseInertia;
    // Velocity is updated before position, so the ball already moves with the new velocity in this
    // step.
    linearVelocity += linearAccel * simulationStep;
    angularVelocity += angularAccel * simulationStep;
    // A downward acceleration means that nothing carries the full weight of the ball. This is
    // checked before damping can bring the speed under the threshold.
    if (linearAccel.y < Fix64::zero || abs(linearVelocity.y) > ballFlyVelocityThreshold) isFlying = true;
    linearVelocity = linearVelocity * defaultLinearDampingFactor;
    angularVelocity = angularVelocity * angularDampingFactor;
    position += linearVelocity * simulationStep;
    turn(simulationStep);
}

void PoolBallPhysicsBody::turn(Fix64 duration) {
    const FQuat spin{angularVelocity.x, angularVelocity.y, angularVelocity.z, Fix64::zero};
    rotation = rotation + spin * rotation * duration * Fix64::half;
}

void PoolBallPhysicsBody::onCompletingStep() {
    totalForce = totalTorque = FVector3::zero;
    // The thresholds are compared with squared speeds: a value of 0.0001 would stand for 0.01.
    const bool slow = lengthSquared(linearVelocity) < linearSleepThreshold;
    const bool still = lengthSquared(angularVelocity) < angularSleepThreshold;
    // A ball that rolls slowly loses the rest of its spin quickly.
    angularDampingFactor = slow && !still ? heavierAngularDampingFactor : defaultAngularDampingFactor;
    // A ball at the top of a jump can be slow and without spin, so a flying ball must not fall
    // asleep.
    if (slow && still && !isFlying) forceStop();
}

void PoolBallPhysicsBody::simpleForward(Fix64 delta) {
    if (isSleeping) return;
    // Uses the recorded accelerations instead of gathering forces again, and leaves the flying and
    // sleeping flags alone.
    linearVelocity += linearAccel * delta;
    angularVelocity += angularAccel * delta;
    linearVelocity = linearVelocity * defaultLinearDampingFactor;
    angularVelocity = angularVelocity * angularDampingFactor;
    position += linearVelocity * delta;
    // Extrapolating a falling ball could otherwise show it sunk into the cloth.
    position.y = clamp(position.y, radius, Fix64::maxValue);
    turn(delta);
}
