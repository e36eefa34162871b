// The base of every game mode's driver: a screen of the gameplay layer that is the current mode while it lives, hears
// the state machine, and tells the flow when the loading screen may go.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class GameModeState;
class GameStateManager;
class UserServiceApi;
struct User;

class GameModeBaseDriver : public UIScreen {
public:
    static void describe(TypeDescription<GameModeBaseDriver>& type);

    // The child views get the driver as their data, as a `Ref<GameModeBaseDriver>`.
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

    // True for every head-to-head match, also against a bot: its shots are played when the match sends them back.
    virtual bool isOnLine() const { return false; }
    virtual void reset() {}
    virtual void quit() {}
    virtual std::string getDebuggingInfo() { return ""; }
    virtual std::string getCueBallSystemDebuggingInfo() { return ""; }

    bool isReadyToShow() const { return isReady; }
    // Is called at once too, if the mode is ready already.
    EventToken registerReadyToShowCB(const Owner& owner, std::function<void()> callback);
    void unregisterReadyToShowCB(EventToken token) { onReadyToShow.remove(token); }

protected:
    // Subclasses call these two.
    void onViewWake() override;
    void onDestroy() override;

    virtual void handleGameStateDone(GameModeState& /*state*/) {}
    virtual void handleGameStateChanged(GameModeState* /*fromState*/, GameModeState& /*toState*/) {}
    virtual void handleGameStateCancelled(GameModeState& /*state*/) {}

    void raiseReadyToShow();
    void playSceneAudio();

    // Both are empty at a table without a server.
    UserServiceApi* userService = nullptr;
    std::shared_ptr<User> user;
    Ref<GameStateManager> gameStateMgr;

private:
    bool isReady = false;
    Event<> onReadyToShow;
};
