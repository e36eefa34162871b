// The window of the running game: it feeds what fingers, mouse and keys do, and shows each frame. F11 switches to the
// full screen and back. Minimised outside a match, the game counts as paused; its frames go on.
#pragma once
#include <SDL_rect.h>

#include "engine/graphics/DrawPace.h"
#include "engine/graphics/Window.h"

class Application;
union SDL_Event;

class GameWindow {
public:
    GameWindow(Application& application, const std::string& profile);

private:
    void takeEvents();
    void onEvent(const SDL_Event& event);
    void setMinimised(bool minimised);
    void present();
    void onKeys();
    void fillDesktop();

    Application& application;
    Window window;
    DrawPace pace;
    bool isMinimised = false, wasMaximised = false, isDrawn = true;
    bool isExposed = false;  // the display has lost what it showed
    SDL_Rect placeBefore{};  // it filled the desktop without a window manager
};
