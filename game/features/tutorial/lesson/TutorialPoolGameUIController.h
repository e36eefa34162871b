// The HUD of the lessons: the controls of every game for one, a hand that shows what to do, and a fade to black.
#pragma once
#include "engine/async/Task.h"
#include "game/table/hud/SoloGameUIController.h"

class Animator;
class RectTransform;

class TutorialPoolGameUIController : public SoloGameUIController {
public:
    static void describe(TypeDescription<TutorialPoolGameUIController>& type);
    Event<> onPerspectiveButtonPressed;

    void init(PoolEngineManager& engine);
    void beginStage(PoolBall& targetBall);
    void onBeginTurn() override {}  // the lesson says when the controls are his

    // No shot can be made before it is lined up.
    void allowPower(bool isAllowed);
    void lockView(bool isLocked);  // neither the zoom nor the camera button leaves it

    // Both end a moment after the fade.
    Task<> fadeIntoBlack() { return fade(true); }
    Task<> fadeOutOfBlack() { return fade(false); }

    // ---- the hand ----
    void goToIdle() { play("idle"); }
    void setFTUEAnimStateAim2D() { play("aim_2D"); }
    void setFTUEAnimStateAim3D(int direction);  // 1 is left, 2 is right
    void setFTUEAnimStateTapToZoom() { play("tapBall"); }

    // ---- the hand with its words, and the power slider where that is meant ----
    void showWelcomeHint();
    void showTapHint(Promise<> didShowPromise);
    void showAimHint();
    void showPowerHint();
    void showPerspectiveChange();
    void showTapToZoom();
    void showFinalShotState();
    void showZoomAimAt();
    void showZoomPowerDrag();

protected:
    void onLate() override;

private:
    void play(const char* gesture);
    void advance(const char* finishedStep, const char* nextStep);
    void showFinalWords(bool isLinedUp);
    Task<> fade(bool isBlack);

    Ref<Animator> hand, blackFadeAnimator;
    Ref<RectTransform> tutorialTarget;  // follows the ball
    Ref<PoolBall> ball;
    bool isPowerAllowed = false;
    const char* lastGesture = "idle";
};
