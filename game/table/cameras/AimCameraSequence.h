// The views in which the player aims.
#pragma once
#include "engine/math/Vec.h"
#include "game/table/cameras/PoolCameraSequence.h"

class RuzuDuzuPlayer;

class AimCameraSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<AimCameraSequence>& type);
    static constexpr float DEFAULT_LOOKAT_OFFSET = 0.08f;

    // Behind the target against `forward`, `camAngle` degrees above it. The first two keep to the horizontal part of
    // `forward`, the others tilt with it.
    static Vec3 getCamLookAt(Vec3 targetPosition, Vec3 forward, float lookAtOffsetFromTargetPosition);
    static Vec3 getCamPosition(Vec3 targetPosition, Vec3 forward, float camAngle, float camDistance);
    virtual Vec3 getRotatedCamLookAt(Vec3 targetPosition, Vec3 forward, float lookAtOffsetFromTargetPosition) const;
    virtual Vec3 getRotatedCamPosition(Vec3 targetPosition, Vec3 forward, float camAngle, float camDistance) const;

    // After each change of aim by the player, and after each new preview.
    virtual void onChangingAimDirection() {}
    void onHidingAimLine(const RuzuDuzuPlayer* player) const;

    void beforeEnter() override;
    void beforeExit() override;
};
