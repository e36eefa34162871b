/*
 * Builds, clips and colours the triangles of one element. Everything rests on cutting along a
 * straight line: rectangles and round corners are series of such cuts, and a gradient splits the
 * mesh at its shades before it colours the vertices. Cuts replace the vertex list, so pointers and
 * indices taken earlier, such as the result of `addQuad`, no longer hold after one.
 */
#include "engine/canvas/UiMesh.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

namespace {

std::uint8_t between(std::uint8_t a, std::uint8_t b, float t) {
    return static_cast<std::uint8_t>(std::lround(a + (b - a) * t));
}

// Position, colour and texture coordinates are blended; `finish` and `oval` are taken from `a`
// unchanged.
UiVertex between(const UiVertex& a, const UiVertex& b, float t) {
    UiVertex result = a;
    result.position += (b.position - a.position) * t;
    result.color = {between(a.color.r, b.color.r, t), between(a.color.g, b.color.g, t),
                    between(a.color.b, b.color.b, t), between(a.color.a, b.color.a, t)};
    for (int i = 0; i < 4; ++i) result.uv[i] += (b.uv[i] - a.uv[i]) * t;
    return result;
}

// Needs at least one shade, in rising order. `upper_bound` finds the first shade beyond the share,
// so the divisor is above zero even where two shades have the same place. With shades at 0.2 and
// 0.6, a share of 0.3 blends a quarter of the way.
Color colorAt(std::span<const Shade> shades, float share) {
    const auto next = std::ranges::upper_bound(shades, share, {}, &Shade::at);
    if (next == shades.begin()) return next->color;
    const Shade& last = *(next - 1);
    return next == shades.end() ? last.color : lerp(last.color, next->color, (share - last.at) / (next->at - last.at));
}

}  // namespace

void Shade::describe(TypeDescription<Shade>& type) { type.field("at", &Shade::at).field("color", &Shade::color); }

void UiMesh::clear() {
    vertices.clear();
    triangles.clear();
    texture.reset();
}

void UiMesh::add(const UiMesh& other) {
    // The added indices count from the other mesh's start: behind 4 vertices, its index 2 becomes
    // 6. The texture is not taken over.
    const auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (const std::uint32_t i : other.triangles) triangles.push_back(first + i);
}

Rect UiMesh::boundsOf(std::span<const UiVertex> vertices) {
    if (vertices.empty()) return {};
    Vec2 low = xy(vertices[0].position), high = low;
    for (const UiVertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    return Rect::fromMinMax(low, high);
}

UiVertex* UiMesh::addQuad(Rect place, Rect uv, Color32 color, float kind) {
    const auto first = static_cast<std::uint32_t>(vertices.size());
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
        UiVertex& vertex = vertices.emplace_back();
        vertex.position = withZ(place.pointAt(corner), 0);
        vertex.color = color;
        vertex.uv[0] = uv.pointAt(corner);
        vertex.uv[2].x = kind;
    }
    for (const std::uint32_t i : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + i);
    // Holds only until the vertices grow or are replaced.
    return &vertices[first];
}

void UiMesh::cut(Vec2 normal, float offset) {
    std::vector<float> depths;
    depths.reserve(vertices.size());
    bool anyBeyond = false;
    for (const UiVertex& vertex : vertices) {
        // Not negative on the kept side. It is a true distance only for a normal of length 1, but
        // the cut needs just signs and ratios.
        depths.push_back(dot(normal, xy(vertex.position)) - offset);
        anyBeyond |= depths.back() < 0;
    }
    if (!anyBeyond) return;
    const std::vector<std::uint32_t> all = std::move(triangles);
    triangles.clear();
    for (std::size_t t = 0; t < all.size(); t += 3) {
        // At most four corners are left of a triangle.
        std::uint32_t corners[4];
        int count = 0;
        for (int i = 0; i < 3; ++i) {
            // Walks round the edges, keeping the corners inside and adding a point where an edge
            // crosses the line. Depths of 3, -1, -1 leave one corner and two crossings, the first
            // at 3 / (3 + 1) = 0.75 of its edge; depths of 1, 1, -1 leave four corners. The signs
            // differ at a crossing, so the divisor is never zero.
            const std::uint32_t a = all[t + i], b = all[t + (i + 1) % 3];
            if (depths[a] >= 0) corners[count++] = a;
            if ((depths[a] >= 0) == (depths[b] >= 0)) continue;
            vertices.push_back(between(vertices[a], vertices[b], depths[a] / (depths[a] - depths[b])));
            corners[count++] = static_cast<std::uint32_t>(vertices.size()) - 1;
        }
        // A fan from the first corner: four corners give two triangles, none give nothing.
        for (int i = 2; i < count; ++i) triangles.insert(triangles.end(), {corners[0], corners[i - 1], corners[i]});
    }
    dropUnused();
}

