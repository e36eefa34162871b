/*
 * Builds the meshes of pictures. `Image::buildMesh` places the sprite as a simple or a sliced
 * picture, finishes its vertices, adds a shadow, fades the edges and at last cuts away what the
 * fill amount leaves out. The steps hand on the rectangle that the picture really covers, which
 * can differ from the element's own. RawImage shows a part of a texture without any of these
 * steps.
 */
#include "engine/canvas/Image.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/PictureAtlas.h"
#include "engine/canvas/Shapes.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<ImageType>& type) {
    type.value("Simple", ImageType::Simple).value("Sliced", ImageType::Sliced).value("Filled", ImageType::Filled);
}
void describe(EnumDescription<FillMethod>& type) {
    type.value("Horizontal", FillMethod::Horizontal)
        .value("Vertical", FillMethod::Vertical)
        .value("Radial", FillMethod::Radial);
}

void OvalFade::describe(TypeDescription<OvalFade>& type) {
    type.field("at", &OvalFade::at).field("radii", &OvalFade::radii).field("from", &OvalFade::from);
}

void Image::describe(TypeDescription<Image>& type) {
    type.name("Image")
        .base<Graphic>()
        .property("sprite", &Image::sprite, &Image::setSprite)
        .property("type", &Image::type, &Image::setType)
        .property("fill", &Image::fill, &Image::setFill)
        .property("fillReversed", &Image::fillReversed, &Image::setFillReversed)
        .property("fillAmount", &Image::fillAmount, &Image::setFillAmount)
        .property("pixelsPerUnitMultiplier", &Image::pixelsPerUnitMultiplier, &Image::setPixelsPerUnitMultiplier)
        .property("preserveAspect", &Image::preserveAspect, &Image::setPreserveAspect)
        .property("cover", &Image::cover, &Image::setCover)
        .property("focus", &Image::focus, &Image::setFocus)
        .property("radius", &Image::radius, &Image::setRadius)
        .property("grey", &Image::grey, &Image::setGrey)
        .property("silhouette", &Image::silhouette, &Image::setSilhouette)
        .property("fade", &Image::fade, &Image::setFade)
        .property("ovalFade", &Image::ovalFade, &Image::setOvalFade)
        .property("shadow", &Image::shadow, &Image::setShadow)
        .operation("setNativeSize", &Image::setNativeSize);
}

void Image::setSprite(std::shared_ptr<Sprite> sprite) {
    // Only gaining or losing a sprite touches the layout. One sprite in place of another just
    // rebuilds the mesh.
    if (!sprite != !ownSprite) markLayoutDirty(object());
    change(ownSprite, std::move(sprite));
}
void Image::setType(ImageType type) { change(ownType, type); }
void Image::setFill(FillMethod fill) { change(ownFill, fill); }
void Image::setFillReversed(bool now) { change(reversed, now); }
void Image::setFillAmount(float share) { change(amount, clamp01(share)); }
// `addSliced` divides by it, so it is kept above zero.
void Image::setPixelsPerUnitMultiplier(float now) { change(multiplier, std::max(now, 0.01f)); }
void Image::setPreserveAspect(bool preserve) { change(keepsAspect, preserve); }

void Image::setNativeSize() {
    RectTransform* const place = rectTransform();
    // Without a sprite or a RectTransform the size stays as it is.
    if (!place || !ownSprite) return;
    place->setSize(Axis::horizontal, ownSprite->rect.width);
    place->setSize(Axis::vertical, ownSprite->rect.height);
}

std::shared_ptr<Texture> Image::texture() const { return ownSprite ? ownSprite->texture : nullptr; }

// The sprite's rectangle in texture coordinates from 0 to 1: 64 pixels of a texture 256 wide give
// 0.25. A size of 0 counts as 1, against a division by zero.
Rect shareOfTexture(const Sprite& sprite) {
    const auto width = static_cast<float>(std::max(sprite.texture->width(), 1));
    const auto height = static_cast<float>(std::max(sprite.texture->height(), 1));
    return {sprite.rect.x / width, sprite.rect.y / height, sprite.rect.width / width, sprite.rect.height / height};
}

