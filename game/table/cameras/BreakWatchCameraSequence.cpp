#include "game/table/cameras/BreakWatchCameraSequence.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/table/physics/PhysicsManager.h"

void BreakWatchCameraSequence::setGameControllers(PoolEngineManager& engine) {
    WatchCameraSequence::setGameControllers(engine);
    setPosition();
}

void BreakWatchCameraSequence::setPosition() {
    constexpr Vec3 center = PhysicsManager::TableCenter;
    Transform& dummy = dummyCamera->transform();
    dummy.setPosition(breakCamPosition->position());
    dummy.lookAt(center);
    dummy.setPosition({});
    transform().setPosition(center - dummy.forward() * getDistToPullBack(*dummyCamera));
    transform().lookAt(center);
}
