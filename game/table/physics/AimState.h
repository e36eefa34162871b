// How the player aimed at the moment of the shot: for the rules' stars, the statistics and the cameras.
#pragma once
#include <optional>

#include "engine/math/Vec.h"
#include "game/table/cameras/CamUsageInfo.h"

struct AimState {
    Vec3 cueBallPosition;
    std::optional<Vec3> targetBallPosition;  // of the ball that the aim line hits
    Vec3 targetBallDirection;
    Vec3 cueBallHitDirection;
    Vec3 cuePivotForward;
    Vec3 shotPoint, shotImpulse;
    float cueVerticalAngle = 0;
    float forceApplied = 0;  // the power slider's value
    double timeTakenByUserToPlayTheShot = 0;
    CamUsageInfo camStatusWhileAiming;

    bool isHitAwayFromCenter(Vec3 point) const;
    bool isUsingEnglish() const { return isHitAwayFromCenter(shotPoint); }
    bool isIn3DCamMode() const { return camStatusWhileAiming.camMode == CamMode::ThreeD; }
    bool isInZoomView() const { return camStatusWhileAiming.inZoomView; }
    bool isCueStickTilted() const { return cueVerticalAngle > 0; }
    // In degrees, with a sign; none without a ball to hit.
    std::optional<float> getCutAngle() const;
};
