/*
 * Looks straight down on the table and picks the height at which it just fits between the
 * controls. The view is worked out anew on entry and on each frame, from the screen's shape, its
 * safe area and the table's size. The same calculation serves other cameras through frame, each
 * with its own aspect.
 */
#include "game/table/cameras/CameraSequence2D.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/UprightLens.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/render/meshes/TableShape.h"

void CameraSequence2D::describe(TypeDescription<CameraSequence2D>& type) {
    type.name("CameraSequence2D")
        .base<AimCameraSequence>()
        .field("side", &CameraSequence2D::side)
        .field("top", &CameraSequence2D::top)
        .field("bottom", &CameraSequence2D::bottom);
}

void CameraSequence2D::beforeEnter() {
    AimCameraSequence::beforeEnter();
    place();
}

void CameraSequence2D::place() {
    const Camera* const camera = PoolCameraManager::instance()->gameCamera();
    if (!physicsManager || !camera) return;
    place(transform(), camera->aspect());
    // Only ever raised, so that the view reaches 1 below height zero however high the eye goes.
    vCam()->farClip = std::max(vCam()->farClip, transform().position().y + 1);
}

void CameraSequence2D::frame(Camera& camera) const {
    if (!physicsManager) return;
    // place reckons with this same converted lens; if the two differed, the table would not fit.
    camera.fieldOfView = UprightLens::onScreen(vCam()->fieldOfView, camera.aspect());
    place(camera.transform(), camera.aspect());
}

void CameraSequence2D::place(Transform& eye, float aspect) const {
    constexpr Vec2 leastScreen{1080, 1920};  // units
    const TableShape& table = TableShape::ofSize(physicsManager->tableSize());
    // The screen is at least 1080 by 1920 units: an aspect of 0.45 gives 2400 high, and 0.75 gives
    // 1920 high and 1440 wide.
    const float height = std::max(leastScreen.y, leastScreen.x / aspect);
    const Rect safe = Screen::safeArea();
    const float above = top + (1 - safe.max().y / Screen::size().y) * height;
    const float below = bottom + safe.y / Screen::size().y * height;
    const Vec2 room{height * aspect - 2 * side, height - above - below};
    // The larger ratio wins, so both directions fit. The table's x axis runs up the screen, hence
    // x against room.y.
    const float metresAUnit = 2 * std::max(table.outerHalf().y / room.x, table.outerHalf().x / room.y);
    const float lens = UprightLens::onScreen(vCam()->fieldOfView, aspect);
    // The rail height is added because the fit is meant for the top of the rails.
    const float distance = height * metresAUnit / 2 / std::tan(lens / 2 * degreesToRadians) + table.railHeight();
    eye.setRotation(lookRotation(-Vec3::up(), Vec3::right()));
    // Uneven controls shift the eye: 300 above and 240 below move it 30 units up the screen, so
    // the table appears 30 lower.
    eye.setPosition({(above - below) / 2 * metresAUnit, distance, 0});
}
