#include "engine/graphics/Screen.h"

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
}  // namespace

int Screen::width() { return screenTarget().width(); }
int Screen::height() { return screenTarget().height(); }
int Screen::nativeWidth() { return shown ? shown->display().width : width(); }
int Screen::nativeHeight() { return shown ? shown->display().height : height(); }
float Screen::dotsPerInch() { return shown ? shown->display().dotsPerInch : 0; }
bool Screen::isFullScreen() { return fullScreenWanted; }

void Screen::setResolution(int width, int height, bool fullScreen) {
    fullScreenWanted = fullScreen;
    if (shown)
        shown->setSize(width, height, fullScreen);
    else
        setScreenTarget(width, height, quality().antiAliasing);
}

Rect Screen::safeArea() { return Rect::fromMinMax(safeInsets->first, size() - safeInsets->second); }
void Screen::setSafeInsets(Vec2 leftAndBottom, Vec2 rightAndTop) { *safeInsets = {leftAndBottom, rightAndTop}; }

Cursor Screen::cursor() { return shownCursor; }

void Screen::setCursor(Cursor cursor) {
    if (cursor != shownCursor && shown) shown->showHand(cursor == Cursor::hand);
    shownCursor = cursor;
}

void Screen::setWindow(Window* window) { shown = window; }

Quality& quality() { return *currentQuality; }
