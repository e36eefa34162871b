/*
 * Does the vector work that needs roots or angles: blending, stepping, measuring and projecting.
 * The overloads for Vec2 and Vec3 share templates, so a change to one of those reaches both sizes.
 * Vectors next to zero have no direction, and each function that needs one has its own way out
 * before it divides. Angles are radians in the turning functions and degrees in angle and
 * signedAngle.
 */
#include "engine/math/Vec.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

namespace {

// C libraries differ in the last bit of a float's arc cosine, but hardly ever in that of a double's that is rounded.
float arcCosine(float x) { return static_cast<float>(std::acos(static_cast<double>(std::clamp(x, -1.0f, 1.0f)))); }

// Two directions of length 1: `from` turned towards `to`. Opposite ones turn about any axis across them.
Vec3 turned(Vec3 from, Vec3 to, float radians) {
    // What remains of `to` without its part along `from` is at right angles to `from`, so cosine
    // and sine can mix the two.
    Vec3 across = normalize(to - from * dot(from, to));
    // The helper axis must not run along `from`, or the cross product would vanish; right serves
    // unless `from` leans strongly to x.
    if (across == Vec3()) across = normalize(cross(from, std::fabs(from.x) < 0.7f ? Vec3::right() : Vec3::up()));
    return from * stableCos(radians) + across * stableSin(radians);
}

template<class V>
V stepTowards(V from, V to, float maxStep) {
    const V way = to - from;
    const float squared = squaredLength(way);
    // The sign is checked first because a negative step moves away from the target: squared, -5
    // would pass for a step long enough to reach it. Returning `to` itself also ends exactly on it
    // and avoids dividing by 0.
    if (squared == 0 || (maxStep >= 0 && squared <= maxStep * maxStep)) return to;
    return from + way / std::sqrt(squared) * maxStep;
}

template<class V>
float angleBetween(V a, V b) {
    const float lengths = std::sqrt(squaredLength(a) * squaredLength(b));
    return lengths < 1e-15f ? 0 : arcCosine(dot(a, b) / lengths) * radiansToDegrees;
}

template<class V>
V shortened(V v, float maxLength) {
    const float squared = squaredLength(v);
    return squared > maxLength * maxLength ? v / std::sqrt(squared) * maxLength : v;
}

}  // namespace

Vec2 lerp(Vec2 a, Vec2 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
Vec3 lerp(Vec3 a, Vec3 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
Vec4 lerp(Vec4 a, Vec4 b, float t) { return lerpUnclamped(a, b, clamp01(t)); }

Vec3 slerp(Vec3 a, Vec3 b, float t) { return slerpUnclamped(a, b, clamp01(t)); }

Vec3 slerpUnclamped(Vec3 a, Vec3 b, float t) {
    const Vec3 from = normalize(a), to = normalize(b);
    const float cosine = dot(from, to);
    // Without two directions, or with nearly the same one, there is no arc to follow and a
    // straight blend does. Opposite directions go on to `turned`, which finds an axis.
    if (from == Vec3() || to == Vec3() || cosine > 0.99999f) return lerpUnclamped(a, b, t);
    // Halfway from (1, 0, 0) to (0, 0, 3) the direction has turned by 45 degrees and the length is
    // 2.
    return turned(from, to, arcCosine(cosine) * t) * lerpUnclamped(length(a), length(b), t);
}

Vec2 moveTowards(Vec2 from, Vec2 to, float maxStep) { return stepTowards(from, to, maxStep); }
Vec3 moveTowards(Vec3 from, Vec3 to, float maxStep) { return stepTowards(from, to, maxStep); }

Vec3 rotateTowards(Vec3 from, Vec3 to, float maxRadians, float maxLengthChange) {
    const Vec3 start = normalize(from), end = normalize(to);
    if (start == Vec3() || end == Vec3()) return moveTowards(from, to, maxLengthChange);
    const float whole = arcCosine(dot(start, end));
    const float length = moveTowards(::length(from), ::length(to), maxLengthChange);
    // When the length has arrived as well, `to` is returned as it is, so that comparing with ==
    // can tell the end of the movement.
    if (whole <= maxRadians) return length == ::length(to) ? to : end * length;
    // A negative step turns away, up to the opposite direction.
    return turned(start, end, std::max(maxRadians, whole - pi)) * length;
}

float angle(Vec2 a, Vec2 b) { return angleBetween(a, b); }
float angle(Vec3 a, Vec3 b) { return angleBetween(a, b); }

float signedAngle(Vec2 from, Vec2 to) { return from.x * to.y - from.y * to.x < 0 ? -angle(from, to) : angle(from, to); }
float signedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    // The axis decides only the sign; the size is the full angle between the vectors, not the one
    // seen along the axis.
    return dot(axis, cross(from, to)) < 0 ? -angle(from, to) : angle(from, to);
}

Vec3 project(Vec3 v, Vec3 onto) {
    const float squared = squaredLength(onto);
    // A vector this short gives zero, so projectOnPlane then returns v unchanged.
    return squared < 1e-15f ? Vec3() : onto * (dot(v, onto) / squared);
}
Vec3 projectOnPlane(Vec3 v, Vec3 normal) { return v - project(v, normal); }

Vec2 clampLength(Vec2 v, float maxLength) { return shortened(v, maxLength); }
Vec3 clampLength(Vec3 v, float maxLength) { return shortened(v, maxLength); }
