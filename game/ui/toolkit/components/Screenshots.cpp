/*
 * Turns captures of the screen into a blurred sprite for images, or into PNG files. For the
 * backdrop, `UpdateScreenshot` starts a routine that waits for the end of the frame, captures,
 * shrinks, blurs and gives one shared sprite to the images; `Cleanup` stops that routine and takes
 * the sprite back. `runtimeTexture` links the two, as it tells which sprites came from here.
 * Saving to a file needs none of this and happens within the call.
 */
#include "game/ui/toolkit/components/Screenshots.h"

#include <algorithm>
#include <cstdlib>

#include "engine/async/Routine.h"
#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/data/Files.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

// One row or column, with a sliding sum; beyond its ends the outer pixels count.
static void blurLine(Color32* first, int count, int stride, int radius) {
    // The sums need the old colours, which the loop below overwrites in place, so it reads from
    // this copy.
    std::vector<Color> line(count);
    for (int i = 0; i < count; ++i) line[i] = toColor(first[i * stride]);
    const auto at = [&](int i) { return line[std::clamp(i, 0, count - 1)]; };
    Color sum = Color::clear();
    // The window around pixel 0 holds 2 * radius + 1 values. For radius 1 and the values 0, 3, 6
    // it is 0 + 0 + 3 = 3, an average of 1.
    for (int i = -radius; i <= radius; ++i) sum = sum + at(i);
    for (int i = 0; i < count; ++i) {
        first[i * stride] = toColor32((sum * (1.f / static_cast<float>(2 * radius + 1))).withAlpha(1));
        // Moves the window on by one: the pixel that enters is added, the one that leaves is
        // subtracted. In the example the sum goes from 3 to 9 and then 15, so the averages are 1,
        // 3 and 5. The work per pixel doesn't grow with the radius.
        sum = sum + at(i + radius + 1) - at(i - radius);
    }
}

void ScreenshotToImage::describe(TypeDescription<ScreenshotToImage>& type) {
    type.name("ScreenshotToImage")
        .base<Component>()
        .field("images", &ScreenshotToImage::images)
        .field("blurriness", &ScreenshotToImage::blurriness)
        .field("resolution", &ScreenshotToImage::resolution)
        .operation("UpdateScreenshot", &ScreenshotToImage::UpdateScreenshot)
        .operation("Cleanup", &ScreenshotToImage::Cleanup);
}

void ScreenshotToImage::BlurTexture(Texture& texture, int radius) {
    const int width = texture.width(), height = texture.height();
    // Rows first, then columns over the result, which together average a square around each pixel.
    // A column steps by `width` to reach the next row.
    for (int y = 0; y < height; ++y) blurLine(&texture.pixels()[y * width], width, 1, radius);
    for (int x = 0; x < width; ++x) blurLine(&texture.pixels()[x], height, width, radius);
    texture.apply();
}

void ScreenshotToImage::UpdateScreenshot() {
    if (images.empty()) return;
    // A capture that is still waiting is dropped, so that only the newest one delivers.
    stopAllRoutines();
    startRoutine(capture());
}

Routine ScreenshotToImage::capture() {
    co_yield endOfFrame();
    const std::shared_ptr<Texture> screen = captureScreen();
    // At 0.1 a width of 1920 becomes 192; the minimum of 1 keeps a tiny factor from giving an
    // empty texture.
    const auto shrunk = [&](int pixels) { return std::max(roundToInt(static_cast<float>(pixels) * resolution), 1); };
    runtimeTexture = screen->scaledCopy(shrunk(screen->width()), shrunk(screen->height()));
    runtimeTexture->setWrap(TextureWrap::clamp);
    if (blurriness > 0) BlurTexture(*runtimeTexture, blurriness);
    const std::shared_ptr<Sprite> sprite = Sprite::of(runtimeTexture);
    for (const auto& image : images)
        if (image) image->setSprite(sprite);
}

void ScreenshotToImage::Cleanup() {
    // Must come first, or a waiting capture could fill the images again after they were cleared.
    stopAllRoutines();
    // An image that has been given another sprite meanwhile keeps it. The comparison needs
    // `runtimeTexture`, which is why that is reset last.
    for (const auto& image : images)
        if (image && image->sprite() && image->sprite()->texture == runtimeTexture) image->setSprite(nullptr);
    runtimeTexture = nullptr;
}

void SimpleScreenshot::describe(TypeDescription<SimpleScreenshot>& type) {
    type.name("SimpleScreenshot")
        .base<Component>()
        .field("screenshotName", &SimpleScreenshot::screenshotName)
        .field("screenshotNumber", &SimpleScreenshot::screenshotNumber)
        .operation("CaptureScreenshot", &SimpleScreenshot::CaptureScreenshot);
}

void SimpleScreenshot::CaptureScreenshot() {
    const char* const home = std::getenv("HOME");
    const std::string folder = std::string(home ? home : ".") + "/Desktop/Screenshots/";
    try {
        writeFile(folder + screenshotName + "_" + std::to_string(screenshotNumber) + ".png",
                  captureScreen()->encodePng());
        // Reached only if the file was written, so a failed attempt leaves the number for the next
        // one.
        ++screenshotNumber;
    } catch (const std::exception& failure) {
        logError(failure.what());
    }
}
