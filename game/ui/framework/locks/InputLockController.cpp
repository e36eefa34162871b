/*
 * Puts up the screen that takes the player's touches and fades its spinner in and out, with two
 * flags that tell the lock manager what is showing.
 */
#include "game/ui/framework/locks/InputLockController.h"

#include "engine/canvas/Canvas.h"
#include "engine/types/TypeDescription.h"

constexpr float fadeSeconds = 0.2f;

void InputLockController::describe(TypeDescription<InputLockController>& type) {
    type.name("InputLockController").base<UIScreen>().field("lockVisual", &InputLockController::lockVisual);
}

void InputLockController::activateLockScreen() {
    show();
    locked = true;
}

void InputLockController::showLockVisual() {
    // Finishes a fade-out that is still running, so that it switches the spinner off now and not
    // after the lines below have switched it on.
    anim.complete();
    lockVisible = true;
    lockVisual->object().setActive(true);
    anim = tween(*lockVisual, &CanvasGroup::alpha, 1, fadeSeconds);
}

void InputLockController::hideLockVisual() {
    anim.kill();
    lockVisible = false;
    if (!lockVisual || !lockVisual->object().isActive()) return;
    anim = tween(*lockVisual, &CanvasGroup::alpha, 0, fadeSeconds,
                 {.onComplete = [visual = lockVisual] { visual->object().setActive(false); }});
}

void InputLockController::hide() {
    UIScreen::hide();
    // Must come before `hideLockVisual`, as it would kill the fade-out started there and leave the
    // spinner active.
    clean();
    hideLockVisual();
}

void InputLockController::clean() {
    anim.kill();
    locked = lockVisible = false;
}
