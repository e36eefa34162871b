/*
 * Finds the size in pixels by projecting a second point beside the first and comparing their
 * screen x.
 */
#include "game/table/render/postfx/FakeAAUtils.h"

#include <cmath>

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"

Vec4 FakeAAUtils::getFakeAAData(const Transform& transform, const Camera& camera) {
    const Matrix4 view = camera.viewMatrix();
    const Vec3 position = transform.position(), screen = camera.worldToScreen(position);
    // Stepping aside in view space keeps the depth the same, whichever way the camera faces.
    const Vec3 beside = inverse(view).transformPoint(view.transformPoint(position) + Vec3{0.035f, 0, 0});
    return {screen.x, screen.y, std::abs(camera.worldToScreen(beside).x - screen.x), 1};
}
