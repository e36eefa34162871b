#include "game/table/cameras/CameraSequence2D.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/meshes/TableShape.h"

void CameraSequence2D::describe(TypeDescription<CameraSequence2D>& type) {
    type.name("CameraSequence2D")
        .base<AimCameraSequence>()
        .field("left", &CameraSequence2D::left)
        .field("right", &CameraSequence2D::right)
        .field("top", &CameraSequence2D::top)
        .field("bottom", &CameraSequence2D::bottom)
        .field("fill", &CameraSequence2D::fill);
}

void CameraSequence2D::beforeEnter() {
    AimCameraSequence::beforeEnter();
    place();
}

void CameraSequence2D::place() {
    const Camera* const camera = PoolCameraManager::instance()->gameCamera();
    if (!physicsManager || !camera) return;
    const TableShape& table = TableShape::ofSize(physicsManager->tableSize());
    const bool isUpright = camera->aspect() < 1;
    const Vec2 size = (isUpright ? Vec2{table.outerHalf().y, table.outerHalf().x} : table.outerHalf()) * 2;
    const float unit = camera->aspect() / (isUpright ? 1080.f : 1920.f);  // as a share of the screen's height
    const float width = camera->aspect() - (left + right) * unit, height = 1 - (top + bottom) * unit;
    const float metres = std::max(size.x / width, size.y / height) / fill;  // on the screen's height
    const float distance = metres / 2 / std::tan(vCam()->fieldOfView / 2 * degreesToRadians) + table.railHeight();
    const float aside = (right - left) / 2 * unit * metres, up = (top - bottom) / 2 * unit * metres;
    vCam()->farClip = std::max(vCam()->farClip, distance + 1);  // a narrow window sees it from far away
    transform().setRotation(lookRotation(-Vec3::up(), isUpright ? Vec3::right() : Vec3::forward()));
    transform().setPosition(isUpright ? Vec3{up, distance, -aside} : Vec3{aside, distance, up});
}
