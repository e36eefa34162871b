// The collider object of a ball: it knows the ball's physics and passes on what happens to it.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/physics/DeterminsticBallPhysicsHandler.h"

class BallInputControl;
class PhysicsManager;
class PocketListener;
class PoolBall;
class SphereCollider;

class BallListener : public Component {
public:
    static void describe(TypeDescription<BallListener>& type);
    static constexpr int hitCushion = -1, hitNothing = -2;

    Ref<PoolBall> poolBall;
    Ref<PhysicsManager> physicsManager;
    Ref<DeterminsticBallPhysicsHandler> ballPhysics;
    Ref<SphereCollider> ballSphereCollider;
    Ref<BallInputControl> ballInputControl;
    int hitShapeId = hitNothing;  // what the ball touched last: a ball's id or one of the above
    Fix64 contactTime;            // of its last contact with a ball, in seconds of the shot's playback

    PoolBallPhysicsBody& body() const { return *ballPhysics->body; }
    int pocketId() const { return body().pocketId; }
    bool ballInPocket() const { return body().isInPocket; }
    bool jumpedOutOfTable() const { return body().jumpedOutOfTable(); }
    bool inMove() const { return !body().isSleeping; }
    float radius() const { return ballPhysics->radius(); }
    Vec3 normalizedVelocity() const;  // as a share of the fastest shot's
    PocketListener* getPocket() const;
    void setInPocketState(bool inPocket, int pocketId);

    void onInitializing(bool allowInputDragging);
    void updateColliderRadius();
    void allowInputControl(bool allow);
    void changePoolBallInputRadius(bool maximum);

    // Told by the playback of a shot.
    void OnHitBall(BallListener& other, Vec3 contactPoint, Fix64 time);
    void OnHitBoard();
    void OnHitRail(int railId);
    void OnEnterPocket(PocketListener& pocket);
    void OnMove();
    void OnStartMove();
    void OnStopMove();
    void OnBallOutofTable();

    // Told by whoever lets the player touch the ball. After `OnBallMove` both machines of a match have the same pose.
    void OnBallMove();
    void onBallClick();
    void onCompletingInputDrag();
};
