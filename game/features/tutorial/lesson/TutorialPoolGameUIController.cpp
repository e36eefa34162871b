/*
 * Directs what a player sees during a lesson: a hand that acts out gestures, the words of the
 * first-time steps, the power slider and the camera button. beginStage picks the ball, and the
 * show methods then lead him from one step to the next. Most of them play a gesture and let
 * advance complete the old step before it opens the new one, so they have to be called in the
 * order of the steps. Meanwhile onLate keeps tutorialTarget over the ball and holds the slider to
 * isPowerAllowed.
 */
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"

#include "engine/canvas/Looks.h"
#include "engine/motion/Animator.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/aids/PlaceOverTable.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/PerspectiveButtonController.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/toolkit/TavButton.h"

using Hud = TutorialPoolGameUIController;
using Ftue = PoolFTUEManager;

void TutorialPoolGameUIController::describe(TypeDescription<TutorialPoolGameUIController>& type) {
    type.name("TutorialPoolGameUIController")
        .base<SoloGameUIController>()
        .field("hand", &Hud::hand, required)
        .field("blackFadeAnimator", &Hud::blackFadeAnimator, required)
        .field("tutorialTarget", &Hud::tutorialTarget, required);
}

void TutorialPoolGameUIController::init(PoolEngineManager& engine) {
    bindToTable(engine);
    parts().perspectiveButton->getComponent<TavButton>()->onClick.add(*this,
                                                                      [this] { onPerspectiveButtonPressed.raise(); });
}

void TutorialPoolGameUIController::beginStage(PoolBall& targetBall) {
    ball = &targetBall;
    fillBallReturn({});
    showCueSlider();
    // Each stage starts with the power off, whatever the last one left; showPowerHint or
    // showZoomPowerDrag gives it back.
    allowPower(false);
}

void TutorialPoolGameUIController::onLate() {
    // ball is null until the first beginStage, and the target stays where it is until then.
    if (ball) placeOverTable(*tutorialTarget, ball->position());
    // The cue switches its slider on whenever it has finished a move.
    if (poolEngineManager && !isPowerAllowed && parts().shotSlider->enabled()) allowPower(false);
}

void TutorialPoolGameUIController::allowPower(bool isAllowed) {
    // The assignment inside the call records the wish that onLate enforces later. Only false is
    // enforced: a slider that something else switches off stays off. A table must be bound before
    // this, as poolEngineManager is used without a test.
    poolEngineManager->shotController->enableUserForceSlider(isPowerAllowed = isAllowed);
}

void TutorialPoolGameUIController::lockView(bool isLocked) {
    // This flag lives in the shared camera manager and not in the HUD. Nothing in this class takes
    // it back but a call with false.
    PoolCameraManager::instance()->lockAimMode = isLocked;
    parts().perspectiveButton->getComponent<TavButton>()->setInteractable(!isLocked);
}

Task<> TutorialPoolGameUIController::fade(bool isBlack) {
    blackFadeAnimator->setBool("on", isBlack);
    // The wait is for the animator's state and not for a fixed time, so it fits a fade of any
    // length. The pause after it runs on unscaled time and so passes even while the game's time
    // stands still.
    co_await blackFadeAnimator->reached(isBlack ? "On" : "Off");
    co_await seconds(0.2f, TimeKind::unscaled, lifeToken());
}

// ---- the hand ----

void TutorialPoolGameUIController::play(const char* gesture) {
    // A trigger stays set until a transition uses it up. Without the reset, "aim_2D" followed
    // quickly by "power" could leave "aim_2D" waiting and play it later. Only the pointer is kept,
    // so a gesture has to be a string literal or live as long.
    hand->resetTrigger(std::exchange(lastGesture, gesture));
    hand->setTrigger(gesture);
}

// Where it isn't clear which way the line has to go, the hand shows both.
void TutorialPoolGameUIController::setFTUEAnimStateAim3D(int direction) {
    play(direction == 2 ? "aim_3D_right" : direction == 1 ? "aim_3D_left" : "aim_2D");
}

// ---- with words ----

void TutorialPoolGameUIController::advance(const char* finishedStep, const char* nextStep) {
    // Completing comes first, so that an overlay with FTUEDismissWhenComplete starts to close
    // before the next one is asked for.
    Ftue::instance()->markTutorialStepComplete(finishedStep, true);
    Ftue::instance()->openFtueStep(nextStep, {.tutorialTarget = tutorialTarget});
}

void TutorialPoolGameUIController::showWelcomeHint() { Ftue::instance()->openFtueStep(Ftue::WELCOME_TO_KRELL); }

void TutorialPoolGameUIController::showTapHint(Promise<> didShowPromise) {
    play("tapBall");
    // No step is completed here, which is why this doesn't go through advance.
    // FTUEDynamicTargetController resolves the promise in didShow, so the caller can wait until
    // the words are on the screen.
    Ftue::instance()->openFtueStep(Ftue::AIM_AT_BALL,
                                   {.tutorialTarget = tutorialTarget, .didShowPromise = std::move(didShowPromise)});
}

void TutorialPoolGameUIController::showAimHint() {
    play("aim_2D");
    advance(Ftue::AIM_AT_BALL, Ftue::AIM_AT_POCKET);
}

void TutorialPoolGameUIController::showPowerHint() {
    allowPower(true);
    play("power");
    advance(Ftue::AIM_AT_POCKET, Ftue::LINED_UP);
}

void TutorialPoolGameUIController::showPerspectiveChange() {
    play("tapCamBtn");
    advance(Ftue::EQUIP_CHALK, Ftue::LINE_LONGER);
}

void TutorialPoolGameUIController::showTapToZoom() {
    play("tapBall");
    advance(Ftue::LINE_LONGER, Ftue::ZOOM_TO_BALL);
}

void TutorialPoolGameUIController::showFinalShotState() { advance(Ftue::ZOOM_TO_BALL, Ftue::ZOOM_FINAL_STEP); }

void TutorialPoolGameUIController::showZoomAimAt() {
    // This and showZoomPowerDrag can take turns as the line is lost and found again: neither
    // completes a step, they only change the look of the overlay that is open.
    allowPower(false);
    play("aim_2D");
    showFinalWords(false);
}

void TutorialPoolGameUIController::showZoomPowerDrag() {
    allowPower(true);
    play("power");
    showFinalWords(true);
}

void TutorialPoolGameUIController::showFinalWords(bool isLinedUp) {
    // Unless this step is active, the layer's current view may be another one or null, and the
    // chain below uses it untested.
    if (Ftue::instance()->isTutorialActive(Ftue::ZOOM_FINAL_STEP))
        UIManager::instance()
            ->getUILayer(LayerType::FTUE)
            ->getCurrentView()
            ->getComponent<Looks>()
            ->show("linedUp", isLinedUp);
}
