/*
 * Describes the sprites and colours of BallsUIManager to the engine's type system.
 */
#include "game/table/driver/BallsUIManager.h"

#include "engine/graphics/Sprite.h"
#include "engine/types/TypeDescription.h"

// The lists balls and ballsColors run in parallel from ball 1, so ball 8 is at index 7 in both.
void BallsUIManager::describe(TypeDescription<BallsUIManager>& type) {
    type.name("BallsUIManager")
        .base<Component>()
        .field("defaultBall", &BallsUIManager::defaultBall)
        .field("solidsBall", &BallsUIManager::solidsBall)
        .field("stripesBall", &BallsUIManager::stripesBall)
        .field("defaultColor", &BallsUIManager::defaultColor)
        .field("balls", &BallsUIManager::balls)
        .field("ballsColors", &BallsUIManager::ballsColors);
}
