/*
 * Holds what all modes share: the fields that are exchanged, how they are copied and the count of
 * a player's shots.
 */
#include "game/table/rules/GameState.h"

#include "engine/types/TypeDescription.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

void GameState::describe(TypeDescription<GameState>& type) {
    type.field("gameIsComplete", &GameState::gameIsComplete)
        .field("needToChangeTurn", &GameState::needToChangeTurn)
        .property("inBreak", &GameState::inBreak, &GameState::setInBreak)
        .property("cueBallInPocket", &GameState::cueBallInPocket, &GameState::setCueBallInPocket);
}

// Goes through the virtual accessors, so a mode that overrides them is copied correctly. The log
// stays this state's own.
void GameState::copy(const GameState& other) {
    gameIsComplete = other.gameIsComplete;
    needToChangeTurn = other.needToChangeTurn;
    setInBreak(other.inBreak());
    setCueBallInPocket(other.cueBallInPocket());
}

void GameState::onStartTurn(RuzuDuzuPlayer& player) { ++player.shotNumber; }
