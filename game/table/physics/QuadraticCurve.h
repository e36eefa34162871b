// A smooth path through points, on which a pocketed ball rolls.
#pragma once
#include <span>

#include "engine/math/Vec.h"

namespace QuadraticCurve {

float CalculateLength(std::span<const Vec3> nodes);
// At a share of the length, from 0 to 1.
Vec3 CalculateValue(float time01, std::span<const Vec3> nodes);

}  // namespace QuadraticCurve
