// The one state machine of all game modes. It knows no transitions: a state says that it is done, and the driver
// decides what comes next.
#pragma once
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Box.h"
#include "engine/base/Event.h"
#include "game/core/startup/ComponentSingleton.h"

struct InputEventInfo;

// Enabled between its enter and its exit. Each override of a hook calls that of its base.
class GameModeState : public Component {
public:
    Ref<Component> objectData;  // the driver; the state's screens go below it
    bool cancelled = false;     // until the next enter

    // It has said so, was left or cancelled, or was never entered.
    bool isComplete() const { return !raiseDoneAllowed; }

    void setup();  // loads, the first time
    virtual void unload() {}
    // Resolves when the state may be left, within the seconds given.
    virtual Promise<> prepareToExit(float /*seconds*/, const InputEventInfo& /*exitInputEventInfo*/) {
        return Promise<>::resolved();
    }
    virtual void onEnterState(const Box& data);
    virtual void onExitState();
    virtual void onCancelState();

protected:
    void onWake() override { setEnabled(false); }
    virtual void load() {}
    void raiseDoneEvent();  // counts once an entry

private:
    bool loadCalled = false, raiseDoneAllowed = false;
};

class GameStateManager : public ComponentSingleton<GameStateManager> {
public:
    Event<GameModeState*, GameModeState&> onGameStateChanged;  // from, to; before anything has changed
    Event<GameModeState&> onGameStateCancelled;
    Event<GameModeState&> doneEvent;

    template<class T>
    T* createGameState(Component& objectData) {
        T* const state = &object().addComponent<T>();
        adopt(*state, objectData);
        return state;
    }
    template<class T>
    T* createAndSetGameState(Component& objectData) {
        T* const state = createGameState<T>(objectData);
        setGameState(*state);
        return state;
    }

    // Also the current one is left and entered again.
    void setGameState(GameModeState& gameState, const Box& data = {});
    // Both give the state that was current, if any.
    GameModeState* exitCurrentGameState();
    GameModeState* cancelCurrentGameState();

    GameModeState* getCurrentState() const { return currentGameState.get(); }
    GameModeState* getPreviousState() const { return prevGameState.get(); }
    const std::vector<Ref<GameModeState>>& getGameStates() const { return gameStates; }

    // Destroys all states.
    void reset();

protected:
    void onDestroy() override;

private:
    void adopt(GameModeState& state, Component& objectData);

    std::vector<Ref<GameModeState>> gameStates;
    Ref<GameModeState> currentGameState, prevGameState;
};
