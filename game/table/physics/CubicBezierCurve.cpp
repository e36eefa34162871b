/*
 * Evaluates a cubic curve, estimates its length as the mean of the end-to-end chord and the
 * control polygon, and cuts it in two.
 */
#include "game/table/physics/CubicBezierCurve.h"

#include <algorithm>

Vec3 CubicBezierCurve::getPosition(float t) const {
    t = std::clamp(t, 0.f, 1.f);
    const float a = t * t, b = t * a;
    return p0 * (a * 3 - b - t * 3 + 1) + p1 * (t * 3 + (b * 3 + a * -6)) + p2 * (a * 3 - b * 3) + p3 * b;
}

float CubicBezierCurve::getApproximateLength() const {
    return (distance(p3, p0) + (distance(p0, p1) + distance(p1, p2) + distance(p2, p3))) * 0.5f;
}

// Repeated interpolation yields both halves, which share middle and so join without a gap; unlike
// getPosition, it does not clamp t.
std::pair<CubicBezierCurve, CubicBezierCurve> CubicBezierCurve::split(const CubicBezierCurve& curve, float t) {
    const auto& [p0, p1, p2, p3] = curve;
    const Vec3 p01 = lerp(p0, p1, t), p12 = lerp(p1, p2, t), p23 = lerp(p2, p3, t);
    const Vec3 p012 = lerp(p01, p12, t), p123 = lerp(p12, p23, t), middle = lerp(p012, p123, t);
    return {{p0, p01, p012, middle}, {middle, p123, p23, p3}};
}