void Image::buildMesh(UiMesh& mesh) {
    Rect place = rect();
    if (place.width <= 0 || place.height <= 0) return;
    // Without a texture a plain rectangle is drawn, but not when the picture should keep its
    // aspect or cover: its proportions aren't known then, and nothing is shown.
    if (texture()) {
        place = addPicture(mesh);
        finishPicture(mesh, place);
    } else if (!keepsAspect && !covers) {
        Graphic::buildMesh(mesh);
    }
    fadeEdges(mesh, place, fades);
    // Comes last, so that the cut goes through the shadow as well as the picture.
    if (amount < 1) cutToFill(mesh, place);
}

// Returns what it covers.
Rect Image::addPicture(UiMesh& mesh) const {
    const Rect frame = rect();
    const Vec2 size = ownSprite->rect.size();
    Rect place = frame;
    if ((keepsAspect || covers) && ownType != ImageType::Sliced && size.x > 0 && size.y > 0) {
        // The two scales at which the sprite fits the width and the height. A frame of 200 by 100
        // and a sprite of 50 by 50 give 4 and 2: covering takes 4 and draws 200 by 200, fitting
        // takes 2 and draws 100 by 100.
        const auto [smaller, larger] = std::minmax({frame.width / size.x, frame.height / size.y});
        const Vec2 fitted = size * (covers ? larger : smaller);
        // Shares out the space that is left, or the overhang when covering, where it is negative.
        // The focus counts y from the top, hence 1 - y. In the covering case above a focus of 0.5
        // lets 50 units stick out below and above, and a focus y of 0 keeps the top in view.
        const Vec2 low = frame.min() + scale(frame.size() - fitted, Vec2{ownFocus.x, 1 - ownFocus.y});
        place = {low.x, low.y, fitted.x, fitted.y};
    }
    // The longer side in screen pixels tells how large the picture is needed. Texture and
    // coordinates both have to come from this result, as they belong together.
    const PlacedPicture picture = placePicture(*ownSprite, std::max(place.width, place.height) * pixelsPerUnit());
    mesh.texture = picture.texture;
    if (ownType == ImageType::Sliced)
        addSliced(mesh, place, picture.uv);
    else
        mesh.addQuad(place, picture.uv, toColor32(shownColor()));
    // The overhang is cut off, so the frame and not the larger place is what the later steps work
    // with.
    if (covers) mesh.cut(frame);
    return covers ? frame : place;
}

void Image::finishPicture(UiMesh& mesh, Rect place) const {
    std::optional<Oval> within;
    // The oval is given in shares of the place with y from the top, while the mesh counts y
    // upwards.
    if (oval) within = Oval{place.pointAt({oval->at.x, 1 - oval->at.y}), scale(oval->radii, place.size())};
    for (UiVertex& vertex : mesh.vertices) {
        vertex.finish = {isGrey ? 1.f : 0.f, isFlat ? 1.f : 0.f, 0};
        framePicture(vertex, place, corner, within, oval ? oval->from : 0);
    }
    if (shadowDrop == 0) return;
    // The copy keeps the finished picture. The vertices at hand become the shadow, and the picture
    // is added after them so that it is drawn on top.
    const UiMesh picture = mesh;
    for (UiVertex& vertex : mesh.vertices) {
        vertex.position.y -= shadowDrop;
        // The shadow fades along with the picture: at half alpha it has 0.15.
        vertex.color = toColor32({0, 0, 0, 0.3f * shownColor().a});
    }
    mesh.add(picture);
}

