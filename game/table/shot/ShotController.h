// The player's hand at the table. It hands fingers and mouse to the cue or to the ball in hand, aims at a ball that is
// tapped, is switched on at the start of each turn, and puts lost balls back before a shot.
#pragma once
#include "game/table/shot/AightBallShotController.h"

class BallListener;
class NewCueStickController;
enum class MouseState;
enum class Pivot;

class ShotController : public AightBallShotController {
public:
    static void describe(TypeDescription<ShotController>& type);

    bool tapToShootEnabled = true;  // a tapped ball is aimed at
    bool aimingDisabled = false;
    bool keepDisabledOnEnable = false;  // what `aimingDisabled` becomes with the next turn

    void setupGame(PhysicsManager& physicsManager) override;
    void OnEnableControl(bool value) override;
    void reset() { setEnabled(true); }
    void disableShotControl(const Player& player = {}) override;
    void disableAiming(bool disable) { aimingDisabled = keepDisabledOnEnable = disable; }
    void stopShot(const Player& player = {});
    void OnEndTime(const Player& player) { hidePlayersCueStick(player); }

    void enableCueStick(bool enable, const Player& player) override;
    void hidePlayersCueStick(const Player& player = {});  // all without one
    void enableCueBall(bool enable);

    void playHitBallClip(float force);
    void setTapCircle(Vec3 position);
    // Puts back what left the table, and pocketed balls that the rules want there.
    void reActivateBalls();

protected:
    void onWake() override;
    void onEnabled() override;
    void onDisabled() override;
    void onDestroy() override;
    void onFrame() override;
    void UpdateActiveCueBallIndicator() override;

private:
    void onMouseState(MouseState state);
    void followWheel();
    bool canRotateCuestick(const NewCueStickController& cue) const;
    NewCueStickController* cueThatTakesTaps() const;  // null while balls can't be tapped
    void onBallClick(BallListener& listener);
    void onStartShot(const Player& player);
    void relocate(PoolBall& ball, std::optional<Vec3> desiredPosition = {});
    bool toggleAimViewIfNecessary(BallListener& clickedBall);

    Ref<Object> tapCircle;
    EventToken pointer;
    bool isTouched = false;                // since the turn began
    std::shared_ptr<Owner> matchListener;  // a new match replaces it, and with it what the last one subscribed
};
