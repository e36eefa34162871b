/*
 * Gathers loose triangles, three corners each, and joins them into an indexed mesh only in
 * `build`. Bands, outlines and boxes all end in `triangle`, which drops those without area, so
 * shapes may collapse at their ends. Normals aren't given by the caller: `build` works them out
 * from the faces that meet at a place, so the order of corners decides which way a surface looks.
 * `offsetLine` stands apart and yields the parallel lines from which rings can be made.
 */
#include "game/table/render/meshes/MeshBuilder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <tuple>

#include "engine/math/Numbers.h"

namespace {

// Negative where b lies clockwise of a, seen from above with x to the right and z up.
float cross2(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
Vec2 fromAbove(const MeshBuilder::Corner& corner) { return {corner.position.x, corner.position.z}; }

// For a clockwise triangle; its border counts as inside.
bool isInside(Vec2 point, Vec2 a, Vec2 b, Vec2 c) {
    return cross2(b - a, point - a) <= 0 && cross2(c - b, point - b) <= 0 && cross2(a - c, point - c) <= 0;
}

}  // namespace

// The cross product is twice the area: two legs of 0.01 mm at a right angle are about the limit.
void MeshBuilder::triangle(const Corner& a, const Corner& b, const Corner& c) {
    if (length(cross(b.position - a.position, c.position - a.position)) < 1e-10f) return;
    corners.insert(corners.end(), {a, b, c});
}

// Split from a to c. If two neighbouring corners coincide, one half vanishes and the other still
// fills the gap.
void MeshBuilder::quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    triangle(a, b, c);
    triangle(a, c, d);
}

void MeshBuilder::loft(std::span<const Ring> rings, bool closed) {
    for (std::size_t k = 0; k + 1 < rings.size(); ++k) {
        const Ring &left = rings[k], &right = rings[k + 1];
        // An open ring of n points gives n - 1 quads, a closed one n, the last of them back to
        // point 0. The right ring is read at the same indices, so it must not be shorter.
        for (std::size_t i = 0; i + (closed ? 0 : 1) < left.size(); ++i) {
            const std::size_t next = (i + 1) % left.size();
            quad(left[i], left[next], right[next], right[i]);
        }
    }
}

// Cuts off one corner after another until two points remain. An outline must not repeat a point:
// the copy would count as inside the ears next to it and block them.
void MeshBuilder::polygon(const Ring& outline) {
    std::vector<std::size_t> rest(outline.size());
    std::iota(rest.begin(), rest.end(), 0);
    while (rest.size() > 2) {
        const std::size_t count = rest.size();
        std::size_t best = count;
        float bestShape = -1;
        for (std::size_t i = 0; i < count; ++i) {
            const std::size_t before = rest[(i + count - 1) % count], after = rest[(i + 1) % count];
            const Vec2 a = fromAbove(outline[before]), b = fromAbove(outline[rest[i]]), c = fromAbove(outline[after]);
            const float area = -cross2(b - a, c - a);
            // Hollow or straight corners can't be cut off. `area` is twice that of the triangle.
            if (area <= 1e-9f) continue;
            const bool isEar = std::ranges::none_of(rest, [&](std::size_t other) {
                return other != before && other != rest[i] && other != after &&
                       isInside(fromAbove(outline[other]), a, b, c);
            });
            // Compact ears first: slivers are slow to draw.
            const float longest = std::max({length(b - a), length(c - b), length(a - c)});
            // 0.87 for equal sides, 0.5 for half a square, near 0 for a sliver.
            const float shape = area / (longest * longest);
            if (isEar && shape > bestShape) best = i, bestShape = shape;
        }
        // No ear is left, as with an outline that runs anticlockwise: the rest stays unfilled
        // rather than looping for ever.
        if (best == count) return;
        triangle(outline[rest[(best + count - 1) % count]], outline[rest[best]], outline[rest[(best + 1) % count]]);
        rest.erase(rest.begin() + static_cast<std::ptrdiff_t>(best));
    }
}

// Builds 6 faces, 12 strips along the edges and 8 triangles at the corners. With a bevel of 0 the
// strips and triangles shrink to nothing and `triangle` drops them. The bevel must not exceed half
// the shortest side, or `core` turns negative.
void MeshBuilder::box(Vec3 low, Vec3 high, float bevel, const std::function<Corner(Vec3, Vec3)>& corner) {
    const Vec3 middle = (low + high) * 0.5f, half = (high - low) * 0.5f, core = half - Vec3::one() * bevel;
    // Each corner of the box is cut by three faces: the point that belongs to the face across `axis`.
    const auto place = [&](int axis, Vec3 sign) {
        const Vec3 point = {axis == 0 ? half.x : core.x, axis == 1 ? half.y : core.y, axis == 2 ? half.z : core.z};
        return middle + Vec3{point.x * sign.x, point.y * sign.y, point.z * sign.z};
    };
    // The points may come in either direction: if their normal points to the middle of the box,
    // they are reversed. That lets the loops below use one order for both signs. The normal only
    // helps the callback to choose a picture or colour.
    const auto face = [&](std::initializer_list<Vec3> points) {
        std::vector<Vec3> p(points);
        Vec3 normal = normalize(cross(p[1] - p[0], p[2] - p[0])), center = {};
        for (const Vec3 point : p) center += point * (1.0f / static_cast<float>(p.size()));
        if (dot(normal, center - middle) < 0) {
            std::ranges::reverse(p);
            normal = -normal;
        }
        std::vector<Corner> c;
        for (const Vec3 point : p) c.push_back(corner(point, normal));
        p.size() == 4 ? quad(c[0], c[1], c[2], c[3]) : triangle(c[0], c[1], c[2]);
    };
    for (const float s : {-1.0f, 1.0f}) {
        face({place(0, {s, -1, -1}), place(0, {s, 1, -1}), place(0, {s, 1, 1}), place(0, {s, -1, 1})});
        face({place(1, {-1, s, -1}), place(1, {1, s, -1}), place(1, {1, s, 1}), place(1, {-1, s, 1})});
        face({place(2, {-1, -1, s}), place(2, {1, -1, s}), place(2, {1, 1, s}), place(2, {-1, 1, s})});
        for (const float t : {-1.0f, 1.0f}) {
            face({place(0, {s, t, -1}), place(0, {s, t, 1}), place(1, {s, t, 1}), place(1, {s, t, -1})});
            face({place(1, {-1, s, t}), place(1, {1, s, t}), place(2, {1, s, t}), place(2, {-1, s, t})});
            face({place(0, {s, -1, t}), place(0, {s, 1, t}), place(2, {s, 1, t}), place(2, {s, -1, t})});
            for (const float u : {-1.0f, 1.0f}) face({place(0, {s, t, u}), place(1, {s, t, u}), place(2, {s, t, u})});
        }
    }
}

