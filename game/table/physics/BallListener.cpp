/*
 * Turns what happens to one ball into events on the shared PhysicsManager, with the ball itself as
 * the first argument. State such as hitShapeId is written before an event is raised, so listeners
 * see the new value. onInitializing must come first, because it fetches the physics that most
 * other methods read.
 */
#include "game/table/physics/BallListener.h"

#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/BallInputControl.h"

void BallListener::describe(TypeDescription<BallListener>& type) {
    type.name("BallListener")
        .base<Component>()
        .field("ballSphereCollider", &BallListener::ballSphereCollider)
        .field("ballInputControl", &BallListener::ballInputControl);
}

Vec3 BallListener::normalizedVelocity() const { return ballPhysics->velocity() / physicsManager->ballMaxVelocity(); }

PocketListener* BallListener::getPocket() const {
    // The id is -1 while the ball is in no pocket, and a negative one must not reach the list.
    if (!ballInPocket() || pocketId() < 0) return nullptr;
    return physicsManager->pocketListeners.at(pocketId()).get();
}

void BallListener::setInPocketState(bool inPocket, int pocketId) {
    ballPhysics->SyncBallInPocketState(inPocket, pocketId);
}

void BallListener::onInitializing(bool allowInputDragging) {
    ballPhysics = getComponent<DeterminsticBallPhysicsHandler>();
    // The physics gets its ball's id before any state is written to it. The lines after it wipe
    // what an earlier rack left behind.
    ballPhysics->init(poolBall->id);
    setInPocketState(false, -1);
    hitShapeId = hitNothing;
    allowInputControl(allowInputDragging);
}

void BallListener::allowInputControl(bool allow) {
    // The input control is optional; a ball without one ignores this.
    if (ballInputControl) ballInputControl->init(allow);
}
void BallListener::changePoolBallInputRadius(bool maximum) {
    if (ballInputControl) ballInputControl->changePoolBallInputRadius(maximum);
}

void BallListener::updateColliderRadius() { ballSphereCollider->setRadius(radius()); }

void BallListener::OnHitBall(BallListener& other, Vec3 contactPoint, Fix64 time) {
    hitShapeId = other.poolBall->id;
    // The time is noted for both balls, but hitShapeId only for this one; the other ball's changes
    // in a call of its own.
    contactTime = other.contactTime = time;
    physicsManager->OnBallHitBall.raise(*this, other, contactPoint);
}

void BallListener::OnHitBoard() {
    hitShapeId = hitCushion;
    physicsManager->OnBallHitBoard.raise(*this);
}

// Passes the rail on without touching hitShapeId, which OnHitBoard sets.
void BallListener::OnHitRail(int railId) { physicsManager->OnBallHitRail.raise(*this, railId); }

void BallListener::OnEnterPocket(PocketListener& pocket) {
    hitShapeId = hitNothing;
    physicsManager->OnBallHitPocket.raise(*this, pocket);
}

void BallListener::OnMove() {
    physicsManager->OnBallMove.raise(*this, transform().position(), ballPhysics->velocity(),
                                     ballPhysics->angularVelocity());
}
void BallListener::OnStartMove() {
    physicsManager->OnBallStartMove.raise(*this, transform().position(), ballPhysics->velocity(),
                                          ballPhysics->angularVelocity());
}
void BallListener::OnStopMove() { physicsManager->OnBallStopMove.raise(*this); }

void BallListener::OnBallOutofTable() { physicsManager->onBallJumpOutOfTable.raise(*this); }

void BallListener::OnBallMove() {
    // The scene is brought in line with the physics first, because OnMove reports the position
    // from the transform.
    ballPhysics->SyncSceneTransform();
    poolBall->syncBodyProperties();
    OnMove();
}

void BallListener::onBallClick() { physicsManager->OnBallClick.raise(*this); }
void BallListener::onCompletingInputDrag() { physicsManager->onBallStopDrag.raise(*this); }
