/*
 * Converts vertical lens angles between the composed 9:16 frame and the real screen by scaling the
 * tangent of the half angle.
 */
#include "game/table/cameras/UprightLens.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

namespace {

// The visible extent grows with the tangent, not with the angle: 60 degrees widened by 1.125 gives
// about 66, not 67.5.
float widened(float degrees, float factor) {
    return 2 * std::atan(std::tan(degrees / 2 * degreesToRadians) * factor) * radiansToDegrees;
}

// Never below 1, so wider screens keep the angle. A 9:18 screen gives 0.5625 / 0.5 = 1.125.
float tallness(float screenAspect) { return std::max(UprightLens::aspect / screenAspect, 1.f); }

}  // namespace

float UprightLens::onScreen(float composed, float screenAspect) { return widened(composed, tallness(screenAspect)); }
float UprightLens::composed(float onScreen, float screenAspect) {
    return widened(onScreen, 1 / tallness(screenAspect));
}
