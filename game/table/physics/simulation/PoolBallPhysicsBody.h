// The moving state of one ball in the simulation, and what forces and collisions do to it.
#pragma once
#include <memory>
#include <vector>

#include "game/table/physics/numbers/FQuat.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/PoolPhysicsConstants.h"

enum class BodyType { Normal, Dead };  // a dead ball vanishes when another one touches it

struct BallMass {
    Fix64 mass, inverseMass, inverseInertia;
    Fix64 tableRollingFriction, tableSlidingFriction;  // the sizes of the two forces
    FVector3 gravityForce;

    explicit constexpr BallMass(Fix64 mass)
        : mass(mass),
          inverseMass(Fix64::one / mass),
          inverseInertia(PoolPhysicsConstants::inverseSphereInertiaFactor / mass /
                         PoolPhysicsConstants::poolBallRadiusSquared),
          tableRollingFriction(PoolPhysicsConstants::tableRollingFriction * mass * PoolPhysicsConstants::gravity),
          tableSlidingFriction(PoolPhysicsConstants::tableSlidingFriction * mass * PoolPhysicsConstants::gravity),
          gravityForce(FVector3{{}, -PoolPhysicsConstants::gravity, {}} * mass) {}
};
inline constexpr BallMass cueBallMass{PoolPhysicsConstants::cuePoolBallMass};
inline constexpr BallMass objectBallMass{PoolPhysicsConstants::poolBallMass};

// What a ball does at one moment: this is copied into reports and between the simulation and the scene.
struct BallMotion {
    FVector3 position;
    FQuat rotation;  // its length drifts; nothing here depends on it
    FVector3 linearVelocity, angularVelocity;
    FVector3 linearAccel, angularAccel;
    bool isSleeping = true;
    bool isFlying = false;  // off the cloth: it jumps, bounces or falls into a pocket
    bool isInPocket = false;
    int pocketId = 0;
    bool outOfTable = false;  // decided when the simulation ends
    BodyType bodyType = BodyType::Normal;

    bool operator==(const BallMotion&) const = default;
};

class PoolBallPhysicsBody : public BallMotion {
public:
    static constexpr Fix64 radius = PoolPhysicsConstants::poolBallRadius;
    const int id;                      // 0 is the cue ball
    FVector3 totalForce, totalTorque;  // gathered during the current step

    PoolBallPhysicsBody(const FVector3& position, const FQuat& rotation, int id);
    // A copy takes over the state, not the forces of the current step nor the damping in use.
    PoolBallPhysicsBody(const PoolBallPhysicsBody& other);
    PoolBallPhysicsBody& operator=(const PoolBallPhysicsBody&) = delete;
    const BallMotion& motion() const { return *this; }
    void copyState(const BallMotion& other) { static_cast<BallMotion&>(*this) = other; }

    const BallMass& mass() const { return *ballMass; }
    bool isCueBall() const { return id == 0; }
    bool isDeadBall() const { return bodyType == BodyType::Dead; }
    bool jumpedOutOfTable() const { return !isInPocket && position.y < Fix64::zero; }

    void addForce(const FVector3& force);
    void addForceAtPoint(const FVector3& force, const FVector3& point);
    // Torques and angular impulses don't wake the ball.
    void addTorque(const FVector3& torque) { totalTorque += torque; }
    void addTorqueAtPoint(const FVector3& force, const FVector3& point);
    void addImpulse(const FVector3& impulse);
    void addAngularImpulseAtPoint(const FVector3& impulse, const FVector3& point);
    void addImpulseAtPoint(const FVector3& impulse, const FVector3& point);

    void setToRolling();
    void resolveCollision(const FVector3& newPosition, const FVector3& newVelocity, const FVector3& newSpin);
    void forceStop();
    // Takes the ball out of the game: it lies a metre below the table and counts as pocketed.
    void disablePhysics();

    void integrate();
    void onCompletingStep();
    // Moves the ball on from a recorded state, for pictures between two steps.
    void simpleForward(Fix64 delta);

private:
    void turn(Fix64 duration);

    const BallMass* ballMass;
    Fix64 angularDampingFactor = PoolPhysicsConstants::defaultAngularDampingFactor;
};

// The simulation and the reports share the balls; who is who is told by identity.
using BallBody = std::shared_ptr<PoolBallPhysicsBody>;
using BallBodies = std::vector<BallBody>;
