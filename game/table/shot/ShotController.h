// The player's hand at the table. It hands fingers and mouse to the cue or to the ball in hand, aims at a ball that is
// tapped, is switched on at the start of each turn, and puts lost balls back before a shot.
#pragma once
#include "game/table/shot/AightBallShotController.h"
#include "game/table/shot/MouseState.h"

class BallListener;
enum class Pivot;

class ShotController : public AightBallShotController {
public:
    static void describe(TypeDescription<ShotController>& type);

    bool tapToShootEnabled = true;  // a tapped ball is aimed at

    void setupGame(PhysicsManager& physicsManager) override;
    void OnEnableControl(bool value) override;
    void reset() { setEnabled(true); }
    void disableShotControl(const Player& player = {}) override;
    void disableAiming(bool disable);
    void stopShot(const Player& player = {});
    void OnEndTime(const Player& player);

    void enableCueStick(bool enable, const Player& player) override;
    void hidePlayersCueStick(const Player& player = {});
    void enableCueBall(bool enable);
    void enableHandIfApplicable(bool enable);

    void playHitBallClip(float force);
    // Puts back what left the table, and pocketed balls that the rules want there.
    void reActivateBalls();
    static bool canRotateCuestick(const Player& player);

protected:
    void onWake() override;
    void onEnabled() override;
    void onDisabled() override;
    void UpdateActiveCueBallIndicator() override;
    void PhysicsManager_OnStartShot(const Player& player) override;

private:
    void onMouseState(MouseState state);
    void onBallClick(BallListener& listener);
    void initUISlidersOnStartOfTurn();
    void setTapCircle(Vec3 position);
    void reActivateBallsIfNecessary();
    bool toggleAimViewIfNecessary(BallListener& clickedBall);
    bool toggleAimView(BallListener& clickedBall);
    bool toggleTargetCamPivotOrChangeCam(BallListener& clickedBall);
    bool isTargetOrComboBall(BallListener& clickedBall, Pivot& pivot) const;

    Ref<Object> tapCircle;
    bool aimingDisabled = false, keepDisabledOnEnable = false;
    EventToken mouseToken, startShotToken, ballClickToken, shotEndedToken, activePlayerToken;
};
