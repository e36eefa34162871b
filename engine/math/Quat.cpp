/*
 * Makes rotations from angles, axes and directions, takes them apart again and blends between
 * them. Since q and -q are the same turn, angle and the blends use the sign of the dot product to
 * go the short way. The angle and slerp functions read that product as a cosine, so they expect
 * quaternions of length 1. A forward direction or an axis too short to use gives no rotation.
 * rotateTowards rests on angle to measure the way and on slerpUnclamped to go a part of it.
 */
#include "engine/math/Quat.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

namespace {

// Through double, since C libraries differ in the last bit of a float.
float arcCosine(float x) { return static_cast<float>(std::acos(static_cast<double>(x))); }

Quat scaled(Quat q, float s) { return {q.x * s, q.y * s, q.z * s, q.w * s}; }
Quat sum(Quat a, Quat b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }

// Brings an angle into 0 to below 360: -90 becomes 270, and a full 360, which twice an arc tangent
// can reach, becomes 0.
float positiveDegrees(double radians) {
    const float degrees = static_cast<float>(radians * 57.29577951308232);
    if (degrees >= 0) return degrees < 360 ? degrees : degrees - 360;
    // Rounding leaves a hair below 0 where 0 is meant; as 359.9999 it would look like a full turn.
    return degrees > -0.0001f ? 0 : degrees + 360;
}

// The rotation whose matrix has these columns, which are at right angles and of length 1.
Quat fromAxes(Vec3 right, Vec3 up, Vec3 forward) {
    // For a rotation this sum is 4 * w * w - 1, so above 0 w is large enough to divide by.
    // Otherwise the largest of the three diagonal values picks the component to start from, which
    // keeps s well away from 0 in every branch.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x >= up.y && right.x >= forward.z) {
        const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (right.y + up.x) / s, (right.z + forward.x) / s, (up.z - forward.y) / s};
    }
    if (up.y >= forward.z) {
        const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(right.y + up.x) / s, s / 4, (up.z + forward.y) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(right.z + forward.x) / s, (up.z + forward.y) / s, s / 4, (right.y - up.x) / s};
}

}  // namespace

Quat normalize(Quat q) {
    const float squared = dot(q, q);
    if (std::fabs(squared - 1) <= 1e-6f) return q;
    const float length = std::sqrt(squared);
    // Lengths that are tiny, infinite or NaN all end as no rotation, so a broken quaternion
    // doesn't spread.
    return length > 1e-5f && std::isfinite(length) ? scaled(q, 1 / length) : Quat();
}

Quat angleAxis(float degrees, Vec3 axis) {
    const Vec3 direction = normalize(axis);
    if (direction == Vec3()) return {};
    const float half = degrees * degreesToRadians * 0.5f;
    const Vec3 v = direction * stableSin(half);
    return {v.x, v.y, v.z, stableCos(half)};
}

Quat euler(float x, float y, float z) { return euler(Vec3{x, y, z}); }

Quat euler(Vec3 degrees) {
    const Vec3 half = degrees * degreesToRadians * 0.5f;
    const float sx = stableSin(half.x), cx = stableCos(half.x);
    const float sy = stableSin(half.y), cy = stableCos(half.y);
    const float sz = stableSin(half.z), cz = stableCos(half.z);
    // The product of the turns about y, x and z, written out. For (0, 90, 0) both sy and cy are
    // 0.7071, which gives (0, 0.7071, 0, 0.7071).
    return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz,
            cy * cx * cz + sy * sx * sz};
}

