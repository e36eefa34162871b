#include "game/table/cameras/CameraSequence2D.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/meshes/TableShape.h"

void CameraSequence2D::beforeEnter() {
    AimCameraSequence::beforeEnter();
    place();
}

void CameraSequence2D::place() {
    const Camera* const camera = PoolCameraManager::instance()->gameCamera();
    if (!physicsManager || !camera) return;
    const TableShape& table = TableShape::ofSize(physicsManager->tableSize());
    const Vec2 size = table.outerHalf() * 2;
    const float width = camera->aspect() - left - right, height = 1 - top - bottom;
    const float metres = std::max(size.x / width, size.y / height) / fill;  // on the screen's height
    const float distance = metres / 2 / std::tan(vCam()->fieldOfView / 2 * degreesToRadians) + table.railHeight();
    transform().setPosition({(right - left) / 2 * metres, distance, (top - bottom) / 2 * metres});
}
