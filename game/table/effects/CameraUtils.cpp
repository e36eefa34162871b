/*
 * Finds the camera to look from among the match's camera manager, the menu table and the engine's
 * main camera. Nothing is kept between calls, so the answer follows a match or a menu table that
 * comes or goes, and callers must expect null.
 */
#include "game/table/effects/CameraUtils.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/room/MenuTable.h"

namespace {

Camera* matchCamera() {
    return PoolCameraManager::instanceValid() ? PoolCameraManager::instance()->gameCamera() : nullptr;
}
Camera* menuCamera() { return MenuTable::current() ? MenuTable::current()->environmentCamera() : nullptr; }
Transform* placeOf(Camera* camera) { return camera ? &camera->transform() : nullptr; }

}  // namespace

Camera* CameraUtils::getCurrentCamera() {
    return matchCamera() ? matchCamera() : menuCamera() ? menuCamera() : Camera::main();
}

Transform* CameraUtils::getCurrentCameraTransform() { return placeOf(getCurrentCamera()); }

CameraUtils::CameraSource CameraUtils::getCameraSource() {
    return menuCamera()    ? CameraSource::TableManager
           : matchCamera() ? CameraSource::CameraManager
                           : CameraSource::Unknown;
}

// Asks the named source alone, with no fallback to another: TableManager gives null once the menu
// table is gone.
Transform* CameraUtils::getCurrentCameraTransform(CameraSource source) {
    if (source == CameraSource::TableManager)
        return MenuTable::current() ? placeOf(MenuTable::current()->tableCamera()) : nullptr;
    return placeOf(source == CameraSource::CameraManager ? matchCamera() : Camera::main());
}
