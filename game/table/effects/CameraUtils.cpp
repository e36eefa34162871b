#include "game/table/effects/CameraUtils.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraManager.h"

Camera* CameraUtils::getCurrentCamera() {
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    Camera* const camera = cameras ? cameras->gameCamera() : nullptr;
    return camera ? camera : Camera::main();
}

Transform* CameraUtils::getCurrentCameraTransform() {
    Camera* const camera = getCurrentCamera();
    return camera ? &camera->transform() : nullptr;
}
