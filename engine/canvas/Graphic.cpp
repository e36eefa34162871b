/*
 * Keeps the mesh of a canvas element and rebuilds it only when it is asked for and out of date.
 * Setters mark it dirty and count the change for the canvases, and `mesh` then calls the virtual
 * `buildMesh` and lets the enabled mesh effects of the object work on the result. A subclass
 * supplies the triangles and may name further reasons for a rebuild.
 */
#include "engine/canvas/Graphic.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/Role.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"

void Graphic::describe(TypeDescription<Graphic>& type) {
    type.name("Graphic")
        .base<Component>()
        .property("color", &Graphic::color, &Graphic::setColor)
        .property("alpha", &Graphic::alpha, &Graphic::setAlpha)
        .property("material", &Graphic::material, &Graphic::setMaterial)
        .field("raycastTarget", &Graphic::raycastTarget)
        .field("touchSize", &Graphic::touchSize);
}

void Graphic::setColor(Color color) {
    if (color == ownColor) return;
    ownColor = color;
    markDirty();
}

void Graphic::setTint(Color tint) {
    if (tint == ownTint) return;
    ownTint = tint;
    markDirty();
}

void Graphic::setMaterial(std::shared_ptr<Material> material) {
    if (material == ownMaterial) return;
    ownMaterial = std::move(material);
    markDirty();
}

// Null when the object has a plain transform. `rect` is then empty.
RectTransform* Graphic::rectTransform() const { return roleOf<RectTransform>(transform()); }

Rect Graphic::rect() const {
    const RectTransform* const place = rectTransform();
    return place ? place->rect() : Rect();
}

bool Graphic::isHit(Vec2 point) const {
    const Rect place = rect();
    // What is missing is shared between both sides: a touch size of 44 on a width of 30 adds 7
    // left and 7 right. A side that is large enough gets nothing.
    const Vec2 more{std::max(touchSize - place.width, 0.f) / 2, std::max(touchSize - place.height, 0.f) / 2};
    return Rect::fromMinMax(place.min() - more, place.max() + more).contains(point);
}

float Graphic::pixelsPerUnit() const {
    const Canvas* const canvas = getComponentInParent<Canvas>();
    return canvas ? canvas->scaleFactor() : 1;
}

void Graphic::markDirty() {
    isDirty = true;
    // A count shared by all graphics, which shows that something has changed without a search
    // through them.
    ++canvasChanges().graphics;
}

void Graphic::buildMesh(UiMesh& mesh) {
    if (shownColor().a > 0) mesh.addQuad(rect(), {}, toColor32(shownColor()), uiKind::plain);
}

const UiMesh& Graphic::mesh() {
    const Rect now = rect();
    // Size and screen are compared here because they change without a call to `markDirty`.
    if (!isDirty && now == builtFor && Screen::size() == builtForScreen && !isOutdated()) return built;
    isDirty = false;  // before the work: an effect may ask for the next one
    builtFor = now;
    builtForScreen = Screen::size();
    built.clear();
    buildMesh(built);
    // Effects run in the order of the components, each on the result of the one before.
    for (const auto& part : object().components())
        if (auto* const effect = dynamic_cast<MeshEffect*>(part.get()); effect && effect->isActiveAndEnabled())
            effect->modify(built);
    // A texture that the mesh got while it was built takes precedence, such as the one that
    // `Image::addPicture` sets.
    if (!built.texture) built.texture = texture();
    builtBounds = built.bounds();
    return built;
}

// Rebuilds at once and not at the next drawing, so that the mesh can let go of the texture right
// away. A mesh that uses none of these is left alone.
void Graphic::leave(std::span<const std::shared_ptr<Texture>> textures) {
    if (!built.texture || std::ranges::find(textures, built.texture) == textures.end()) return;
    markDirty();
    mesh();
}

void MeshEffect::describe(TypeDescription<MeshEffect>& type) { type.name("MeshEffect").base<Component>(); }

void MeshEffect::markDirty() {
    // The effect has no mesh of its own, so the graphics beside it have to be rebuilt.
    for (Graphic* const graphic : object().getComponents<Graphic>()) graphic->markDirty();
}
