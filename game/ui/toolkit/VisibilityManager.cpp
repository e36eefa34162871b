/*
 * Turns a count of users into switched canvases, switched cameras and events. Most changes go
 * through change(), which stores the count, switches and then raises an event. Canvases wait for
 * their switching off in the DelayedActionDispatcher under this object as key, so each new request
 * first cancels the old one. The animator state calls the same switches directly, past the count
 * and the events.
 */
#include "game/ui/toolkit/VisibilityManager.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/graphics/Camera.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"

void VisibilityManager::describe(TypeDescription<VisibilityManager>& type) {
    type.name("VisibilityManager")
        .base<Component>()
        .field("disableCanvasesWhenOff", &VisibilityManager::disableCanvasesWhenOff)
        .field("disableCamerasWhenOff", &VisibilityManager::disableCamerasWhenOff)
        .field("onShow", &VisibilityManager::onShow)
        .field("onHidden", &VisibilityManager::onHidden)
        .operation("IncrementVisible", &VisibilityManager::IncrementVisible)
        .operation("DecrementVisible", &VisibilityManager::DecrementVisible)
        .operation("SwitchOn", &VisibilityManager::SwitchOn)
        .operation("SwitchOff", &VisibilityManager::SwitchOff);
}

// Raises onShow each time, also when the count goes from 1 to 2.
void VisibilityManager::IncrementVisible() { change(count + 1); }
void VisibilityManager::DecrementVisible() {
    // From 3 to 2 only the number changes. From 1, and also from 0, the view is switched off and
    // onHidden raised, so the count never gets below zero.
    if (count > 1)
        --count;
    else
        change(0);
}
// Sets the count instead of adding to it: after three increments and this, a single decrement
// hides the view.
void VisibilityManager::SwitchOn() { change(1); }
void VisibilityManager::SwitchOff() { change(0); }

void VisibilityManager::change(int to) {
    // Comes first, because IsVisible() decides the rest and listeners may read the count.
    count = to;
    setCamerasCanvasesAndComponentsEnabled(IsVisible());
    (IsVisible() ? onShow : onHidden).raise();
}

void VisibilityManager::setCanvasesEnabled(bool enable) {
    const auto set = [this](bool enabled) {
        for (const Ref<Canvas>& canvas : disableCanvasesWhenOff)
            if (canvas) canvas->setEnabled(enabled);
    };
    // Otherwise a view shown again within the delay would lose its canvases when the old action
    // came due. Hiding twice starts the delay anew.
    DelayedActionDispatcher::cancel(*this);
    if (enable)
        set(true);
    else if (!disableCanvasesWhenOff.empty())
        DelayedActionDispatcher::start(*this, [set] { set(false); }, disableCanvasesDelayTime);
}

void VisibilityManager::setCamerasEnabled(bool enable) {
    for (const Ref<Camera>& camera : disableCamerasWhenOff)
        if (camera) camera->setEnabled(enable);
}

void VisibilityManager::setCamerasCanvasesAndComponentsEnabled(bool enable) {
    setCanvasesEnabled(enable);
    setCamerasEnabled(enable);
}

// The waiting action holds a pointer to this object and must not outlive it.
void VisibilityManager::onDestroy() { DelayedActionDispatcher::cancel(*this); }

void VisibilityZeroBehaviour::describe(TypeDescription<VisibilityZeroBehaviour>& type) {
    type.name("VisibilityZeroBehaviour").base<StateBehaviour>();
}

void VisibilityZeroBehaviour::entered(Animator& animator) {
    // Kept for exited(), which switches on the same manager even if its count is zero.
    visibilityManager = animator.getComponent<VisibilityManager>();
    if (visibilityManager) visibilityManager->setCamerasCanvasesAndComponentsEnabled(false);
}

void VisibilityZeroBehaviour::exited(Animator&) {
    if (visibilityManager) visibilityManager->setCamerasCanvasesAndComponentsEnabled(true);
}
