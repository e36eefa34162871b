// The game's window with its graphics context, or an invisible one where there is no display or none is wanted.
#pragma once
#include <memory>
#include <span>
#include <string>

#include "engine/math/Rect.h"

struct SDL_Window;

struct WindowSettings {
    std::string title;
    int width = 540, height = 960;
    bool visible = true;
};

class Window {
public:
    static bool hasDisplay();
    static int desktopHeight();  // in the units of a window's size; 0 when unknown
    // Throws an Exception when the machine can't draw at all.
    explicit Window(const WindowSettings& settings);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    int width() const;  // in pixels
    int height() const;
    void setSize(int width, int height, bool fullScreen);
    // Vertical blanks between two frames; 0 doesn't wait.
    void setSwapInterval(int blanks);
    // Brings the screen target in line with the window's size and the quality; call it at the start of a frame.
    void update();
    void showHand(bool isHand);  // as the mouse's cursor
    // Shows the finished picture, of which only these parts are new; without any, all of it.
    void present(std::span<const Rect> changes);

    struct Display {
        int width = 0, height = 0;
        float dotsPerInch = 0;
    };
    Display display() const;
    bool isSoftware() const { return software; }  // drawn by the processor
    SDL_Window* handle() const { return window; }

private:
    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool visible, software = false;
    bool keepsPicture = false;  // after it was shown
    int shownWidth = 0, shownHeight = 0;
};
