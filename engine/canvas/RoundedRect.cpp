#include "engine/canvas/RoundedRect.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

void RoundedRect::describe(TypeDescription<RoundedRect>& type) {
    type.name("RoundedRect")
        .base<Graphic>()
        .property("radius", &RoundedRect::radius, &RoundedRect::setRadius)
        .property("borderWidth", &RoundedRect::borderWidth, &RoundedRect::setBorderWidth)
        .property("borderColor", &RoundedRect::borderColor, &RoundedRect::setBorderColor)
        .property("lowerColor", &RoundedRect::lowerColor, &RoundedRect::setLowerColor)
        .property("shadowSize", &RoundedRect::shadowSize, &RoundedRect::setShadowSize)
        .property("shadowOffset", &RoundedRect::shadowOffset, &RoundedRect::setShadowOffset)
        .property("shadowColor", &RoundedRect::shadowColor, &RoundedRect::setShadowColor);
}

namespace {

// `softness` is the width of the edge, 0 for a sharp one; a `line` above 0 leaves only a frame of that width.
void addBox(UiMesh& mesh, Rect place, float radius, float softness, float line, Color upper, Color lower) {
    const Vec2 half = place.size() / 2;
    const float margin = softness / 2 + 1;  // the smooth edge reaches beyond the box
    const Rect drawn{place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin};
    UiVertex* const corners = mesh.addQuad(drawn, {}, toColor32(upper), uiKind::box);
    for (int i = 0; i < 4; ++i) {
        UiVertex& corner = corners[i];
        corner.uv = {xy(corner.position) - place.center(), Vec2{softness, line},
                     Vec2{uiKind::box, std::clamp(radius, 0.f, std::min(half.x, half.y))}, half};
    }
    corners[0].color = corners[3].color = toColor32(lower);
}

}  // namespace

void RoundedRect::buildMesh(UiMesh& mesh) {
    const Rect place = rect();
    if (place.width <= 0 || place.height <= 0) return;
    if (look.shadowSize > 0 && look.shadowColor.a > 0) {
        Rect shadow = place;
        shadow.x += look.shadowOffset.x;
        shadow.y += look.shadowOffset.y;
        const Color shade = look.shadowColor.withAlpha(look.shadowColor.a * shownColor().a);
        addBox(mesh, shadow, std::max(look.radius, look.shadowSize / 2), look.shadowSize, 0, shade, shade);
    }
    const Color lower = look.lowerColor.a > 0 ? look.lowerColor * tint() * Color{1, 1, 1, color().a} : shownColor();
    if (shownColor().a > 0) addBox(mesh, place, look.radius, 0, 0, shownColor(), lower);
    if (look.borderWidth > 0 && look.borderColor.a > 0) {
        const Color line = look.borderColor.withAlpha(look.borderColor.a * shownColor().a);
        addBox(mesh, place, look.radius, 0, look.borderWidth, line, line);
    }
}
