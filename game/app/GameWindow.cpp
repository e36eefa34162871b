#include "game/app/GameWindow.h"

#include <SDL.h>

#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/input/SdlInput.h"

namespace {
constexpr int width = 1280, height = 720;
}

GameWindow::GameWindow(Application& application)
    : application(application), window({.title = "Corvane 8 Ball Pool", .width = width, .height = height}) {
    setMinimised(false);
    gameAudio().openSpeakers();
    gameFrame().add(Phase::posted, "window events", [this] { takeEvents(); });
    gameFrame().add(Phase::perFrame, "window keys", [this] { onKeys(); });
    gameFrame().add(Phase::endOfFrame, "window", [this] { window.present(); });
}

void GameWindow::takeEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        feedSdlEvent(gameInput(), event);
        onEvent(event);
    }
    // asked each frame: screens say when nobody touches the device for long
    application.sleepTimeout == SleepTimeout::never ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    window.update();
}

void GameWindow::onEvent(const SDL_Event& event) {
    if (event.type == SDL_QUIT) application.quit();
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return application.focus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return application.focus(false);
        case SDL_WINDOWEVENT_MINIMIZED:
            return setMinimised(true);
        case SDL_WINDOWEVENT_RESTORED:
            return setMinimised(false);
    }
}

// The game goes on unseen. A window that nobody sees waits for no display, nor does one that the processor draws.
void GameWindow::setMinimised(bool minimised) {
    gameFrame().skip(Phase::draw, minimised);
    application.vSyncCount = minimised || window.isSoftware() ? 0 : 1;
    window.setSwapInterval(application.vSyncCount);
}

void GameWindow::onKeys() {
    if (gameInput().keyDown(Key::F11)) {
        isFullScreen = !isFullScreen;
        window.setSize(width, height, isFullScreen);
    }
    if (gameInput().backPressed()) application.quit();
}
