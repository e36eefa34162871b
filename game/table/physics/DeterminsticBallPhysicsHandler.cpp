/*
 * Ties a collider object to a body of the simulation: init creates the body from the object's
 * pose, and the sync calls copy later changes into it. init must come first, because the other
 * calls use body unchecked.
 */
#include "game/table/physics/DeterminsticBallPhysicsHandler.h"

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void DeterminsticBallPhysicsHandler::describe(TypeDescription<DeterminsticBallPhysicsHandler>& type) {
    type.name("DeterminsticBallPhysicsHandler").base<Component>();
}

void DeterminsticBallPhysicsHandler::init(int ballId) {
    body = std::make_shared<PoolBallPhysicsBody>(FVector3::from(transform().position()),
                                                 FQuat::from(transform().rotation()), ballId);
}

// Read from the object, whereas velocity comes from the body.
Vec3 DeterminsticBallPhysicsHandler::position() const { return transform().position(); }

void DeterminsticBallPhysicsHandler::SyncSceneTransform() {
    body->position = FVector3::from(transform().position());
    body->rotation = FQuat::from(transform().rotation());
}

void DeterminsticBallPhysicsHandler::SyncBallInPocketState(bool inPocket, int pocketId) {
    body->isInPocket = inPocket;
    body->pocketId = pocketId;
}
