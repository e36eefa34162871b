/*
 * Works out how signs in the world stand to the camera. isCameraBlocked is a plain question
 * without state, which PocketTextController asks each frame to decide whether its sign may show.
 * FacePoolCamera acts by itself in the late stage and either copies the camera's rotation or turns
 * about one local axis.
 */
#include "game/table/effects/TableBillboards.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/CameraUtils.h"

void WorldUICameraFadeTrigger::describe(TypeDescription<WorldUICameraFadeTrigger>& type) {
    type.name("WorldUICameraFadeTrigger").base<Component>();
}

bool WorldUICameraFadeTrigger::isCameraBlocked() const {
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    if (!cameras || cameras->isIn2DView() || !cameras->gameCamera()) return false;
    const Vec3 way = cameras->gameCamera()->transform().position() - transform().position();
    // The reach is half the object's world width and a tenth more: at a scale of 2 the camera
    // blocks the sign within 1.1 units.
    return length(flatten(way)) < 1.1f * transform().worldScale().x / 2;
}

void describe(EnumDescription<FacePoolCameraRotationType>& type) {
    type.value("Normal", FacePoolCameraRotationType::Normal)
        .value("SingleAxis", FacePoolCameraRotationType::SingleAxis);
}
void describe(EnumDescription<SingleAxis>& type) {
    type.value("X", SingleAxis::X).value("Y", SingleAxis::Y).value("Z", SingleAxis::Z);
}

void FacePoolCamera::describe(TypeDescription<FacePoolCamera>& type) {
    type.name("FacePoolCamera")
        .base<Component>()
        .field("rotationType", &FacePoolCamera::rotationType)
        .field("singleAxis", &FacePoolCamera::singleAxis)
        .field("cameraOverride", &FacePoolCamera::cameraOverride);
}

void FacePoolCamera::onLate() {
    // The flag dates from the first frame, so an override that is null later leaves the object as
    // it stands instead of falling back to the current camera.
    const Transform* const camera = hasCameraOverride ? cameraOverride.get() : CameraUtils::getCurrentCameraTransform();
    if (!camera) return;
    if (rotationType == FacePoolCameraRotationType::Normal) return transform().setRotation(camera->rotation());

    const Object* const parent = object().parent();
    const Quat space = parent ? parent->transform().rotation() : Quat();
    const Vec3 origin = parent ? parent->transform().position() : Vec3();
    // The direction is taken in the parent's space because the angles are set as local ones. It
    // starts at the parent's position, so the object's own offset doesn't count.
    const Vec3 way = inverse(space) * (camera->position() - origin);
    // Measures from the second component of the offset, so each axis below puts its zero direction
    // there. For Y, a camera along the parent's x gives (0, 1) and an angle of 0, and one along z
    // gives (1, 0), a quarter turn.
    const auto angleOf = [](Vec2 offset) { return signedAngle(Vec2{0, 1}, offset); };
    Vec3 angles;
    if (singleAxis == SingleAxis::X) angles.x = angleOf({-way.z, way.y});
    if (singleAxis == SingleAxis::Y) angles.y = angleOf({way.z, way.x});
    if (singleAxis == SingleAxis::Z) angles.z = angleOf({way.x, way.y});
    transform().setLocalEulerAngles(angles);
}
