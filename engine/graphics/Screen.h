// The picture that the player sees, in pixels. Without a window it has the size that was last set: 1080 x 1920 at
// first.
#pragma once
#include "engine/math/Rect.h"

class Window;

enum class Cursor { arrow, hand };

struct Screen {
    static int width();
    static int height();
    static Vec2 size() { return {static_cast<float>(width()), static_cast<float>(height())}; }
    // The window's size, however large the picture in it is drawn.
    static int nativeWidth();
    static int nativeHeight();
    static float dotsPerInch();  // 0 when unknown
    static bool isFullScreen();
    static void setResolution(int width, int height, bool fullScreen);
    // Below 1 the picture is drawn smaller than the window and stretched over it, whatever size that takes.
    static void setDrawScale(float scale);
    static float drawScale();
    // The part that no notch and no rounded corner covers.
    static Rect safeArea();
    static void setSafeInsets(Vec2 leftAndBottom, Vec2 rightAndTop);
    static Cursor cursor();
    static void setCursor(Cursor cursor);

    // The window that shows it, or none. Called by the window itself.
    static void setWindow(Window* window);
    static void fitToWindow();
};
