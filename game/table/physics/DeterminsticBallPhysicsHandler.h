// Holds the body of a ball and carries poses between it and the ball's collider object.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/physics/simulation/PoolBallPhysicsBody.h"

class DeterminsticBallPhysicsHandler : public Component {
public:
    static void describe(TypeDescription<DeterminsticBallPhysicsHandler>& type);

    void init(int ballId);  // a new body that rests where the object lies
    BallBody body;

    Vec3 position() const;
    Vec3 velocity() const { return body->linearVelocity.to<Vec3>(); }
    Vec3 angularVelocity() const { return body->angularVelocity.to<Vec3>(); }
    float mass() const { return static_cast<float>(body->mass().mass); }
    float radius() const { return static_cast<float>(body->radius); }
    bool sleeping() const { return body->isSleeping; }
    bool flying() const { return body->isFlying; }

    void SyncSceneTransform();  // the body takes the pose of the scene
    void SyncBallInPocketState(bool inPocket, int pocketId);
};
