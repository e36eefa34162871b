// A 4 x 4 matrix in the layout that shaders read: four columns, the last one holds the position.
#pragma once
#include "engine/math/Vec.h"

struct Quat;

struct Matrix4 {
    Vec4 columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    constexpr Vec4 operator*(Vec4 v) const {
        return columns[0] * v.x + columns[1] * v.y + columns[2] * v.z + columns[3] * v.w;
    }
    // a * b applies b first, then a.
    constexpr Matrix4 operator*(const Matrix4& o) const {
        return {{*this * o.columns[0], *this * o.columns[1], *this * o.columns[2], *this * o.columns[3]}};
    }
    constexpr bool operator==(const Matrix4&) const = default;

    constexpr Vec3 transformPoint(Vec3 p) const { return xyz(*this * Vec4{p.x, p.y, p.z, 1}); }
    // Through a projection, with the division by w.
    constexpr Vec3 projectPoint(Vec3 p) const {
        const Vec4 v = *this * Vec4{p.x, p.y, p.z, 1};
        return xyz(v) / v.w;
    }
    // 16 floats, column after column.
    const float* data() const { return &columns[0].x; }

private:
    static constexpr Vec3 xyz(Vec4 v) { return {v.x, v.y, v.z}; }
};

Matrix4 translation(Vec3 offset);
Matrix4 rotation(Quat rotation);
Matrix4 scaling(Vec3 factors);
// Scales, then turns, then moves: a transform's local pose.
Matrix4 pose(Vec3 position, Quat rotation, Vec3 scale);

// What a camera at that pose sees. View space is OpenGL's: the camera looks along -z.
Matrix4 viewMatrix(Vec3 position, Quat rotation);
// To OpenGL's clip space, where depth runs from -1 to 1. The field of view is vertical.
Matrix4 perspective(float fieldOfViewDegrees, float aspect, float nearClip, float farClip);
Matrix4 orthographic(float left, float right, float bottom, float top, float nearClip, float farClip);

float determinant(const Matrix4& m);
// All zero when the matrix has no inverse.
Matrix4 inverse(const Matrix4& m);
Matrix4 transpose(const Matrix4& m);
