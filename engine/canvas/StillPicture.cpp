/*
 * Counts the frames in which a view's items keep the same signature. Once there are enough, it
 * draws them into a target of the view's size and replaces the list with one quad that shows this
 * picture.
 */
#include "engine/canvas/StillPicture.h"

#include <algorithm>

#include "engine/graphics/Shader.h"

static constexpr int framesBeforeKeeping = 4;
static constexpr std::size_t fewestItems = 6;  // fewer are drawn sooner than a picture of the whole screen

StillPicture::StillPicture() : material(findShader("Overlay"), "Overlay") {
    wholeView.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    wholeView.triangles() = {0, 1, 2, 2, 3, 0};
    wholeView.apply();
}

void StillPicture::standInFor(std::vector<DrawItem>& items, const DrawView& view,
                              std::optional<std::size_t> signature) {
    const bool isStill = signature && signature == known && items.size() >= fewestItems && canDraw();
    known = signature;
    // The first frame with a new signature counts as 0, so the picture is drawn on the fifth and
    // reused from the sixth. The count stops at one above the limit because keep must run once and
    // not in each later frame.
    stillFrames = isStill ? std::min(stillFrames + 1, framesBeforeKeeping + 1) : 0;
    if (stillFrames < framesBeforeKeeping) return;
    if (stillFrames == framesBeforeKeeping) keep(items, view);
    items = {{.mesh = &wholeView, .material = &material, .layer = items.front().layer}};
}

void StillPicture::keep(std::span<const DrawItem> items, DrawView view) {
    const TargetDescription wanted{
        .width = view.target->width(), .height = view.target->height(), .filter = TextureFilter::nearest};
    if (!picture || picture->description() != wanted) picture = std::make_shared<RenderTarget>(wanted);
    material.setTexture(propertyId("_MainTex"), picture);
    view.target = picture.get();
    view.clear = ClearMode::color;
    view.background = Color::clear();
    draw(view, items);
}
