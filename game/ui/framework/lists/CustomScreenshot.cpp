/*
 * Composes a picture with text on a hidden canvas, reads it back as a texture, and loads pictures
 * over the network. `overlayText` fills a fresh copy of the template and passes its canvas and
 * image to the capture, which borrows the canvas camera for one render and then puts its target
 * back. The download shares no state with them.
 */
#include "game/ui/framework/lists/CustomScreenshot.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sprite.h"
#include "engine/net/Http.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"

namespace CustomScreenshot {

std::shared_ptr<Texture> overlayText(std::shared_ptr<Texture> texture, std::string textToAdd) {
    Object* const studio = instantiate(resources().load<Template>("Prefabs/HiddenScreenshot"));
    Canvas& canvas = *studio->getComponentInChildren<Canvas>();
    Image& image = *canvas.object().findChild("Image")->getComponent<Image>();
    // The size has to be read before the next line moves the texture into the sprite.
    rectOf(image).setSizeDelta({static_cast<float>(texture->width()), static_cast<float>(texture->height())});
    image.setSprite(Sprite::of(std::move(texture)));
    image.object().findChild("CodeText")->getComponent<Text>()->setLiteralText(std::move(textToAdd));
    std::shared_ptr<Texture> captured = captureHiddenScreenshotCanvasImage(canvas, image);
    destroy(studio);
    return captured;
}

std::shared_ptr<Texture> captureHiddenScreenshotCanvasImage(Canvas& screenshotCanvas, const Image& img) {
    Camera& camera = *screenshotCanvas.camera;
    // As large as the screen, so that the pixel positions the camera gives below also hold in this
    // target.
    const auto target = std::make_shared<RenderTarget>(
        TargetDescription{.width = Screen::width(), .height = Screen::height(), .depthBits = 16});
    const std::shared_ptr<RenderTarget> cameraTarget = std::exchange(camera.target, target);
    // The size and text set just before would otherwise be missing from the single render.
    forceLayout();
    camera.renderOnce();
    const Vec2 middle = xy(camera.worldToScreen(img.transform().position()));
    // An image 800 wide at a scale factor of 1.5 needs 1200 pixels; a screen of 1080 cuts that to
    // 1080.
    const Vec2 size = min(img.rect().size() * screenshotCanvas.scaleFactor(), Screen::size());
    camera.target = cameraTarget;

    RenderTarget* const active = activeTarget();
    setActiveTarget(target.get());
    std::shared_ptr<Texture> captured = readPixels(
        {std::round(middle.x - size.x / 2), std::round(middle.y - size.y / 2), std::floor(size.x), std::floor(size.y)});
    // Pixels are read from the active target, so the earlier one returns only after the read.
    setActiveTarget(active);
    return captured;
}

Routine downloadImage(std::string url, std::function<void(std::shared_ptr<Texture>)> callback) {
    const Promise<HttpResponse> answer = sendHttp({.url = std::move(url)})->response();
    co_yield answer;
    const HttpResponse& response = answer.value();
    auto texture = std::make_shared<Texture>();
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(response.body.data()), response.body.size());
    callback(response.isSuccess() && texture->loadImage(bytes) ? texture : nullptr);
}

}  // namespace CustomScreenshot
