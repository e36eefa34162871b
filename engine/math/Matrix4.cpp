/*
 * Builds the matrices that move, turn, scale and project, and takes determinants, inverses and
 * transposes. Each inner brace is a column, not a row, so the literals read transposed against
 * usual notation. The view matrix is put together from pose and scaling, while determinant and
 * inverse share one set of 2 x 2 determinants.
 */
#include "engine/math/Matrix4.h"

#include "engine/math/Numbers.h"
#include "engine/math/Quat.h"

Matrix4 translation(Vec3 offset) {
    // The offset is multiplied by w, so it moves points (w = 1) but not directions (w = 0).
    return {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {offset.x, offset.y, offset.z, 1}}};
}

Matrix4 rotation(Quat rotation) { return pose({}, rotation, Vec3::one()); }

Matrix4 scaling(Vec3 factors) {
    return {{{factors.x, 0, 0, 0}, {0, factors.y, 0, 0}, {0, 0, factors.z, 0}, {0, 0, 0, 1}}};
}

Matrix4 pose(Vec3 position, Quat rotation, Vec3 scale) {
    // Each column is where one axis ends up after scaling and turning.
    const Vec3 x = rotation * Vec3::right() * scale.x;
    const Vec3 y = rotation * Vec3::up() * scale.y;
    const Vec3 z = rotation * Vec3::forward() * scale.z;
    return {{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}, {position.x, position.y, position.z, 1}}};
}

Matrix4 viewMatrix(Vec3 position, Quat rotation) {
    // The inverse of the camera's pose, without a general inverse: turning back and adding the
    // turned-back -position equals turning (p - position) back. Flipping z comes last, as view
    // space looks along -z. The rotation is inverted, so it must not be zero.
    return scaling({1, 1, -1}) * pose(inverse(rotation) * -position, inverse(rotation), Vec3::one());
}

Matrix4 perspective(float fieldOfViewDegrees, float aspect, float nearClip, float farClip) {
    const float half = fieldOfViewDegrees * degreesToRadians * 0.5f;
    // The cotangent of half the angle: 90 degrees gives 1, and a narrower view a larger factor.
    const float y = stableCos(half) / stableSin(half);
    const float depth = nearClip - farClip;
    // The -1 copies -z into w for the later division. With clips at 1 and 3 the z terms are -2 and
    // -3: z = -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3 = 1.
    return {{{y / aspect, 0, 0, 0},
             {0, y, 0, 0},
             {0, 0, (nearClip + farClip) / depth, -1},
             {0, 0, 2 * nearClip * farClip / depth, 0}}};
}

Matrix4 orthographic(float left, float right, float bottom, float top, float nearClip, float farClip) {
    const float width = right - left, height = top - bottom, depth = farClip - nearClip;
    // No perspective: w stays 1. The last column centres the box, so its edges land on -1 and 1.
    return {{{2 / width, 0, 0, 0},
             {0, 2 / height, 0, 0},
             {0, 0, -2 / depth, 0},
             {-(right + left) / width, -(top + bottom) / height, -(farClip + nearClip) / depth, 1}}};
}

namespace {

// Determinants of the 2 x 2 blocks of the first two and the last two columns; determinant and inverse share them.
struct Blocks {
    // `a` belongs to columns 0 and 1, `b` to columns 2 and 3; both list the row pairs xy, xz, xw,
    // yz, yw, zw.
    float a[6], b[6];

    explicit Blocks(const Matrix4& m) {
        const auto& [c0, c1, c2, c3] = m.columns;
        const auto fill = [](float* to, Vec4 u, Vec4 v) {
            to[0] = u.x * v.y - v.x * u.y;
            to[1] = u.x * v.z - v.x * u.z;
            to[2] = u.x * v.w - v.x * u.w;
            to[3] = u.y * v.z - v.y * u.z;
            to[4] = u.y * v.w - v.y * u.w;
            to[5] = u.z * v.w - v.z * u.w;
        };
        fill(a, c0, c1);
        fill(b, c2, c3);
    }
    float determinant() const {
        // Each row pair of `a` meets the two rows it leaves out in `b`, so the indexes add up to
        // 5; the signs come from the order of the rows.
        return a[0] * b[5] - a[1] * b[4] + a[2] * b[3] + a[3] * b[2] - a[4] * b[1] + a[5] * b[0];
    }
};

}  // namespace

float determinant(const Matrix4& m) { return Blocks(m).determinant(); }

Matrix4 inverse(const Matrix4& m) {
    const Blocks blocks(m);
    const float whole = blocks.determinant();
    // Only an exact zero counts as having no inverse; a tiny determinant still gives very large
    // entries.
    if (whole == 0) return {{{}, {}, {}, {}}};
    const auto& [c0, c1, c2, c3] = m.columns;
    const float* a = blocks.a;
    const float* b = blocks.b;
    const float s = 1 / whole;
    // Signed 3 x 3 determinants, transposed and divided by the whole. Entries built from columns 0
    // and 1 use `b`, those from 2 and 3 use `a`, so index and sign must change together with
    // determinant's.
    return {{{(c1.y * b[5] - c1.z * b[4] + c1.w * b[3]) * s, (-c0.y * b[5] + c0.z * b[4] - c0.w * b[3]) * s,
              (c3.y * a[5] - c3.z * a[4] + c3.w * a[3]) * s, (-c2.y * a[5] + c2.z * a[4] - c2.w * a[3]) * s},
             {(-c1.x * b[5] + c1.z * b[2] - c1.w * b[1]) * s, (c0.x * b[5] - c0.z * b[2] + c0.w * b[1]) * s,
              (-c3.x * a[5] + c3.z * a[2] - c3.w * a[1]) * s, (c2.x * a[5] - c2.z * a[2] + c2.w * a[1]) * s},
             {(c1.x * b[4] - c1.y * b[2] + c1.w * b[0]) * s, (-c0.x * b[4] + c0.y * b[2] - c0.w * b[0]) * s,
              (c3.x * a[4] - c3.y * a[2] + c3.w * a[0]) * s, (-c2.x * a[4] + c2.y * a[2] - c2.w * a[0]) * s},
             {(-c1.x * b[3] + c1.y * b[1] - c1.z * b[0]) * s, (c0.x * b[3] - c0.y * b[1] + c0.z * b[0]) * s,
              (-c3.x * a[3] + c3.y * a[1] - c3.z * a[0]) * s, (c2.x * a[3] - c2.y * a[1] + c2.z * a[0]) * s}}};
}

Matrix4 transpose(const Matrix4& m) {
    const auto& [a, b, c, d] = m.columns;
    return {{{a.x, b.x, c.x, d.x}, {a.y, b.y, c.y, d.y}, {a.z, b.z, c.z, d.z}, {a.w, b.w, c.w, d.w}}};
}
