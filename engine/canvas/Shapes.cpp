/*
 * Builds the quads for boxes, soft edges, holes and picture frames, leaving round corners to the
 * numbers packed into each vertex. `addBox` works out the area a shape can touch, spares the empty
 * middle of a large hole and passes the rest to `addPart`, which splits it where corner radii
 * differ. `boxVertex` and `framePicture` put position, radius and half size into the same slots,
 * measured from the middle of the shape, so the two must be changed together.
 */
#include "engine/canvas/Shapes.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Layout.h"

namespace {

constexpr float smoothEdge = 2;  // how far it reaches beyond a sharp box: a pixel of a small window
constexpr float noHole = 1e5f;
constexpr float cornerDepth = 0.3f;  // how far a round corner cuts in along its diagonal, by its radius

float fitting(float radius, Rect place) {
    // No more than half the shorter side, so that two corners never overlap: 30 on a box 100 by 40
    // becomes 20.
    return std::max(0.f, std::min(radius, std::min(place.width, place.height) / 2));
}

Vec4 packed(const std::optional<Oval>& oval, Vec2 origin) {
    if (!oval) return {0, 0, 0, 0};
    const Vec2 middle = oval->middle - origin;
    // Holds reciprocals, with radii of at least 0.01 so that none divides by zero. All zeros mean
    // no oval.
    return {middle.x, middle.y, 1 / std::max(oval->radii.x, 0.01f), 1 / std::max(oval->radii.y, 0.01f)};
}

void addQuad(UiMesh& mesh, const BoxShape& shape, Rect area, float radius, Color color) {
    if (area.width <= 0 || area.height <= 0) return;
    UiVertex* const corners = mesh.addQuad(area, {}, {});
    for (int i = 0; i < 4; ++i) {
        corners[i] = boxVertex(shape, xy(corners[i].position), color);
        // `boxVertex` has put in the first corner's radius, but this quad may belong to another
        // corner.
        corners[i].uv[2].y = fitting(radius, shape.place);
    }
}

// Corners of different radii are drawn apart, each with its quarter.
void addPart(UiMesh& mesh, const BoxShape& shape, Rect area, Color color) {
    const Vec4 r = shape.radii;
    if (r.x == r.y && r.y == r.z && r.z == r.w) return addQuad(mesh, shape, area, r.x, color);
    // Only has to reach past the area, which `overlapOf` cuts it to; nothing further than this
    // from the middle is drawn. The radii go from top left clockwise.
    constexpr float far = 16384;
    const Vec2 middle = shape.place.center();
    addQuad(mesh, shape, overlapOf(area, {middle.x - far, middle.y, far, far}), r.x, color);
    addQuad(mesh, shape, overlapOf(area, {middle.x, middle.y, far, far}), r.y, color);
    addQuad(mesh, shape, overlapOf(area, {middle.x, middle.y - far, far, far}), r.z, color);
    addQuad(mesh, shape, overlapOf(area, {middle.x - far, middle.y - far, far, far}), r.w, color);
}

}  // namespace

Rect grown(Rect rect, float by) { return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by}; }
Rect moved(Rect rect, Vec2 by) { return {rect.x + by.x, rect.y + by.y, rect.width, rect.height}; }

Rect boundsOf(Rect rect, const Matrix4& matrix) {
    const Vec2 middle = xy(matrix.transformPoint(withZ(rect.center(), 0)));
    const Vec4 x = matrix.columns[0] * (rect.width / 2), y = matrix.columns[1] * (rect.height / 2);
    // Absolute values add up the reach of both half sides, whatever the rotation: 100 by 40 turned
    // by 90 degrees gives 40 by 100. The matrix must be affine.
    const Vec2 half{std::abs(x.x) + std::abs(y.x), std::abs(x.y) + std::abs(y.y)};
    return Rect::fromMinMax(middle - half, middle + half);
}

