// Vectors of single-precision numbers. Space is left-handed: x right, y up, z forward.
#pragma once

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec2&) const = default;  // bit for bit but for -0; `equal` allows rounding
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec3&) const = default;

    static constexpr Vec3 up() { return {0, 1, 0}; }
    static constexpr Vec3 right() { return {1, 0, 0}; }
    static constexpr Vec3 forward() { return {0, 0, 1}; }
    static constexpr Vec3 one() { return {1, 1, 1}; }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vec4 operator+(Vec4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr Vec4 operator-(Vec4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(const Vec4&) const = default;
};

constexpr Vec2 operator*(float s, Vec2 v) { return v * s; }
constexpr Vec3 operator*(float s, Vec3 v) { return v * s; }
constexpr Vec4 operator*(float s, Vec4 v) { return v * s; }

constexpr float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
constexpr Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
constexpr float squaredLength(Vec2 v) { return dot(v, v); }
constexpr float squaredLength(Vec3 v) { return dot(v, v); }
constexpr float squaredLength(Vec4 v) { return dot(v, v); }

// The builtin spares every file the heavy <cmath>.
inline float length(Vec2 v) { return __builtin_sqrtf(squaredLength(v)); }
inline float length(Vec3 v) { return __builtin_sqrtf(squaredLength(v)); }
inline float length(Vec4 v) { return __builtin_sqrtf(squaredLength(v)); }
inline float distance(Vec2 a, Vec2 b) { return length(a - b); }
inline float distance(Vec3 a, Vec3 b) { return length(a - b); }

// Length 1, or the zero vector for a length of 0.00001 or less.
inline Vec2 normalize(Vec2 v) {
    const float l = length(v);
    return l > 1e-5f ? v / l : Vec2();
}
inline Vec3 normalize(Vec3 v) {
    const float l = length(v);
    return l > 1e-5f ? v / l : Vec3();
}

// Equal but for rounding: closer than about 0.00001.
constexpr float equalSquaredDistance = 9.99999944e-11f;
constexpr bool equal(Vec2 a, Vec2 b) { return squaredLength(a - b) < equalSquaredDistance; }
constexpr bool equal(Vec3 a, Vec3 b) { return squaredLength(a - b) < equalSquaredDistance; }
constexpr bool equal(Vec4 a, Vec4 b) { return squaredLength(a - b) < equalSquaredDistance; }

// Component by component.
constexpr Vec2 scale(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec3 scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vec2 min(Vec2 a, Vec2 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y}; }
constexpr Vec2 max(Vec2 a, Vec2 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }
constexpr Vec3 min(Vec3 a, Vec3 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z}; }
constexpr Vec3 max(Vec3 a, Vec3 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z}; }

// A screen point or a flat size with a depth, and back.
constexpr Vec3 withZ(Vec2 v, float z) { return {v.x, v.y, z}; }
constexpr Vec2 xy(Vec3 v) { return {v.x, v.y}; }

// From a to b, never beyond; the unclamped ones go on.
Vec2 lerp(Vec2 a, Vec2 b, float t);
Vec3 lerp(Vec3 a, Vec3 b, float t);
Vec4 lerp(Vec4 a, Vec4 b, float t);
constexpr Vec2 lerpUnclamped(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 lerpUnclamped(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Vec4 lerpUnclamped(Vec4 a, Vec4 b, float t) { return a + (b - a) * t; }
// Turns the direction and changes the length evenly.
Vec3 slerp(Vec3 a, Vec3 b, float t);
Vec3 slerpUnclamped(Vec3 a, Vec3 b, float t);

// A step towards the target that never passes it.
Vec2 moveTowards(Vec2 from, Vec2 to, float maxStep);
Vec3 moveTowards(Vec3 from, Vec3 to, float maxStep);
Vec3 rotateTowards(Vec3 from, Vec3 to, float maxRadians, float maxLengthChange);

// In degrees, 0 to 180; 0 if one of the vectors is next to zero.
float angle(Vec2 a, Vec2 b);
float angle(Vec3 a, Vec3 b);
// -180 to 180. In space a turn about +y that takes +z to +x is positive, in the plane one against the clock.
float signedAngle(Vec2 from, Vec2 to);
float signedAngle(Vec3 from, Vec3 to, Vec3 axis);

// The part of v along a direction of any length, and the part of v in the plane with that normal.
Vec3 project(Vec3 v, Vec3 onto);
Vec3 projectOnPlane(Vec3 v, Vec3 normal);
// Mirrored by a surface with that normal of length 1.
constexpr Vec3 reflect(Vec3 v, Vec3 normal) { return v - normal * (2 * dot(v, normal)); }
// v, shortened where it is longer.
Vec2 clampLength(Vec2 v, float maxLength);
Vec3 clampLength(Vec3 v, float maxLength);
