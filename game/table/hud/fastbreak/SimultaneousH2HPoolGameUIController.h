// The HUD of a fast break. Both clocks run, so only the local player's shots move the controls. It counts penalties
// (FastBreakPenalties.cpp), and shows the opponent's table and the tie-break (FastBreakViews.cpp).
#pragma once
#include "engine/async/Routine.h"
#include "engine/math/Vec.h"
#include "game/table/hud/CommonPoolGameUIController.h"

class BallDistanceFromTargetUIWidget;
class BallPipsUIWidget;
class FastBreakTips;
class ManualWatchModeToolTip;
class ProfilePicController;
class SimultaneousH2HPoolPlayer;
class SimultaneousScoreCardWidget;
class Template;
class UISpawnedObjectOrigin;
struct SimultaneousH2HPenalty;
struct SimultaneousH2HShotProgress;

class SimultaneousH2HPoolGameUIController : public CommonPoolGameUIController {
public:
    static void describe(TypeDescription<SimultaneousH2HPoolGameUIController>& type);
    static constexpr float INTRO_ANIMATION_TIME = 1.4f, TIE_BREAKER_COUNTDOWN_TIME = 10;
    static constexpr float WAIT_TIME_BEFORE_GAME_OVER_OVERLAY_DISPLAY = 1.5f;

    // They keep every shot; of them the plates show the totals.
    Ref<SimultaneousScoreCardWidget> playersScoreCard, opponentsScoreCard;

    void setMaxShots(int maxShots);  // for the players too
    void show() override;
    void displayHUD();
    // "Ready, go" ends when that time is over.
    void displayReadyGoMessage(float durationBeforeStartOfTimer);
    void onResumingAnInProgressMatch();

    void onBeginTurn(const std::shared_ptr<H2HTimer>& timer) override;
    void onStartShot(const Player& player) override;
    void onBallSunk(PoolBall& poolBall) override;  // only the local player's target balls count
    void onEndShot(const Player& player) override;
    void onSkippingShot(const Player& player) override;
    void onTimeRunningOut(const RuzuDuzuPlayer& player);
    void addNewTargetBall(const RuzuDuzuPlayer& player, const PoolBall& poolBall);
    void onAddingPenalty(const SimultaneousH2HPenalty& penalty, const SimultaneousH2HShotProgress& progress);

    void displayOpponentsView(bool display);
    // Ends with their countdown; at once for somebody who has had his shot.
    Task<> displayTieBreakInstructions();

protected:
    void onFrame() override;
    void onPause(bool paused) override;
    void onDestroy() override;
    void onPerspectiveButton() override;

private:
    using FastBreakPlayer = SimultaneousH2HPoolPlayer;

    PlayerHudElementController& plateOf(const RuzuDuzuPlayer& player) const;
    BallPipsUIWidget& pipsOf(const RuzuDuzuPlayer& player) const;
    void updateBallPips();

    // ---- penalties ----
    void updateScoreCards();
    void endOfPlayersShot(const FastBreakPlayer& player);
    Vec3 placeOf(const SimultaneousH2HPenalty& penalty) const;
    void spawnPenaltyFlyoutText(Vec3 worldPosition, int points, const std::string& penaltyText, int shotIndex);

    // ---- the opponent's table; the first four are called by the template ----
    void onWatchButton();
    void enterWatchOpponent();
    void enableWatchModeCamera();
    void disableWatchModeCamera();
    void setWatching(bool watches);
    void onOtherPlayerStartShot();
    void evaluateEnterWatchMode();
    void endWatchMode();
    Routine returnToOwnTable();

    // ---- the tie-break ----
    Task<> countDown(float timeToElapse);
    void showDistances();

    Ref<BallPipsUIWidget> playerBallPipsUIWidget, opponentBallPipsUIWidget;
    Ref<UISpawnedObjectOrigin> flyoutSpawner;
    Ref<FastBreakTips> tips;
    std::string animWatchOpponent = "watch";
    Ref<AnimatorParameterSetter> watchOpponentButtonAnimator;
    Ref<ManualWatchModeToolTip> manualWatchModeToolTip;
    Ref<Text> watchingOpponentUsernameTextField;
    Ref<ProfilePicController> watchingOpponentProfilePicController;
    Ref<Object> debugOpponentView;
    std::shared_ptr<Template> tieBreakerBumperIndicator;
    Ref<Text> tieBreakerCountdownTimerTextField;
    Ref<BallDistanceFromTargetUIWidget> playerBallDistanceWidget, opponentBallDistanceWidget;

    RoutineHandle afterPauseRoutine;
    Ref<Object> bumperTipInstance;
    bool isInForcedWatchMode = false, isWatching = false, otherPlayerBroke = false, isInTieBreaker = false;
};
