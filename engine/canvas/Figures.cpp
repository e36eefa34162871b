/*
 * Builds the meshes of graphics that need no picture of their own: a glow, a ring, a cover with a
 * hole, and a sign from the icon font. The setters go through `change` or mark the layout, and
 * `Graphic::mesh` calls `buildMesh` when something is out of date. Cutout and Icon also depend on
 * things that change without their setters, so they compare what they last drew with the present
 * state.
 */
#include "engine/canvas/Figures.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Exception.h"
#include "engine/canvas/Shapes.h"
#include "engine/canvas/text/Fonts.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

// ---- Glow ----

void Glow::describe(TypeDescription<Glow>& type) {
    type.name("Glow").base<Graphic>().property("additive", &Glow::additive, &Glow::setAdditive);
}

void Glow::buildMesh(UiMesh& mesh) {
    const Rect place = rect();
    // Radii of half the size let the oval touch all four sides of the rectangle.
    addBox(mesh,
           {.place = place, .oval = Oval{place.center(), place.size() / 2}, .fadesSquared = true, .isLight = adds},
           shownColor());
}

// ---- Ring ----

void Ring::describe(TypeDescription<Ring>& type) {
    type.name("Ring")
        .base<Graphic>()
        .property("thickness", &Ring::thickness, &Ring::setThickness)
        .property("fillAmount", &Ring::fillAmount, &Ring::setFillAmount)
        .property("fillReversed", &Ring::fillReversed, &Ring::setFillReversed)
        .property("trackColor", &Ring::trackColor, &Ring::setTrackColor)
        .property("tail", &Ring::tail, &Ring::setTail)
        .operation("setFillAmount", &Ring::setFillAmount);
}

void Ring::setFillAmount(float share) { change(amount, clamp01(share)); }

void Ring::buildMesh(UiMesh& mesh) {
    // A point grown by the radius is a square, and corners with that same radius make it a circle.
    // A rectangle of 100 by 60 gives a ring of radius 30 in its middle.
    const Vec2 middle = rect().center();
    const float radius = std::min(rect().width, rect().height) / 2;
    const BoxShape shape{.place = grown({middle.x, middle.y, 0, 0}, radius),
                         .radii = {radius, radius, radius, radius},
                         .hole = BoxShape::Hole{width}};
    // The track has a colour of its own and takes over only the tint.
    addBox(mesh, shape, track * tint());
    // Beyond this there is at least one slice, so the division by `slices` is never by zero.
    if (amount <= 0 || radius <= 0) return;

    // A fan that is wider than the ring: the shader finds the round edges.
    constexpr float slicesAround = 12;
    // An amount of 0.3 gives 3.6, so 4 slices of 27 degrees each. No slice is wider than 30
    // degrees.
    const int slices = ceilToInt(amount * slicesAround);
    // The straight outer edge of a slice comes nearest to the middle halfway along, by the cosine
    // of half its angle. Dividing by that of 15 degrees keeps it 2 units outside the circle:
    // radius 50 gives about 53.8.
    const float reach = (radius + 2) / std::cos(pi / slicesAround), inner = std::max(radius - width - 2, 0.f);
    for (int i = 0; i <= slices; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(slices), angle = share * amount * 2 * pi;
        // Angle 0 points up and grows with the clock. Reversed mirrors it.
        const Vec2 way{reversed ? -std::sin(angle) : std::sin(angle), std::cos(angle)};
        const Color color = shownColor() * Color{1, 1, 1, hasTail ? share : 1};
        const auto at = static_cast<std::uint32_t>(mesh.vertices.size());
        mesh.vertices.push_back(boxVertex(shape, middle + way * inner, color));
        mesh.vertices.push_back(boxVertex(shape, middle + way * reach, color));
        // Joins this pair of vertices to the one before, which the first pair doesn't have.
        if (i > 0) mesh.triangles.insert(mesh.triangles.end(), {at - 2, at - 1, at + 1, at + 1, at, at - 2});
    }
}

// ---- Cutout ----

void Cutout::describe(TypeDescription<Cutout>& type) {
    type.name("Cutout").base<Graphic>().field("hole", &Cutout::hole).field("radius", &Cutout::radius);
}

// Brings two opposite corners of the other rectangle into this one's coordinates. An empty
// rectangle stands for no hole.
Rect Cutout::holePlace() const {
    if (!hole || !hole->object().isActive()) return {};
    const auto corners = hole->worldCorners();
    return Rect::fromMinMax(xy(transform().toLocalPoint(corners[0])), xy(transform().toLocalPoint(corners[2])));
}

bool Cutout::isHit(Vec2 point) const { return Graphic::isHit(point) && !holePlace().contains(point); }

void Cutout::onLate() {
    // The other rectangle can move or be switched off without telling this one, so its place is
    // compared with the drawn one.
    if (holePlace() != drawnHole) markDirty();
}

void Cutout::buildMesh(UiMesh& mesh) {
    drawnHole = holePlace();
    addAround(mesh, rect(), drawnHole, radius, shownColor());
}

// ---- Icon ----

void Icon::describe(TypeDescription<Icon>& type) {
    type.name("Icon")
        .base<Graphic>()
        .property("icon", &Icon::icon, &Icon::setIcon)
        .operation("setIcon", &Icon::setIcon);
}

void Icon::setIcon(std::string icon) {
    // Throws before anything is changed, so the former icon stays.
    if (!icon.empty() && !Fonts::shared().iconCode(icon)) throw Exception("there is no icon \"" + icon + '"');
    // Only the step between no icon and some icon changes `ignoresLayout`. Another name keeps the
    // layout.
    if (icon.empty() != name.empty()) markLayoutDirty(object());
    change(name, std::move(icon));
}

LayoutSizes Icon::layoutSizes(Axis axis) const { return keptSize(object(), axis); }

bool Icon::isOutdated() const { return glyphGeneration != GlyphAtlas::shared().generation(); }

void Icon::buildMesh(UiMesh& mesh) {
    Fonts& fonts = Fonts::shared();
    // Noted even for an empty name, which would otherwise stay outdated and be rebuilt each time.
    // It is read before the glyph is looked up, so a new generation that arises there still causes
    // a rebuild.
    glyphGeneration = GlyphAtlas::shared().generation();
    if (name.empty()) return;
    Font& font = fonts.find(Fonts::iconFamily);
    const AtlasGlyph& glyph = GlyphAtlas::shared().find(font, font.glyphOf(fonts.iconCode(name)));
    if (glyph.page < 0) return;
    const float size = std::min(rect().width, rect().height);
    // The glyph's box is in shares of the icon's size, with 0.5 as the middle. At size 40 a box
    // that begins at 0.1 starts 16 units left of the centre.
    const Vec2 corner = rect().center() + (glyph.box.min() - Vec2{0.5f, 0.5f}) * size;
    mesh.addQuad({corner.x, corner.y, glyph.box.width * size, glyph.box.height * size}, glyph.uv,
                 toColor32(shownColor()), uiKind::glyph + static_cast<float>(glyph.page));
}
