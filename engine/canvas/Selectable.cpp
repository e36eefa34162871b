#include "engine/canvas/Selectable.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Theme.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void Selectable::describe(TypeDescription<Selectable>& type) {
    type.name("Selectable")
        .base<Component>()
        .property("interactable", &Selectable::interactable, &Selectable::setInteractable)
        .field("targetGraphic", &Selectable::targetGraphic)
        .operation("setInteractable", &Selectable::setInteractable);
}

void Selectable::setInteractable(bool interactable) {
    if (takesTouches == interactable) return;
    takesTouches = interactable;
    if (isActiveAndEnabled()) refreshState();
}

bool Selectable::isInteractable() const {
    bool allowed = takesTouches;
    for (const Object* above = &object(); above && allowed; above = above->parent())
        eachRole<CanvasGroup>(*above, [&](const CanvasGroup& group) { allowed = allowed && group.interactable; });
    return allowed;
}

ControlState Selectable::state() const {
    if (!isInteractable()) return ControlState::Disabled;
    if (isPressed) return ControlState::Pressed;
    return isUnderPointer ? ControlState::Highlighted : ControlState::Normal;
}

void Selectable::refreshState(bool instant) { showState(state(), instant); }

void Selectable::showState(ControlState state, bool instant) {
    Graphic* const target = targetGraphic ? targetGraphic.get() : getComponent<Graphic>();
    if (!target) return;
    constexpr Color tints[] = {
        {1, 1, 1, 1}, {1.06f, 1.06f, 1.06f, 1}, {0.8f, 0.8f, 0.8f, 1}, {0.75f, 0.75f, 0.75f, 0.5f}};
    fade.kill();
    fade =
        tween(*target, &Graphic::tint, &Graphic::setTint, tints[static_cast<int>(state)], instant ? 0 : theme().quick);
}

void Selectable::onPointerDown(PointerEvent&) {
    isPressed = true;
    refreshState();
}
void Selectable::onPointerUp(PointerEvent&) {
    isPressed = false;
    refreshState();
}
void Selectable::onPointerEnter(PointerEvent& event) {
    isUnderPointer = event.pointerId < 0;  // a finger hides what it touches
    refreshState();
}
void Selectable::onPointerExit(PointerEvent&) {
    isUnderPointer = false;
    refreshState();
}
void Selectable::onEnabled() { refreshState(true); }
void Selectable::onDisabled() { isPressed = isUnderPointer = false; }
