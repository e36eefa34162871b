// An orientation in fixed-point numbers: x, y and z are the vector part.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

// Holds a rotation, converts it from and to float quaternions and combines rotations by the
// quaternion product. Sums and scaled values aren't brought back to unit length here, so that is
// up to the caller. A default one is all zeros, which is no rotation; start from identity.
struct FQuat {
    Fix64 x, y, z, w;

    static const FQuat identity;

    template<class Quaternion>
    static constexpr FQuat from(const Quaternion& q) {
        return {Fix64(q.x), Fix64(q.y), Fix64(q.z), Fix64(q.w)};
    }
    template<class Quaternion>
    constexpr Quaternion to() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z), static_cast<float>(w)};
    }
    static void describe(TypeDescription<FQuat>& type);

    constexpr bool operator==(const FQuat&) const = default;

    constexpr FQuat operator+(const FQuat& r) const { return {x + r.x, y + r.y, z + r.z, w + r.w}; }
    constexpr FQuat operator*(Fix64 s) const { return {x * s, y * s, z * s, w * s}; }
    // The rotation r followed by this one.
    constexpr FQuat operator*(const FQuat& r) const {
        // The cross product makes the order count: swapping the factors flips its sign.
        const FVector3 a{x, y, z}, b{r.x, r.y, r.z}, turned = cross(a, b);
        return {x * r.w + r.x * w + turned.x, y * r.w + r.y * w + turned.y, z * r.w + r.z * w + turned.z,
                w * r.w - dot(a, b)};
    }
};

inline constexpr FQuat FQuat::identity{{}, {}, {}, Fix64::one};
