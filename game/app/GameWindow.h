// The window of the running game: it feeds what fingers, mouse and keys do, and shows each frame. F11 switches to the
// full screen and back, Escape leaves the game.
#pragma once
#include "engine/graphics/Window.h"

class Application;
union SDL_Event;

class GameWindow {
public:
    explicit GameWindow(Application& application);

private:
    void takeEvents();
    void onEvent(const SDL_Event& event);
    void setMinimised(bool minimised);
    void onKeys();

    Application& application;
    Window window;
    bool isFullScreen = false;
};
