// Rotations in a left-handed space, angles in degrees: +90 about y turns forward (+z) to right (+x).
#pragma once
#include "engine/math/Vec.h"

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    // a * b turns by b first, then by a.
    constexpr Quat operator*(Quat o) const {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
                w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    constexpr Vec3 operator*(Vec3 v) const {
        const float x2 = x * 2, y2 = y * 2, z2 = z * 2;
        const float xx = x * x2, yy = y * y2, zz = z * z2;
        const float xy = x * y2, xz = x * z2, yz = y * z2;
        const float wx = w * x2, wy = w * y2, wz = w * z2;
        return {(1 - (yy + zz)) * v.x + (xy - wz) * v.y + (xz + wy) * v.z,
                (xy + wz) * v.x + (1 - (xx + zz)) * v.y + (yz - wx) * v.z,
                (xz - wy) * v.x + (yz + wx) * v.y + (1 - (xx + yy)) * v.z};
    }
    constexpr bool operator==(const Quat&) const = default;  // `equal` allows rounding
};

constexpr float dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// Equal but for rounding. q and -q turn alike and yet differ: where that can happen ask for angle(a, b) == 0.
constexpr bool equal(Quat a, Quat b) { return dot(a, b) > 0.999999f; }
constexpr Quat inverse(Quat q) { return {-q.x, -q.y, -q.z, q.w}; }

// Length 1. What is within rounding of it stays untouched bit for bit; zero becomes no rotation.
Quat normalize(Quat q);

Quat angleAxis(float degrees, Vec3 axis);
// Turns about z, then x, then y.
Quat euler(Vec3 degrees);
Quat euler(float x, float y, float z);
// Each from 0 to below 360.
Vec3 eulerAngles(Quat q);

// Turns +z to `forward`, with +y as near to `up` as possible. Along `up` it is the shortest turn; a zero direction
// gives no rotation.
Quat lookRotation(Vec3 forward, Vec3 up = Vec3::up());
// The shortest turn that takes one direction to the other.
Quat fromToRotation(Vec3 from, Vec3 to);

float angle(Quat a, Quat b);  // 0 to 180, exactly 0 when equal
// The short way round, ending on exactly b. Slerp turns evenly, lerp is cheaper and a little faster in the middle.
Quat lerp(Quat a, Quat b, float t);
Quat slerp(Quat a, Quat b, float t);
Quat slerpUnclamped(Quat a, Quat b, float t);
Quat rotateTowards(Quat from, Quat to, float maxDegrees);
