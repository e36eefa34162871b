/*
 * Ties the desktop window to the frame loop. The constructor hangs three steps into each frame:
 * one empties SDL's event queue and decides whether the frame is drawn, one looks at the keys, and
 * the last hands the changed parts of the screen to the window. The decision travels in isDrawn,
 * which also steers the draw phase and the application's vSyncCount. Focus, hiding and quitting go
 * on to the application.
 */
#include "game/app/GameWindow.h"

#include <SDL.h>
#include <algorithm>
#include <utility>

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "engine/graphics/ScreenPainter.h"
#include "engine/graphics/WindowManager.h"
#include "engine/input/SdlInput.h"
#include "engine/scene/Resources.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/flow/screens/SplashController.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

namespace {

// 9:16, and nine tenths of the desktop's height.
WindowSettings uprightWindow(const std::string& profile) {
    // In whole numbers, so it multiplies before it divides. A desktop 1080 high gives a height of
    // 972 and a width of 546; one 500 high would give 450, and gets 480 by 270 instead.
    const int height = std::max(Window::desktopHeight() * 9 / 10, 480);
    const std::string title = "Corvane 8 Ball Pool";
    return {.title = profile == "default" ? title : title + " (" + profile + ")",
            .width = height * 9 / 16,
            .height = height};
}

// What the desktop shows where it lists windows.
void showIcon(SDL_Window* window) {
    constexpr int side = 128;
    const auto picture = resources().load<Texture>("art/app-icon");
    // Without the picture, or without a surface below, the window simply keeps the icon it had.
    if (!picture) return;
    const auto icon = picture->scaledCopy(side, side);
    SDL_Surface* const rows = SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_RGBA32);
    if (!rows) return;
    // Row 0 of the surface takes row 127 of the picture, and row 127 takes row 0. The target
    // advances by the pitch, which counts bytes and may exceed the pixels of a row.
    for (int row = 0; row < side; ++row)  // ours begin below, theirs above
        std::copy_n(&icon->pixels()[(side - 1 - row) * side], side,
                    reinterpret_cast<Color32*>(static_cast<char*>(rows->pixels) + row * rows->pitch));
    // SDL makes its own copy of the icon, so the surface can go right after.
    SDL_SetWindowIcon(window, rows);
    SDL_FreeSurface(rows);
}

// The frames' work counts, and hardly anything moves.
bool isStarting() {
    // A flow that doesn't exist yet counts as starting, just like one that isn't ready or still
    // shows the splash.
    const FlowManager* const flow = FlowManager::instance();
    return !flow || !flow->isReady() || SplashController::current();
}

}  // namespace

// The three callbacks hold this, so the object must stay where it is for as long as the frame
// calls them.
GameWindow::GameWindow(Application& application, const std::string& profile)
    : application(application), window(uprightWindow(profile)) {
    showIcon(window.handle());
    window.setSwapInterval(window.isSoftware() ? 0 : 1);
    gameAudio().openSpeakers();
    gameFrame().add(Phase::posted, "window events", [this] { takeEvents(); });
    gameFrame().add(Phase::perFrame, "window keys", [this] { onKeys(); });
    gameFrame().add(Phase::endOfFrame, "window", [this] { present(); });
}

void GameWindow::takeEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // The input gets the event first, because onEvent frees the text of a drop.
        feedSdlEvent(gameInput(), event);
        onEvent(event);
        pace.wake();
    }
    // asked each frame: screens say when nobody touches the device for long
    application.sleepTimeout == SleepTimeout::never ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    // In a hastened start at least 1/30 of a second lies between two drawn frames. Otherwise 0
    // sets no such limit.
    const float shortestInterval = application.haste > 1 && isStarting() ? 1 / 30.f : 0;
    const bool isReloading = ReloadManager::instance() && ReloadManager::instance()->isBetweenClients();
    // The pace is asked last: while the window is minimised or the client reloads, it isn't asked
    // at all.
    isDrawn = !isMinimised && !isReloading && pace.shouldDraw(gameClock().unscaledDeltaTime(), shortestInterval);
    gameFrame().skip(Phase::draw, !isDrawn);
    application.vSyncCount = isDrawn && !window.isSoftware() ? 1 : 0;  // else no display keeps the time
    if (isDrawn) window.update();
}

void GameWindow::present() {
    if (!isDrawn) return;
    const std::span<const Rect> changes = screenChanges();
    pace.onDrawn(!changes.empty());
    // The flag outlasts frames that aren't drawn, since the return above comes first. The next
    // drawn frame clears it and presents without a list of changes, even if nothing has changed.
    if (std::exchange(isExposed, false))
        window.present({});
    else if (!changes.empty())
        window.present(changes);
}

void GameWindow::onEvent(const SDL_Event& event) {
    if (event.type == SDL_QUIT) application.quit();
    if (event.type == SDL_DROPFILE) device().picturePicker.drop(event.drop.file);
    // SDL leaves this text to the receiver, for files and for plain text in the same field. It is
    // freed only after the picker has had its turn.
    if (event.type == SDL_DROPFILE || event.type == SDL_DROPTEXT) SDL_free(event.drop.file);
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_EXPOSED:
            isExposed = true;
            return;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return application.focus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return application.focus(false);
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            return setMinimised(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            return setMinimised(false);
    }
}

void GameWindow::setMinimised(bool minimised) {
    isMinimised = application.isHidden = minimised;
    // Either sign is enough for a match. Hiding the window then still sets isHidden, but passes
    // false to pause.
    const bool isAtTable = GameModeManager::getCurrentGameMode() || RuzuDuzuPlayer::mainPlayer();
    application.pause(minimised && !isAtTable);
}

void GameWindow::onKeys() {
    if (!gameInput().keyDown(Key::F11)) return;
    if (!hasWindowManager(window.handle())) return fillDesktop();
    const std::uint32_t state = SDL_GetWindowFlags(window.handle());
    const bool isFullScreen = state & SDL_WINDOW_FULLSCREEN;
    // Noted only on the way into the full screen, because the way back needs the state from
    // before.
    if (!isFullScreen) wasMaximised = state & SDL_WINDOW_MAXIMIZED;
    SDL_SetWindowFullscreen(window.handle(), isFullScreen ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (isFullScreen && wasMaximised) SDL_MaximizeWindow(window.handle());  // SDL itself forgets it
}

// And back. SDL leaves the full screen to the window manager, and takes it for done also where there is none.
void GameWindow::fillDesktop() {
    SDL_Window* const handle = window.handle();
    SDL_Rect now, desktop;
    SDL_GetWindowPosition(handle, &now.x, &now.y);
    SDL_GetWindowSize(handle, &now.w, &now.h);
    // Asked before anything is stored or moved, so a failure leaves the window and placeBefore as
    // they were.
    if (SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(handle), &desktop) != 0) return;
    // The current place tells the direction. A window of 546 by 972 on a desktop of 1920 by 1080
    // is remembered and grows; at the next key its place equals the desktop, and it returns to the
    // remembered one.
    const SDL_Rect to = SDL_RectEquals(&now, &desktop) ? placeBefore : desktop;
    placeBefore = now;
    SDL_SetWindowPosition(handle, to.x, to.y);
    SDL_SetWindowSize(handle, to.w, to.h);
}
