#include "engine/device/Alert.h"

#include <SDL.h>

#include "engine/async/MainQueue.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"

static bool showMessageBox(const std::string& title, const std::string& text, const std::string& button) {
    const SDL_MessageBoxButtonData only{SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 0, button.c_str()};
    const SDL_MessageBoxData box{
        SDL_MESSAGEBOX_ERROR, SDL_GetKeyboardFocus(), title.c_str(), text.c_str(), 1, &only, nullptr};
    int pressed = 0;
    return SDL_ShowMessageBox(&box, &pressed) == 0;
}

void Alert::show(const std::string& title, const std::string& text, const std::string& button,
                 std::function<void()> onPressed) {
    logError(title + ": " + text);
    history.push_back(text);
    if (!usesDesktop || showMessageBox(title, text, button)) return postToMain(std::move(onPressed));
    device().sheet.show({.text = text, .buttons = {button}}, [onPressed = std::move(onPressed)](int) { onPressed(); });
}
