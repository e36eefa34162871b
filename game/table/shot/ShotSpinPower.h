// How much of a strike becomes spin: less on top of the ball, and less with a raised cue.
#pragma once
#include "engine/math/Vec.h"

namespace ShotSpinPower {

float getShotSpinPower(Vec3 shotPoint, Vec3 cueBallPosition, float radius, float cueAngle);
// The power that the preview assumes while nobody pulls the cue.
float getForceToApplyForPreviewLineSimulation(float cueAngle);

}  // namespace ShotSpinPower
