// A curve from its first to its last point, drawn towards the two in between.
#pragma once
#include <utility>

#include "engine/math/Vec.h"

struct CubicBezierCurve {
    Vec3 p0, p1, p2, p3;

    Vec3 getPosition(float t) const;  // t is cut to 0..1
    float getApproximateLength() const;
    static std::pair<CubicBezierCurve, CubicBezierCurve> split(const CubicBezierCurve& curve, float t);
};
