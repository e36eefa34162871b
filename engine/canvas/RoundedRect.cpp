/*
 * Builds the mesh of a rounded box and its decorations from a BoxStyle. buildMesh makes a
 * BoxPainter for one pass and calls its steps in turn; a decoration without size is skipped. The
 * steps take their outline from box() and append to one shared mesh, so the order of calls decides
 * what covers what. Steps that cut or shade their part build it in a mesh of its own first.
 */
#include "engine/canvas/RoundedRect.h"

#include <algorithm>

#include "engine/canvas/Shapes.h"
#include "engine/types/TypeDescription.h"

// Ties a style member to get and set, so that a described value is written through change(), as
// the public setters do.
template<auto member>
void RoundedRect::describeOne(TypeDescription<RoundedRect>& type, std::string_view name) {
    type.property(name, &RoundedRect::get<member>, &RoundedRect::set<member>);
}

void RoundedRect::describe(TypeDescription<RoundedRect>& type) {
    type.name("RoundedRect").base<Graphic>();
    describeOne<&BoxStyle::radius>(type, "radius");
    describeOne<&BoxStyle::corners>(type, "corners");
    describeOne<&BoxStyle::lowerColor>(type, "lowerColor");
    describeOne<&BoxStyle::shades>(type, "shades");
    describeOne<&BoxStyle::sideways>(type, "sideways");
    describeOne<&BoxStyle::borderWidth>(type, "borderWidth");
    describeOne<&BoxStyle::borderColor>(type, "borderColor");
    describeOne<&BoxStyle::borderLowerColor>(type, "borderLowerColor");
    describeOne<&BoxStyle::edgeWidth>(type, "edgeWidth");
    describeOne<&BoxStyle::edgeColor>(type, "edgeColor");
    describeOne<&BoxStyle::lipHeight>(type, "lipHeight");
    describeOne<&BoxStyle::lipColor>(type, "lipColor");
    describeOne<&BoxStyle::outlineWidth>(type, "outlineWidth");
    describeOne<&BoxStyle::outlineColor>(type, "outlineColor");
    describeOne<&BoxStyle::shadowSize>(type, "shadowSize");
    describeOne<&BoxStyle::shadowOffset>(type, "shadowOffset");
    describeOne<&BoxStyle::shadowColor>(type, "shadowColor");
    describeOne<&BoxStyle::glowColor>(type, "glowColor");
    describeOne<&BoxStyle::glowStrength>(type, "glowStrength");
    describeOne<&BoxStyle::glowAt>(type, "glowAt");
    describeOne<&BoxStyle::glowSize>(type, "glowSize");
    describeOne<&BoxStyle::glowShare>(type, "glowShare");
}

namespace {

constexpr float tuck = 1;  // what lies behind the face reaches this far under it, so that no seam shows

class BoxPainter {
public:
    BoxPainter(UiMesh& mesh, const BoxStyle& style, Rect place, Color tint)
        : mesh(mesh), style(style), place(place), tint(tint) {}

    void shadow() {
        if (style.shadowSize <= 0) return;
        // The least radius rounds the shadow even of a box with square corners.
        BoxShape shape = box(0, style.shadowSize / 2);
        shape.place = moved(place, style.shadowOffset);
        shape.softness = 2 * style.shadowSize;
        // The shape has moved by the offset, so the hole moves back by as much and stays under the
        // face, `tuck` smaller on each side.
        shape.hole = BoxShape::Hole{tuck, -style.shadowOffset};
        // Only the alpha of the tint counts here; its colour leaves the shadow as it is.
        addBox(mesh, shape, style.shadowColor.withAlpha(style.shadowColor.a * tint.a));
    }

    void outline() {
        if (style.outlineWidth <= 0) return;
        BoxShape shape = box(style.outlineWidth);
        // With a width of 3 the shape is grown by 3 and the hole lies 4 inside that, so 1 under
        // the face.
        shape.hole = BoxShape::Hole{style.outlineWidth + tuck};
        addBox(mesh, shape, style.outlineColor * tint);
    }

