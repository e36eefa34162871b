/*
 * Works out the size of the picture that the player sees and sets the screen target to it. The
 * size comes from the window, or from the wanted size when there is none, and is multiplied by the
 * draw scale; width and height then read the target back. A new scale takes effect through
 * fitToWindow.
 */
#include "engine/graphics/Screen.h"

#include <algorithm>
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Window.h"

namespace {
Window* shown = nullptr;
PerRun<Quality> currentQuality;
bool fullScreenWanted = false;
PerRun<std::pair<Vec2, Vec2>> safeInsets;
Cursor shownCursor = Cursor::arrow;

struct WantedSize {
    int width = 1080, height = 1920;  // without a window
    float drawScale = 1;
};
PerRun<WantedSize> wanted;
}  // namespace

int Screen::width() { return screenTarget().width(); }
int Screen::height() { return screenTarget().height(); }
int Screen::nativeWidth() { return shown ? shown->width() : wanted->width; }
int Screen::nativeHeight() { return shown ? shown->height() : wanted->height; }
float Screen::dotsPerInch() { return shown ? shown->display().dotsPerInch : 0; }
bool Screen::isFullScreen() { return fullScreenWanted; }

void Screen::setResolution(int width, int height, bool fullScreen) {
    fullScreenWanted = fullScreen;
    wanted->width = width;
    wanted->height = height;
    // The wanted size is kept in both cases, but with a window its own size counts. Without one
    // the target is fitted at once, from the size just stored.
    shown ? shown->setSize(width, height, fullScreen) : fitToWindow();
}

void Screen::setDrawScale(float scale) {
    wanted->drawScale = std::clamp(scale, 0.1f, 1.f);
    fitToWindow();
}

float Screen::drawScale() { return wanted->drawScale; }

void Screen::fitToWindow() {
    const auto scaled = [](int pixels) {
        // Rounded to the nearest pixel: 1080 at a scale of 0.333 is 359.64 and gives 360.
        return static_cast<int>(std::lround(static_cast<float>(pixels) * drawScale()));
    };
    setScreenTarget(scaled(nativeWidth()), scaled(nativeHeight()), quality().antiAliasing);
}

Rect Screen::safeArea() { return Rect::fromMinMax(safeInsets->first, size() - safeInsets->second); }
void Screen::setSafeInsets(Vec2 leftAndBottom, Vec2 rightAndTop) { *safeInsets = {leftAndBottom, rightAndTop}; }

Cursor Screen::cursor() { return shownCursor; }

void Screen::setCursor(Cursor cursor) {
    // The window hears of real changes alone, so repeated calls with the same cursor cost it
    // nothing.
    if (cursor != shownCursor && shown) shown->showHand(cursor == Cursor::hand);
    shownCursor = cursor;
}

void Screen::setWindow(Window* window) { shown = window; }

Quality& quality() { return *currentQuality; }
