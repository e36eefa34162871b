/*
 * Polls the key once a frame and turns a press into one task, which asks the chosen screen first
 * and closes or goes back only if that screen declines. The task is kept in `running`, which also
 * blocks further presses until it has ended.
 */
#include "game/ui/framework/BackKey.h"

#include "engine/input/Input.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/views/UIScreen.h"

template<class T>
static Promise<bool> succeeds(const Owner& owner, const Promise<T>& attempt) {
    // Turns a failed attempt into false, so that goBack can branch on it instead of being ended by
    // an exception.
    return attempt.then(owner, [] { return true; }, [] { return false; });
}

// It covers all else, and only its button answers it.
static bool showsFatalMessage() {
    const UILayer* const layer = UIManager::instance()->getUILayer(LayerType::FatalMessage);
    return layer && layer->getCurrentView();
}

void BackKey::describe(TypeDescription<BackKey>& type) { type.name("BackKey").base<Component>(); }

void BackKey::onFrame() {
    if (gameInput().backPressed()) press();
}

void BackKey::press() {
    if (running.isRunning() || InputLockManager::isLocked() || (isAllowed && !isAllowed())) return;
    if (showsFatalMessage()) return;
    for (const LayerType layer : {LayerType::Popups, LayerType::Screen, LayerType::Gameplay}) {
        auto* const screen = dynamic_cast<UIScreen*>(layerOf(layer).getCurrentView());
        // A layer that is empty, or whose screen ignores the key, passes it on to the next one.
        if (!screen || screen->ignoreBackButton) continue;
        running = goBack(screen, layer);
        return running.forget();
    }
}

Task<> BackKey::goBack(Ref<UIScreen> screen, LayerType layer) {
    // The layer is fetched before the wait, since the screen may have left it by the time
    // onBackButton ends.
    const Ref<UILayer> holder = screen->layer;
    // An onBackButton that resolves has dealt with the key; only one that fails leads on to the
    // steps below.
    if (co_await succeeds(*this, screen->onBackButton()) || !holder) co_return;
    if (layer == LayerType::Popups)
        co_await holder->unloadAndHideView(screen.get());
    else if (!co_await succeeds(*this, holder->goBack()) && leaveLastScreen)
        co_await leaveLastScreen();
}