    void lip() {
        if (style.lipHeight <= 0) return;
        BoxShape shape = box();
        shape.place.y -= style.lipHeight;
        UiMesh part;
        addBox(part, shape, style.lipColor * tint);
        // Keeps only what lies below the top of the lower corners' curve, as the face covers the
        // rest. With the box at y 0, 40 high, a radius of 12 and a lip of 4, that is from -4 to
        // 12.
        part.cut({0, -1}, -(place.y + std::min(style.radius, place.height / 2)));
        mesh.add(part);
    }

    void face(Color color) {
        // Shades take precedence over lowerColor. addShaded wants the colour tinted already, while
        // addRunning tints by itself.
        if (!style.shades.empty()) return addShaded(box(), color * tint, style.shades, style.sideways);
        addRunning(box(), color, style.lowerColor, style.sideways);
    }

    void glow() {
        const Vec2 radii = style.glowSize + scale(style.glowShare, place.size());
        if (radii.x <= 0 || radii.y <= 0 || style.glowColor.a <= 0) return;
        BoxShape shape = box();
        // glowAt counts from the top but the rectangle's y from the bottom, hence 1 - y.
        shape.oval = Oval{place.pointAt({style.glowAt.x, 1 - style.glowAt.y}), radii};
        addBox(mesh, shape, style.glowColor.withAlpha(style.glowColor.a * style.glowStrength) * tint);
    }

    void edge() {
        if (style.edgeWidth <= 0) return;
        BoxShape shape = box(-style.borderWidth);
        // The hole is as large as the shape but lies lower, which leaves a sliver along the top.
        shape.hole = BoxShape::Hole{0, {0, -style.edgeWidth}};
        UiMesh part;
        addBox(part, shape, style.edgeColor * tint);
        // The larger upper corner decides how far down the sliver is kept, up to half the height.
        // Square corners give 0, so the cut keeps at least edgeWidth + tuck.
        const float depth = std::min(std::max(shape.radii.x, shape.radii.y), shape.place.height / 2);
        part.cut({0, 1}, shape.place.max().y - std::max(depth, style.edgeWidth + tuck));
        mesh.add(part);
    }

    void border() {
        if (style.borderWidth <= 0) return;
        BoxShape shape = box();
        shape.hole = BoxShape::Hole{style.borderWidth};
        // The border runs from top to bottom even where the face runs sideways.
        addRunning(shape, style.borderColor, style.borderLowerColor, false);
    }

private:
    BoxShape box(float growth = 0, float leastRadius = 0) const {
        const auto radius = [&](float own) {
            const float given = own < 0 ? style.radius : own;
            // A radius grows with the box, so that the curves stay parallel: 8 with a growth of 3
            // gives 11. A square corner isn't rounded by growth, and shrinking by more than the
            // radius stops at leastRadius.
            return std::max(given > 0 ? given + growth : 0, leastRadius);
        };
        const Vec4 own = style.corners;
        return {grown(place, growth), {radius(own.x), radius(own.y), radius(own.z), radius(own.w)}};
    }

    void addRunning(const BoxShape& shape, Color from, Color to, bool sideways) {
        if (to.a <= 0) return addBox(mesh, shape, from * tint);
        // Vertices before this index belong to parts already painted and keep their colours.
        const std::size_t first = mesh.vertices.size();
        addBox(mesh, shape, Color::white());
        for (UiVertex& vertex : std::span(mesh.vertices).subspan(first)) {
            const float share = sideways ? (vertex.position.x - place.x) / place.width
                                         : (place.max().y - vertex.position.y) / place.height;
            vertex.color = toColor32(lerp(from, to, share) * tint);
        }
    }

    void addShaded(const BoxShape& shape, Color color, std::span<const Shade> shades, bool sideways) {
        UiMesh part;
        addBox(part, shape, color);
        part.shade(place.pointAt({0, 1}), place.pointAt(sideways ? Vec2{1, 1} : Vec2{0, 0}), shades);
        mesh.add(part);
    }

    UiMesh& mesh;
    const BoxStyle& style;
    const Rect place;
    const Color tint;
};

}  // namespace

void RoundedRect::buildMesh(UiMesh& mesh) {
    const Rect place = rect();
    // This also keeps the divisions in addRunning from a width or height of zero.
    if (place.width <= 0 || place.height <= 0) return;
    BoxPainter paint(mesh, style, place, tint());
    paint.shadow();
    paint.outline();
    paint.lip();
    paint.face(color());
    paint.glow();
    paint.edge();
    paint.border();
}
