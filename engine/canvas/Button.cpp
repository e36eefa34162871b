/*
 * A left click goes through press(), which asks isInteractable() before it calls click(); clicks
 * of other buttons are ignored here.
 */
#include "engine/canvas/Button.h"

#include "engine/types/TypeDescription.h"

void Button::describe(TypeDescription<Button>& type) {
    type.name("Button")
        .base<Selectable>()
        .field("onClick", &Button::onClick)
        .operation("click", &Button::click)
        .operation("press", &Button::press);
}

void Button::press() {
    if (isInteractable()) click();
}

void Button::onPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left) press();
}
