// Extra forces of a shot. When all balls rest, each gets its chance to set them moving again.
#pragma once
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

class IMiscForce {
public:
    virtual ~IMiscForce() = default;
    virtual FVector3 pointOfOrigin() const = 0;
    virtual bool canApplyForce(const BallBodies& balls) const = 0;
    // Whether it was applied.
    virtual bool applyForce(const BallBodies& balls) = 0;
};

// A trap ring: once in a shot it pushes the balls around it away when the cue ball comes to rest inside.
class FNoStopForce : public IMiscForce {
public:
    FNoStopForce(const FVector3& position, Fix64 radius) : origin(position.flat()), radius(radius) {}

    FVector3 pointOfOrigin() const override { return origin; }
    bool canApplyForce(const BallBodies& balls) const override;
    bool applyForce(const BallBodies& balls) override;

private:
    bool isWithin(const FVector3& position, Fix64 distance) const;
    void push(PoolBallPhysicsBody& ball) const;

    FVector3 origin;
    Fix64 radius;
    bool active = true;
};

using MiscForces = std::vector<std::shared_ptr<IMiscForce>>;
