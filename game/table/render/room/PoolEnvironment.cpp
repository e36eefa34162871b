#include "game/table/render/room/PoolEnvironment.h"

#include "engine/base/TypeDescription.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraManager.h"

void PoolEnvironment::describe(TypeDescription<PoolEnvironment>& type) {
    type.name("PoolEnvironment")
        .base<Component>()
        .field("roomSetup", &PoolEnvironment::roomSetup)
        .field("editorLightRigRoot", &PoolEnvironment::editorLightRigRoot);
}

void PoolEnvironment::onFirstFrame() {
    if (editorLightRigRoot) destroy(&editorLightRigRoot->object());
    if (roomSetup && PoolCameraManager::instanceValid())
        PoolCameraManager::instance()->applyRoomSettings(roomSetup->CameraSetup);
}
