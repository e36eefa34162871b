#include "engine/canvas/Button.h"

#include "engine/types/TypeDescription.h"

void Button::describe(TypeDescription<Button>& type) {
    type.name("Button").base<Selectable>().field("onClick", &Button::onClick).operation("click", &Button::click);
}

void Button::onPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left && isInteractable()) click();
}