// Cuts the place into three columns and three rows. Corners keep their proportions, and the parts
// between them stretch.
void Image::addSliced(UiMesh& mesh, Rect place, Rect uv) const {
    const Vec4 border = ownSprite->border;  // left, bottom, right, top
    const Vec2 pixels = ownSprite->rect.size();
    // Borders that don't fit shrink together.
    const auto cuts = [&](float low, float high, float pixelCount, float from, float length, float uvFrom,
                          float uvLength) {
        // The length that both borders take. Borders of 30 and 30 on a length of 40 with
        // multiplier 1 want 60, so the scale is 2/3 and each gets 20, with nothing left between.
        // The texture coordinates don't shrink with them, so the whole border is still shown.
        const float wanted = (low + high) / multiplier;
        const float scale = wanted > length && wanted > 0 ? length / wanted / multiplier : 1 / multiplier;
        const float share = pixelCount > 0 ? uvLength / pixelCount : 0;
        // Four stops from low to high, each with its position in x and its texture coordinate in
        // y.
        return std::array<Vec2, 4>{Vec2{from, uvFrom},
                                   {from + low * scale, uvFrom + low * share},
                                   {from + length - high * scale, uvFrom + uvLength - high * share},
                                   {from + length, uvFrom + uvLength}};
    };
    const auto x = cuts(border.x, border.z, pixels.x, place.x, place.width, uv.x, uv.width);
    const auto y = cuts(border.y, border.w, pixels.y, place.y, place.height, uv.y, uv.height);
    const Color32 tint = toColor32(shownColor());
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Vec2 left = x[column], right = x[column + 1], low = y[row], high = y[row + 1];
            // A border of 0, or a middle that has been used up, leaves a stripe without area.
            if (right.x <= left.x || high.x <= low.x) continue;
            mesh.addQuad({left.x, low.x, right.x - left.x, high.x - low.x},
                         {left.y, low.y, right.y - left.y, high.y - low.y}, tint);
        }
}

void Image::cutToFill(UiMesh& mesh, Rect place) const {
    // An empty fill has to be handled here: the two lines of a radial fill would fall together.
    if (amount <= 0) return mesh.clear();
    const float side = reversed ? -1.f : 1.f;
    if (ownFill == FillMethod::Horizontal) {
        // `cut` keeps the side to which the normal points. At x 0 and width 200 an amount of 0.25
        // puts the edge at 50 and keeps what is left of it. Reversed, the edge is at 150 and the
        // right part stays.
        const float edge = place.x + place.width * (reversed ? 1 - amount : amount);
        return mesh.cut({-side, 0}, -side * edge);
    }
    if (ownFill == FillMethod::Vertical) {
        // Fills from the bottom upwards, or from the top downwards when reversed.
        const float edge = place.y + place.height * (reversed ? 1 - amount : amount);
        return mesh.cut({0, -side}, -side * edge);
    }
    // Around, from the top: a wedge is what two lines through the middle leave, or, beyond half a turn, its two halves.
    const Vec2 middle = place.center();
    const float angle = amount * 2 * pi;
    // The first normal keeps the half where the fill begins, and the second keeps what lies before
    // the end angle. At a quarter these are (1, 0) and (0, 1), which leaves the upper right.
    // Reversed swaps left and right.
    const Vec2 startSide{side, 0}, endSide{-side * std::cos(angle), std::sin(angle)};
    const auto cutThroughMiddle = [&](UiMesh& part, Vec2 normal) { part.cut(normal, dot(normal, middle)); };
    if (amount <= 0.5f) {
        cutThroughMiddle(mesh, startSide);
        return cutThroughMiddle(mesh, endSide);
    }
    // Copied before the first cut, which changes the mesh in place. At three quarters `mesh` keeps
    // the right half and `rest` the lower left quarter, and together they make the fill.
    UiMesh rest = mesh;
    cutThroughMiddle(mesh, startSide);
    cutThroughMiddle(rest, -startSide);
    cutThroughMiddle(rest, endSide);
    mesh.add(rest);
}

void RawImage::describe(TypeDescription<RawImage>& type) {
    type.name("RawImage")
        .base<Graphic>()
        .property("texture", &RawImage::texture, &RawImage::setTexture)
        .property("uvRect", &RawImage::uvRect, &RawImage::setUvRect);
}

void RawImage::setTexture(std::shared_ptr<Texture> texture) {
    if (texture == ownTexture) return;
    ownTexture = std::move(texture);
    markDirty();
}

void RawImage::setUvRect(Rect rect) {
    if (rect == part) return;
    part = rect;
    markDirty();
}

// Without a texture it falls back to the plain rectangle in its own colour.
void RawImage::buildMesh(UiMesh& mesh) {
    if (ownTexture)
        mesh.addQuad(rect(), part, toColor32(shownColor()));
    else
        Graphic::buildMesh(mesh);
}
