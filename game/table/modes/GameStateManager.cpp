/*
 * Runs one state at a time: setGameState() announces the change, leaves the old state and enters
 * the new one. A state reports its end through doneEvent. raiseDoneAllowed guards that: entry
 * opens it, and the report itself, an exit or a cancel closes it.
 */
#include "game/table/modes/GameStateManager.h"

void GameModeState::setup() {
    // The flag is set before load() runs, so even a nested call cannot load twice.
    if (!std::exchange(loadCalled, true)) load();
}

void GameModeState::onEnterState(const Box&) {
    raiseDoneAllowed = true;
    setup();
    setEnabled(true);
    cancelled = false;
}

void GameModeState::onExitState() {
    setEnabled(false);
    raiseDoneAllowed = false;
}

void GameModeState::onCancelState() {
    raiseDoneAllowed = false;
    cancelled = true;
}

void GameModeState::raiseDoneEvent() {
    // Closed before the event goes out: a listener may enter this same state again, and that
    // entry's permission must survive.
    if (std::exchange(raiseDoneAllowed, false)) GameStateManager::instance()->doneEvent.raise(*this);
}

void GameStateManager::adopt(GameModeState& state, Component& objectData) {
    gameStates.emplace_back(&state);
    // Comes before setup(), so that load() can use it.
    state.objectData = &objectData;
    state.setup();
}

void GameStateManager::setGameState(GameModeState& gameState, const Box& data) {
    onGameStateChanged.raise(getCurrentState(), gameState);
    exitCurrentGameState();
    // Set before the entry, since the state may report done, and be replaced, while it is still
    // entering.
    currentGameState = &gameState;
    gameState.onEnterState(data);
}

GameModeState* GameStateManager::exitCurrentGameState() {
    prevGameState = currentGameState;
    if (prevGameState) {
        prevGameState->onExitState();
        currentGameState = nullptr;
    }
    return getPreviousState();
}

GameModeState* GameStateManager::cancelCurrentGameState() {
    GameModeState* const state = getCurrentState();
    if (state) {
        onGameStateCancelled.raise(*state);
        state->onCancelState();
    }
    // A cancelled state is not kept as the previous one, unlike one that was left.
    prevGameState = currentGameState = nullptr;
    return state;
}

void GameStateManager::reset() {
    for (const Ref<GameModeState>& state : std::exchange(gameStates, {})) {
        if (!state) continue;
        state->unload();
        destroy(state.get());
    }
    prevGameState = currentGameState = nullptr;
}

void GameStateManager::onDestroy() {
    reset();
    ComponentSingleton::onDestroy();
}
