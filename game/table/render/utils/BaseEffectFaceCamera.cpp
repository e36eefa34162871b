/*
 * Turns an effect either fully parallel to the camera's view or about a single axis of its parent,
 * by reducing the camera's direction to a flat offset and that to an angle.
 */
#include "game/table/render/utils/BaseEffectFaceCamera.h"

#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"

void BaseEffectFaceCamera::faceCamera(const Transform& camera) {
    transform().lookAt(transform().position() + camera.forward(), camera.up());
}

void BaseEffectFaceCamera::faceTargetAroundSingleAxis(const Transform& camera, AxisType axis) {
    const Object* const parent = object().parent();
    // The angle is measured in the parent's axes and set as a local one, so without a parent there
    // is nothing to measure against.
    if (!parent) return;
    const Transform& own = parent->transform();
    const Vec3 way = camera.position() - own.position();
    Vec3 angles;
    if (axis == AxisType::X)
        angles.x = getAngleFromLocalOffset(way, -own.forward(), own.up());
    else if (axis == AxisType::Y)
        angles.y = getAngleFromLocalOffset(way, own.forward(), own.right());
    else
        angles.z = getAngleFromLocalOffset(way, own.right(), own.up());
    transform().setLocalEulerAngles(angles);
}

float BaseEffectFaceCamera::getAngleFromLocalOffset(Vec2 offset) {
    // An offset of (1, 1) gives -45 and (-1, 1) gives 45. Subtracting from 0 avoids a negative
    // zero, so straight down is 180 and not -180.
    return length(offset) < 1e-15f ? 0 : std::atan2(0 - offset.x, offset.y) * 180 / pi;
}
float BaseEffectFaceCamera::getAngleFromLocalOffset(Vec3 displacement, Vec3 horizontalAxis, Vec3 verticalAxis) {
    return getAngleFromLocalOffset({dot(displacement, horizontalAxis), dot(displacement, verticalAxis)});
}