// Numbers the vertices anew in the order in which the triangles first use them, and rewrites the
// indices to match.
void UiMesh::dropUnused() {
    constexpr std::uint32_t unused = 0xFFFFFFFF;
    std::vector<std::uint32_t> places(vertices.size(), unused);
    std::vector<UiVertex> used;
    for (std::uint32_t& i : triangles) {
        if (places[i] == unused) {
            places[i] = static_cast<std::uint32_t>(used.size());
            used.push_back(vertices[i]);
        }
        i = places[i];
    }
    vertices = std::move(used);
}

void UiMesh::cut(Rect kept) {
    cut({1, 0}, kept.x);
    // The kept side is always the greater one, so an upper limit is written negated: -x >= -max
    // means x <= max.
    cut({-1, 0}, -kept.max().x);
    cut({0, 1}, kept.y);
    cut({0, -1}, -kept.max().y);
}

void UiMesh::cutCorners(Rect kept, float radius) {
    constexpr int cutsPerCorner = 7;
    // A radius above half the shorter side would push the middles past each other: for 100 by 40,
    // a radius of 30 becomes 20.
    radius = std::min({radius, kept.width / 2, kept.height / 2});
    for (const Vec2 side : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{-1, -1}, Vec2{1, -1}}) {
        const Vec2 middle = kept.center() + scale(side, kept.size() / 2 - Vec2{radius, radius});
        for (int i = 1; i <= cutsPerCorner; ++i) {
            // Steps of 90 / 8 = 11.25 degrees, from 11.25 to 78.75. At 0 and 90 the lines would be
            // the straight sides, which are not cut here.
            const float angle = static_cast<float>(i) / (cutsPerCorner + 1) * pi / 2;
            const Vec2 inwards = -scale(side, Vec2{std::cos(angle), std::sin(angle)});
            // The line touches the corner's circle from outside and keeps the side of its middle.
            cut(inwards, dot(inwards, middle) - radius);
        }
    }
}

void UiMesh::shade(Vec2 from, Vec2 to, std::span<const Shade> shades) {
    if (from == to || shades.empty()) return;
    // Divided by the squared length, so that the dot product gives 0 at `from` and 1 at `to`. On a
    // way from (0, 0) to (0, 50), `way` is (0, 0.02) and a vertex at y = 25 has the share 0.5.
    const Vec2 way = (to - from) / squaredLength(to - from);
    const auto shareOf = [&](const UiVertex& vertex) { return dot(way, xy(vertex.position) - from); };
    for (const Shade& shade : shades) {
        const auto isBefore = [&](const UiVertex& vertex) { return shareOf(vertex) < shade.at; };
        // Colours run evenly between vertices, so a bend in the gradient needs vertices of its
        // own. Where the whole mesh lies on one side of the shade, there is nothing to split.
        if (std::ranges::all_of(vertices, isBefore) || std::ranges::none_of(vertices, isBefore)) continue;
        // Copied before this mesh loses that half; the two halves are then joined again.
        UiMesh beyond = *this;
        beyond.cut(way, dot(way, from) + shade.at);
        cut(-way, -(dot(way, from) + shade.at));
        add(beyond);
    }
    for (UiVertex& vertex : vertices)
        vertex.color = toColor32(toColor(vertex.color) * colorAt(shades, shareOf(vertex)));
}

void UiMesh::fadeOut(Vec2 from, Vec2 to) {
    // White leaves the colours as they are, so only the alpha falls. Past `to` it stays at 0.
    constexpr Shade shades[] = {{0, Color::white()}, {1, Color::white().withAlpha(0)}};
    shade(from, to, shades);
}
