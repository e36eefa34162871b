/*
 * Passes a text, a number or a picture on to a label and a sprite; either may be absent, and calls
 * meant for it then do nothing.
 */
#include "game/table/effects/PocketFloatingVisualController.h"

#include "engine/canvas/Text.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/types/TypeDescription.h"

void PocketFloatingVisualController::describe(TypeDescription<PocketFloatingVisualController>& type) {
    type.name("PocketFloatingVisualController")
        .base<Component>()
        .field("defaultText", &PocketFloatingVisualController::defaultText)
        .field("worldText", &PocketFloatingVisualController::worldText)
        .field("spriteRenderer", &PocketFloatingVisualController::spriteRenderer);
}

void PocketFloatingVisualController::setText(const std::string& text) {
    if (worldText) worldText->setText(text);
}
// Hides the text alone; the sprite stays as it is.
void PocketFloatingVisualController::togglePoints(bool shown) {
    if (worldText) worldText->object().setActive(shown);
}
// Plain digits, with a minus where needed but no plus: 5 gives "5".
void PocketFloatingVisualController::setPoints(int points) { setText(std::to_string(points)); }
// A null sprite is handed on like any other and replaces the one before.
void PocketFloatingVisualController::setSprite(std::shared_ptr<Sprite> sprite) {
    if (spriteRenderer) spriteRenderer->sprite = std::move(sprite);
}