UiVertex boxVertex(const BoxShape& shape, Vec2 position, Color color) {
    const Vec2 middle = shape.place.center();
    // A missing hole becomes one set in so far that nothing of it remains.
    const BoxShape::Hole hole = shape.hole.value_or(BoxShape::Hole{noHole});
    const Vec2 kind{shape.isLight ? uiKind::light : uiKind::box, fitting(shape.radii.x, shape.place)};
    return {withZ(position, 0),
            toColor32(color),
            {hole.offset, position - middle, kind, shape.place.size() / 2},
            {shape.softness, hole.inset, shape.fadesSquared ? 1.f : 0.f},
            packed(shape.oval, middle)};
}

void addBox(UiMesh& mesh, const BoxShape& shape, Color color) {
    if (color.a <= 0 || shape.place.width <= 0 || shape.place.height <= 0) return;
    // Half of the soft edge lies outside the box: a softness of 20 needs 12 more on each side.
    Rect area = grown(shape.place, shape.softness / 2 + smoothEdge);
    if (shape.oval) {
        const Oval& oval = *shape.oval;
        area = overlapOf(area, Rect::fromMinMax(oval.middle - oval.radii, oval.middle + oval.radii));
    }
    Rect empty;
    if (shape.hole) {
        const float radius =
            fitting(std::max({shape.radii.x, shape.radii.y, shape.radii.z, shape.radii.w}), shape.place);
        // The spared rectangle must stay clear of the hole's round corners and smooth edge. A box
        // of 200 with radius 20 and inset 10 loses 18 on each side, which leaves 164 by 164
        // undrawn.
        const float inset = shape.hole->inset + radius * cornerDepth + smoothEdge;
        empty = overlapOf(area, grown(moved(shape.place, shape.hole->offset), -inset));
    }
    constexpr float worthSparing = 64 * 64;
    if (empty.width * empty.height < worthSparing) return addPart(mesh, shape, area, color);
    // Strips above and below take the full width, those at the sides only the height between. They
    // must not overlap, or a translucent colour would be blended twice.
    addPart(mesh, shape, Rect::fromMinMax({area.x, empty.max().y}, area.max()), color);
    addPart(mesh, shape, Rect::fromMinMax(area.min(), {area.max().x, empty.y}), color);
    addPart(mesh, shape, Rect::fromMinMax({area.x, empty.y}, {empty.x, empty.max().y}), color);
    addPart(mesh, shape, Rect::fromMinMax({empty.max().x, empty.y}, {area.max().x, empty.max().y}), color);
}

void addAround(UiMesh& mesh, Rect area, Rect hole, float radius, Color color) {
    constexpr float endless = -1;  // as a softness: the shape has no outer edge
    // Goes past `addBox`, which would limit the area to the surroundings of the hole.
    addQuad(mesh, {.place = hole, .softness = endless, .hole = BoxShape::Hole{}}, area, radius, color);
}

void framePicture(UiVertex& vertex, Rect frame, float radius, const std::optional<Oval>& oval, float fadeFrom) {
    vertex.uv[1] = xy(vertex.position) - frame.center();
    vertex.uv[2].y = fitting(radius, frame);
    if (radius > 0) vertex.uv[3] = frame.size() / 2;
    vertex.oval = packed(oval, frame.center());
    vertex.finish.z = std::min(fadeFrom, 0.99f);
}

void fadeEdges(UiMesh& mesh, Rect edges, const Padding& widths) {
    // The two points of each call differ in one coordinate only, so each fade runs straight across
    // its edge, from inside to the border.
    mesh.fadeOut(edges.min() + Vec2{widths.left, 0}, edges.min());
    mesh.fadeOut(edges.min() + Vec2{0, widths.bottom}, edges.min());
    mesh.fadeOut(edges.max() - Vec2{widths.right, 0}, edges.max());
    mesh.fadeOut(edges.max() - Vec2{0, widths.top}, edges.max());
}
