// A fast break without a server, against the computer: fast play, and `./play --table --fastbreak`. It has the rules,
// the table and the HUD of the online match, and starts each player's turns itself.
#pragma once
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/driver/OfflineMatchDriver.h"
#include "game/table/driver/ITavrixAsyncH2HDriver.h"
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"

// Ties the engine's callbacks to the fast break HUD and keeps what a match needs: its load data,
// the engine and the chat of the computer. Callbacks that only pass something on are defined here,
// while those that start the next shot or reward a bonus are in the source file. Work that has to
// wait is written as private tasks, which the void callbacks start and let go.
class SimultaneousH2HPoolEngineManagerAdapter;
struct H2HAdapterConfig;

// Opened with a `FastPlayLoadData`, a `GameLayout`, or nothing.
class TestSimultaneousH2HGameModeController : public OfflineMatchDriver, public ITavrixAsyncH2HDriver {
public:
    static void describe(TypeDescription<TestSimultaneousH2HGameModeController>& type);
    // Given to the HUD when the match is prepared; whether a player may shoot again is asked of
    // the player, not of this number.
    static constexpr int maxShotsAllowed = 15;
    static constexpr const char* opponentUserId = "bot:1001";

    std::string nameOf(const RuzuDuzuPlayer& player) const override;
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    void quit() override;

    SimultaneousH2HPoolGameUIController* gameUIController() override { return gameUI.get(); }
    void onBeginTurn(const Timer& timer) override;
    void onInitiatingShot(const Player& player) override;
    void onStartShot(const Player& player) override { gameUI->onStartShot(player); }
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    // The callback returns nothing that could be awaited, so the ending runs on as a detached task
    // after this returns, and quits by itself.
    void gameIsOver() override { showWinnerAndQuit().forget(); }
    void onAddingPenalty(const SimultaneousH2HPenalty& penalty, const SimultaneousH2HShotProgress& progress) override;
    void onAddingNewTargetBall(const Player& player, PoolBall& ball) override {
        gameUI->addNewTargetBall(*player, ball);
    }
    // Detached for the same reason: the caller gets control back before the tie break layout is
    // set up.
    void onEnteringTieBreakState() override { playTieBreak().forget(); }
    void displayOpponentsView() override { gameUI->displayOpponentsView(true); }
    bool isHostPlayer(const RuzuDuzuPlayer& player) override;

protected:
    TableSceneLoaderInfo determineTableToLoad() override;

private:
    Task<> prepareMatch();
    std::shared_ptr<H2HAdapterConfig> makeEngineConfig() const;
    Task<> startMatch();
    void startBothTurns();
    Task<> playNextShot(std::shared_ptr<SimultaneousH2HPoolPlayer> player);
    Task<> playTieBreak();
    Task<> showWinnerAndQuit();

    Ref<SimultaneousH2HPoolGameUIController> gameUI;
    std::shared_ptr<GameLayout> defaultLayout;

    // Keeps its defaults when the mode is opened with nothing.
    FastPlayLoadData config;
    Ref<SimultaneousH2HPoolEngineManagerAdapter> engine;
    AIChatController aiChatController;
};
