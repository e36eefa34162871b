/*
 * Derives factors of power from the cue's angle and the point it strikes.
 */
#include "game/table/shot/ShotSpinPower.h"

#include <algorithm>

namespace {
constexpr float lowCue = 30, highCue = 60;  // degrees
}

float ShotSpinPower::getShotSpinPower(Vec3 shotPoint, Vec3 cueBallPosition, float radius, float cueAngle) {
    const float height = (shotPoint.y - cueBallPosition.y) / radius;
    // Below the ball's centre the base is 0.5; half a radius above it 0.375, and from the top on
    // 0.25.
    const float base = height < 0 ? 0.5f : 0.5f - 0.25f * std::min(height, 1.f);
    return base * (cueAngle <= lowCue ? 0.9f : cueAngle <= highCue ? 0.5f : 1.1f);
}

float ShotSpinPower::getForceToApplyForPreviewLineSimulation(float cueAngle) {
    return cueAngle <= lowCue ? 0.5f : 0.95f;
}
