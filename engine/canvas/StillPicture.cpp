#include "engine/canvas/StillPicture.h"

#include "engine/graphics/Passes.h"
#include "engine/graphics/Shader.h"

static constexpr int framesBeforeKeeping = 4;
static constexpr std::size_t fewestItems = 8;  // fewer are drawn sooner than a picture of the whole screen

void StillPicture::show(DrawView view, std::span<const DrawItem> items, std::optional<std::size_t> signature) {
    const bool isStill = signature && signature == known && items.size() >= fewestItems && canDraw();
    known = signature;
    stillFrames = isStill ? std::min(stillFrames + 1, framesBeforeKeeping + 1) : 0;
    if (stillFrames < framesBeforeKeeping) return draw(view, items);
    if (stillFrames == framesBeforeKeeping) keep(view, items);
    static const Material overlay(findShader("Overlay"), "Overlay");
    blit(*picture, view.target, &overlay);
}

void StillPicture::keep(DrawView view, std::span<const DrawItem> items) {
    const TargetDescription wanted{
        .width = view.target->width(), .height = view.target->height(), .filter = TextureFilter::nearest};
    if (!picture || picture->description() != wanted) picture = std::make_shared<RenderTarget>(wanted);
    view.target = picture.get();
    view.clear = ClearMode::color;
    view.background = Color::clear();
    draw(view, items);
}