Vec3 eulerAngles(Quat q) {
    const double x = q.x, y = q.y, z = q.z, w = q.w;
    // Dividing by the squared length makes the sine right for quaternions of other lengths too;
    // the arc tangents below need only the ratio of their arguments.
    const double size = x * x + y * y + z * z + w * w;
    if (size == 0) return {};
    // How far forward points down, and what is left of it on the floor.
    const double down = 2 * (w * x - y * z) / size;
    if (std::fabs(down) > 0.999999999) {  // straight up or down: y and z turn about the same axis, so y takes it all
        // Straight down gives x = 90, straight up gives -90 and so 270.
        return {positiveDegrees(std::copysign(std::acos(0.0), down)), positiveDegrees(2 * std::atan2(y, w)), 0};
    }
    return {positiveDegrees(std::asin(down)),
            positiveDegrees(std::atan2(2 * (x * z + w * y), w * w - x * x - y * y + z * z)),
            positiveDegrees(std::atan2(2 * (x * y + w * z), w * w - x * x + y * y - z * z))};
}

Quat lookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = normalize(forward);
    if (z == Vec3()) return {};
    const Vec3 x = normalize(cross(normalize(up), z));
    // No sideways axis is left when `up` is zero or runs along `forward`.
    if (x == Vec3()) return fromToRotation(Vec3::forward(), z);
    // The up axis is computed anew from the other two, because the given `up` may lean and
    // fromAxes needs right angles.
    return normalize(fromAxes(x, cross(z, x), z));
}

Quat fromToRotation(Vec3 from, Vec3 to) {
    const Vec3 a = normalize(from), b = normalize(to);
    if (a == Vec3() || b == Vec3()) return {};
    const float cosine = dot(a, b);
    // Here the cross product and 1 + cosine both shrink to nothing, so the formula below would
    // have no axis left.
    if (cosine < -0.999999f) {  // half a turn about any axis across; the one next to `up` keeps things upright
        const Vec3 axis = projectOnPlane(Vec3::up(), a);
        return angleAxis(180, squaredLength(axis) > 1e-6f ? axis : Vec3::right());
    }
    const Vec3 axis = cross(a, b);
    // The cross product has the length of the sine, and sine and 1 + cosine stand in the ratio of
    // the half angle's sine and cosine. Normalizing thus halves the angle without trigonometry: at
    // 90 degrees both are 1 and become 0.7071, which is right for 45.
    return normalize(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

float angle(Quat a, Quat b) {
    const float cosine = std::min(std::fabs(dot(a, b)), 1.0f);
    // Turns of less than about 0.16 degrees count as 0, since the arc cosine is mostly rounding
    // noise there.
    return cosine > 0.999999f ? 0 : arcCosine(cosine) * 2 * radiansToDegrees;
}

Quat lerp(Quat a, Quat b, float t) {
    if (t <= 0) return a;
    if (t >= 1) return b;
    // Flipping the sign of b's share keeps the turn it stands for but takes the short way to it.
    return normalize(sum(scaled(a, 1 - t), scaled(b, dot(a, b) < 0 ? -t : t)));
}

Quat slerp(Quat a, Quat b, float t) {
    if (t <= 0) return a;
    return t >= 1 ? b : slerpUnclamped(a, b, t);
}

Quat slerpUnclamped(Quat a, Quat b, float t) {
    float cosine = dot(a, b);
    if (cosine < 0) {
        cosine = -cosine;
        b = scaled(b, -1);
    }
    // Close together the sine below nears 0, and a straight blend is as good. It also keeps a
    // cosine rounded to above 1 away from the arc cosine.
    if (cosine > 0.9995f) return normalize(sum(scaled(a, 1 - t), scaled(b, t)));
    const float whole = arcCosine(cosine);
    const float sine = stableSin(whole);
    return normalize(sum(scaled(a, stableSin((1 - t) * whole) / sine), scaled(b, stableSin(t * whole) / sine)));
}

Quat rotateTowards(Quat from, Quat to, float maxDegrees) {
    const float whole = angle(from, to);
    // With 90 degrees between them and a step of 30, t is a third. Equal rotations have a whole of
    // 0 and return `to` before the division, as long as maxDegrees isn't negative.
    return whole <= maxDegrees ? to : slerpUnclamped(from, to, maxDegrees / whole);
}