// Takes two passes, since a corner's normal needs every face at its place. The corners stay, so
// the builder can be used again.
std::shared_ptr<Mesh> MeshBuilder::build(std::string name, float creaseDegrees) const {
    auto mesh = std::make_shared<Mesh>(std::move(name));
    // Places are compared in steps of 0.01 mm, so points worked out in different ways still meet.
    const auto key = [](Vec3 v) {
        return std::tuple(std::lround(v.x * 1e5f), std::lround(v.y * 1e5f), std::lround(v.z * 1e5f));
    };
    // Their normals by place, longer for larger faces and wider corners: how a surface is cut into triangles won't
    // show.
    std::map<std::tuple<long, long, long>, std::vector<Vec3>> faces;
    const auto faceNormal = [&](std::size_t corner) {
        const Corner* c = &corners[corner / 3 * 3];
        // Enlarged, since `normalize` takes very short vectors for none.
        return cross((c[1].position - c[0].position) * 1000, (c[2].position - c[0].position) * 1000);
    };
    const auto angle = [&](std::size_t corner) {
        const auto to = [&](std::size_t step) {
            return corners[corner / 3 * 3 + (corner + step) % 3].position - corners[corner].position;
        };
        return std::atan2(length(cross(to(1), to(2))), dot(to(1), to(2)));
    };
    for (std::size_t i = 0; i < corners.size(); ++i)
        faces[key(corners[i].position)].push_back(faceNormal(i) * angle(i));

    // Compared with the corner's own face: at 40 degrees a right-angled edge stays sharp, and each
    // side gets vertices of its own there.
    const float limit = std::cos(creaseDegrees * pi / 180);
    std::map<std::tuple<long, long, long, long, long, long, long, long, std::uint32_t>, std::uint32_t> known;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Corner& corner = corners[i];
        const Vec3 own = normalize(faceNormal(i));
        Vec3 normal = {};
        for (const Vec3 other : faces[key(corner.position)])
            if (dot(normalize(other), own) >= limit) normal += other;
        normal = normalize(normal);
        const auto [x, y, z] = key(corner.position);
        const Color32 c = corner.color;
        const std::uint32_t color = static_cast<std::uint32_t>(c.r) | static_cast<std::uint32_t>(c.g) << 8 |
                                    static_cast<std::uint32_t>(c.b) << 16 | static_cast<std::uint32_t>(c.a) << 24;
        // A vertex is shared only if place, normal, picture and colour all agree; otherwise a seam
        // or crease would be smeared.
        const auto [vertex, isNew] = known.try_emplace(
            {x, y, z, std::lround(normal.x * 500), std::lround(normal.y * 500), std::lround(normal.z * 500),
             std::lround(corner.uv.x * 1e4f), std::lround(corner.uv.y * 1e4f), color},
            static_cast<std::uint32_t>(mesh->vertices.size()));
        if (isNew) {
            mesh->vertices.push_back(corner.position);
            mesh->normals.push_back(normal);
            mesh->uvs[0].push_back(corner.uv);
            mesh->colors.push_back(corner.color);
        }
        mesh->triangles().push_back(vertex->second);
    }
    mesh->apply();
    return mesh;
}

// Gives one point for each point of the line, so that lines moved by different distances can be
// lofted together. A negative distance moves to the right.
std::vector<Vec2> offsetLine(std::span<const Vec2> line, float distance, bool closed) {
    const std::size_t count = line.size();
    std::vector<Vec2> moved;
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 before = line[i > 0    ? i - 1
                                 : closed ? count - 1
                                          : 0],
                   after = line[i + 1 < count ? i + 1
                                : closed      ? 0
                                              : count - 1];
        Vec2 in = line[i] - before, out = after - line[i];
        // The ends of an open line, and repeated points, have a direction on one side only.
        if (length(in) < 1e-6f) in = out;
        if (length(out) < 1e-6f) out = in;
        in = normalize(in);
        out = normalize(out);
        const Vec2 left = {-in.y, in.x}, next = {-out.y, out.x}, both = left + next;
        // On a straight piece `both` is twice the unit normal: 2 * 2 / 4 gives the distance
        // itself. At a right angle the point moves 1.41 times as far. The floor of 0.5 keeps sharp
        // turns from shooting out: no point moves more than about 2.83 times the distance.
        moved.push_back(line[i] + both * (distance * 2 / std::max(dot(both, both), 0.5f)));
    }
    return moved;
}
