// The driver of a fast break online, against a person or a bot that this client plays itself. To the layers below it
// adds the HUD.
#pragma once
#include "game/features/h2h/driver/AsyncH2HEventsProcessor.h"
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"

// A declaration is enough here, as the header merely holds shared pointers to clips; the source
// file includes the full type.
class AudioClip;

// Overrides that extend a step call the AsyncH2HEventsProcessor version themselves, so a new one
// has to do the same or the layers below miss the event.
class SimultaneousH2HGameModeController : public AsyncH2HEventsProcessor {
public:
    static void describe(TypeDescription<SimultaneousH2HGameModeController>& type);

    void afterLoad() override;
    void didShow() override;

    // Narrows the return type for callers that know this mode. The pointer stays owned elsewhere,
    // so don't delete it.
    SimultaneousH2HPoolGameUIController* gameUIController() override { return gameUI.get(); }
    void onBeginTurn(const Timer& timer) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    void gameIsOver() override;
    void onAddingPenalty(const SimultaneousH2HPenalty& penalty, const SimultaneousH2HShotProgress& progress) override;
    void onAddingNewTargetBall(const Player& player, PoolBall& ball) override;
    void onEnteringTieBreakState() override;  // it begins when the server says so
    void displayOpponentsView() override { gameUI->displayOpponentsView(true); }
    bool isHostPlayer(const RuzuDuzuPlayer& player) override;

protected:
    void validateGameLayout(const MatchInfo::LayoutInfo* layoutInfo) override;
    Task<> loadEngine() override;
    Task<> setupTieBreakGame() override;
    // The HUD has to catch up when a match is taken up again in the middle.
    void onReInitializingGame() override { gameUI->onResumingAnInProgressMatch(); }
    void beforeStartingTimer(const RuzuDuzuPlayer& player) override;
    void displayPreMatchMessages(float animationTime) override { gameUI->displayReadyGoMessage(animationTime); }
    void gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) override;
    std::shared_ptr<MatchResultsLoadData> makeResultsData(const std::vector<MatchLeaderboardEntry>& results) override;

private:
    Task<> startMatch();
    // Takes its own copy of the rows, which the loop goes through by non-const reference.
    void showCountedScores(std::vector<MatchLeaderboardEntry> results);
    void playValidInvalidPocketSFX(const SimultaneousH2HPoolPlayer& player, const PoolBall& ball) const;

    // Registered in describe() as required, and used from afterLoad() on.
    Ref<SimultaneousH2HPoolGameUIController> gameUI;
    std::shared_ptr<AudioClip> fastBreakPositivePocketSunkSFX, fastBreakNegativePocketSunkSFX;
    // Cleared by onBeginTurn() at his first turn and not set again here, so the first cue ball is
    // equipped once per controller.
    bool isFirstShot = true;  // of the local player
};
