// A vector of fixed-point numbers: x to the right, y up, z forward. The grouping of each formula is part of its result.
#pragma once
#include <string>

#include "game/table/physics/numbers/Fix64.h"

template<class T>
class TypeDescription;

struct FVector3 {
    Fix64 x, y, z;

    static const FVector3 zero, one, right, left, up, down, forward, backward;

    // From and to any vector of floats, such as those of the scene.
    template<class Vector>
    static constexpr FVector3 from(const Vector& v) {
        return {Fix64(v.x), Fix64(v.y), Fix64(v.z)};
    }
    template<class Vector>
    constexpr Vector to() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    }
    static void describe(TypeDescription<FVector3>& type);

    constexpr bool operator==(const FVector3&) const = default;

    constexpr FVector3 operator+(const FVector3& b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr FVector3 operator-(const FVector3& b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr FVector3 operator-() const { return {-x, -y, -z}; }
    constexpr FVector3 operator*(Fix64 s) const { return {x * s, y * s, z * s}; }
    // Multiplies by the rounded reciprocal, which is not the same as three divisions.
    constexpr FVector3 operator/(Fix64 s) const { return *this * (Fix64::one / s); }
    constexpr FVector3& operator+=(const FVector3& b) { return *this = *this + b; }

    // The same place at the height of the cloth.
    constexpr FVector3 flat() const { return {x, Fix64::zero, z}; }
    std::string toString() const { return "(" + x.toString() + ", " + y.toString() + ", " + z.toString() + ")"; }
};

inline constexpr FVector3 FVector3::zero{};
inline constexpr FVector3 FVector3::one{Fix64::one, Fix64::one, Fix64::one};
inline constexpr FVector3 FVector3::right{Fix64::one, {}, {}};
inline constexpr FVector3 FVector3::left{-Fix64::one, {}, {}};
inline constexpr FVector3 FVector3::up{{}, Fix64::one, {}};
inline constexpr FVector3 FVector3::down{{}, -Fix64::one, {}};
inline constexpr FVector3 FVector3::forward{{}, {}, Fix64::one};
inline constexpr FVector3 FVector3::backward{{}, {}, -Fix64::one};

constexpr FVector3 operator*(Fix64 s, const FVector3& v) { return v * s; }

constexpr Fix64 dot(const FVector3& a, const FVector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Inlined, products with the axes cost nothing: a fifth of a shot's time.
[[gnu::always_inline]] constexpr FVector3 cross(const FVector3& a, const FVector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Fix64 lengthSquared(const FVector3& v) { return dot(v, v); }
inline Fix64 length(const FVector3& v) { return sqrt(lengthSquared(v)); }
constexpr Fix64 distanceSquared(const FVector3& a, const FVector3& b) { return lengthSquared(a - b); }
inline Fix64 distance(const FVector3& a, const FVector3& b) { return length(a - b); }

// The zero vector when v is too short to have a direction.
inline FVector3 normalize(const FVector3& v) {
    const Fix64 size = length(v);
    if (size == Fix64::zero) return {};
    return {v.x / size, v.y / size, v.z / size};
}
// The part of v along n; the zero vector when n is too short to have a direction.
constexpr FVector3 project(const FVector3& v, const FVector3& n) {
    const Fix64 square = dot(n, n);
    if (square < Fix64::fromRaw(4)) return {};
    return n * (dot(v, n) / square);
}
constexpr FVector3 min(const FVector3& a, const FVector3& b) { return {min(a.x, b.x), min(a.y, b.y), min(a.z, b.z)}; }
constexpr FVector3 max(const FVector3& a, const FVector3& b) { return {max(a.x, b.x), max(a.y, b.y), max(a.z, b.z)}; }
