/*
 * Turns a list of points into a band of triangles. The setters only mark the line as changed;
 * addDrawItems rebuilds the mesh when that mark is set, so many changes between two drawings cost
 * one build. It then cuts the line into small boxes, anew at each call since the object may have
 * moved, and hands out one item that refers to the mesh and the boxes held here.
 */
#include "engine/graphics/LineRenderer.h"

#include <algorithm>

#include "engine/graphics/Shader.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void LineRenderer::setPositions(std::span<const Vec3> positions) {
    points.assign(positions.begin(), positions.end());
    changed = true;
}

// An index outside the points, a negative one too, makes at() throw before anything changes.
void LineRenderer::setPosition(int index, Vec3 position) {
    points.at(static_cast<std::size_t>(index)) = position;
    changed = true;
}

void LineRenderer::setClosed(bool value) {
    closed = value;
    changed = true;
}

void LineRenderer::setWidthMultiplier(float value) {
    width = value;
    changed = true;
}

void LineRenderer::setWidthCurve(Curve value) {
    widths = std::move(value);
    changed = true;
}

void LineRenderer::setGradient(Gradient value) {
    colors = std::move(value);
    changed = true;
}

void LineRenderer::setColor(Color color) { setColors(color, color); }

void LineRenderer::setColors(Color start, Color end) {
    setGradient(Gradient({{start, 0}, {end, 1}}, {{start.a, 0}, {end.a, 1}}));
}

// Two vertices at each point, which the shader moves apart; a closed line ends where it began.
void LineRenderer::build() {
    changed = false;
    mesh.clear();
    // A closed line takes one step more, back to the first point. For a triangle with sides 3, 4
    // and 5 the lengths are 0, 3, 7 and 12.
    const std::size_t count = points.size(), steps = closed ? count + 1 : count;
    std::vector<float> lengths(steps, 0);
    for (std::size_t i = 1; i < steps; ++i) lengths[i] = lengths[i - 1] + distance(points[i % count], points[i - 1]);
    // The count is tested first because lengths can be empty without points. A line of no length
    // stays empty too, since the shares below divide by the whole length.
    if (count < 2 || lengths.back() <= 0) return mesh.apply();
    for (std::size_t i = 0; i < steps; ++i) {
        const Vec3 here = points[i % count];
        // The first and last step of a closed line get the same neighbours, so both ends point the
        // same way and meet.
        const Vec3 before = i > 0 ? points[i - 1] : closed ? points[count - 1] : here;
        const Vec3 after = i + 1 < steps || closed ? points[(i + 1) % count] : here;
        const Vec3 along = normalize(normalize(here - before) + normalize(after - here));
        const float share = lengths[i] / lengths.back();
        const float half = width / 2 * (widths.keys().empty() ? 1 : widths.evaluate(share));
        const Color32 color = toColor32(colors.evaluate(share));
        for (const float side : {-1.0f, 1.0f}) {
            mesh.vertices.push_back(here);
            mesh.normals.push_back(along);
            mesh.colors.push_back(color);
            mesh.uvs[0].push_back({lengths[i], side});
            mesh.uvs[1].push_back({half, lengths.back()});
        }
        if (i == 0) continue;
        const auto last = static_cast<std::uint32_t>(2 * i);
        // Joins this pair to the one before: at i = 1 the triangles are 0, 1, 2 and 2, 1, 3.
        mesh.triangles().insert(mesh.triangles().end(), {last - 2, last - 1, last, last, last - 1, last + 1});
    }
    mesh.apply();
}

Bounds LineRenderer::bounds() const {
    if (points.empty()) return {transform().position(), {}};
    Vec3 low = points[0], high = points[0];
    for (const Vec3 point : points) {
        low = min(low, point);
        high = max(high, point);
    }
    Bounds box = Bounds::fromMinMax(low, high);
    // Widened along all axes, as the way the width points depends on the viewer.
    box.extents += Vec3::one() * (width / 2);
    return inWorld ? box : transformed(box, transform().toWorld());
}

// So that a line across the screen doesn't count as all of it.
void LineRenderer::findPieces() {
    constexpr int most = 12;
    pieces.clear();
    const std::size_t count = closed ? points.size() : points.size() - 1;
    const Matrix4 toWorld = inWorld ? Matrix4() : transform().toWorld();
    // Three segments get 4 boxes each, but 20 segments still get 1 each, so 12 is no upper limit
    // for long lines.
    const int perPart = std::max(1, most / static_cast<int>(std::max<std::size_t>(count, 1)));
    for (std::size_t i = 0; i < count; ++i) {
        const Vec3 from = points[i], way = (points[(i + 1) % points.size()] - from) / static_cast<float>(perPart);
        for (int step = 0; step < perPart; ++step) {
            const Vec3 start = from + way * static_cast<float>(step), end = start + way;
            Bounds box = Bounds::fromMinMax(min(start, end), max(start, end));
            box.extents += Vec3::one() * (width / 2);
            pieces.push_back(transformed(box, toWorld));
        }
    }
}

void LineRenderer::addDrawItems(std::vector<DrawItem>& items) {
    // Made at the first call and kept to the end, so the bare pointer in an item stays good.
    static const auto usual = std::make_shared<Material>(findShader("Line"), "Line");
    if (changed) build();
    if (mesh.triangles().empty()) return;
    DrawItem item = itemFor(mesh, 0, 0);
    if (!item.material) item.material = usual.get();
    if (inWorld) item.world = Matrix4();
    // By now the mesh has triangles, so build found at least two points; without any, size() - 1
    // would wrap around.
    findPieces();
    item.pieces = pieces;
    items.push_back(item);
}

void LineRenderer::describe(TypeDescription<LineRenderer>& type) {
    type.name("LineRenderer")
        .base<Renderer>()
        .field("positions", &LineRenderer::points)
        .field("usesWorldSpace", &LineRenderer::inWorld)
        .field("closed", &LineRenderer::closed)
        .property("widthMultiplier", &LineRenderer::widthMultiplier, &LineRenderer::setWidthMultiplier)
        .property("widthCurve", &LineRenderer::widthCurve, &LineRenderer::setWidthCurve)
        .property("gradient", &LineRenderer::gradient, &LineRenderer::setGradient);
}
