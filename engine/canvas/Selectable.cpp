/*
 * Turns pointer events and the interactable flags into one of four states and shows it. The
 * pointer handlers only record flags and call `refreshState`; `state` derives the result anew each
 * time, and `showState` passes it to the object's `Looks` and fades the tint of a graphic. The
 * mouse cursor is chosen separately, from the control the mouse entered last.
 */
#include "engine/canvas/Selectable.h"

#include <algorithm>
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Theme.h"
#include "engine/graphics/Screen.h"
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
    // An inactive control needs nothing now, as `onEnabled` shows its state without a transition.
    if (isActiveAndEnabled()) refreshState();
}

bool Selectable::isInteractable() const {
    bool allowed = takesTouches;
    // Groups on the object itself count too, and a single refusal is enough.
    for (const Object* above = &object(); above && allowed; above = above->parent())
        eachRole<CanvasGroup>(*above, [&](const CanvasGroup& group) { allowed = allowed && group.interactable; });
    return allowed;
}

ControlState Selectable::state() const {
    if (!isInteractable()) return ControlState::Disabled;
    const bool isDragged = dynamic_cast<const DragHandler*>(this);  // also from outside
    // A control that handles drags stays pressed when the pointer slides off it; others look
    // released until it returns.
    if (isPressed && (!hasLeft || isDragged)) return ControlState::Pressed;
    return isUnderPointer ? ControlState::Highlighted : ControlState::Normal;
}

void Selectable::refreshState(bool instant) { showState(state(), instant); }

void Selectable::showState(ControlState state, bool instant) {
    showLook("hover", state == ControlState::Highlighted, instant);
    showLook("pressed", state == ControlState::Pressed, instant);
    showLook("disabled", state == ControlState::Disabled, instant);
    Graphic* const target = targetGraphic ? targetGraphic.get() : getComponent<Graphic>();
    if (!target) return;
    const Looks* const looks = getComponent<Looks>();
    // A look of its own for this state replaces the tint, which would otherwise dim it a second
    // time.
    if (state == ControlState::Disabled && looks && looks->knows("disabled")) state = ControlState::Normal;
    // Indexed by `ControlState`, so the order must match the enum.
    constexpr Color tints[] = {
        {1, 1, 1, 1}, {1.12f, 1.12f, 1.12f, 1}, {0.9f, 0.9f, 0.9f, 1}, {0.75f, 0.75f, 0.75f, 0.5f}};
    // The old tween must end first, or two would write the same tint.
    fade.kill();
    fade =
        tween(*target, &Graphic::tint, &Graphic::setTint, tints[static_cast<int>(state)], instant ? 0 : theme().quick);
}

void Selectable::showLook(const std::string& name, bool isShown, bool instant) {
    if (Looks* const looks = getComponent<Looks>()) looks->showState(name, isShown, instant);
}

static PerRun<Ref<Selectable>> underMouse;

void Selectable::showCursor() {
    const Ref<Selectable>& control = *underMouse;
    // Leaving does not reset `underMouse`, so the control itself has to confirm that the mouse is
    // still there.
    Screen::setCursor(control && control->isUnderPointer && control->isInteractable() ? Cursor::hand : Cursor::arrow);
}

void Selectable::onPointerDown(PointerEvent&) {
    isPressed = true;
    hasLeft = false;
    refreshState();
}
void Selectable::onPointerUp(PointerEvent&) {
    isPressed = false;
    refreshState();
}
void Selectable::onPointerEnter(PointerEvent& event) {
    hasLeft = false;
    isUnderPointer = event.pointerId < 0;  // a finger hides what it touches
    if (isUnderPointer) *underMouse = this;
    refreshState();
}
void Selectable::onPointerExit(PointerEvent&) {
    hasLeft = true;
    isUnderPointer = false;
    refreshState();
}
void Selectable::onEnabled() { refreshState(true); }
void Selectable::onDisabled() { isPressed = isUnderPointer = false; }
