/*
 * Leads the player through the long lesson as a chain of steps. enter() stores a step and shows
 * its prompt; taps, camera events, the aim checked in update() and the end of a shot then choose
 * the next one. run() lays out the first stage before the welcome, so the table is ready when the
 * player gets there. A missed shot has its stage laid out anew, and the second stage ends in
 * processEndIntroduction().
 */
#include "game/features/tutorial/lesson/TutorialGameManager.h"

#include "engine/motion/Tween.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/Dialogs.h"

namespace {

using Lesson = TutorialGameManager;
using enum Lesson::TutorialStep;

constexpr const char* secondLayout = "Prefabs/PoolAssets/GameLayouts/Tutorial-2";
// As angles, 0.995 is a cosine of about 5.7 degrees, while a gap of 0.008 means a cosine of 0.992,
// about 7.3 degrees.
constexpr float AIM_LOCK_EPSILON = 0.008f, linedUp = 0.995f;  // of the cosine between a ball's line and its way
constexpr int redBallId = 3, missesBeforeAsking = 2;

}  // namespace

Task<> TutorialGameManager::run() {
    PoolFTUEManager::instance()->useLongLesson(true);
    startStage1();
    listenToPlayer();
    co_await welcome();
    enter(IntroductionOne_TapRedBall);
}

// Takes back the flag that run() set. The manager is tested here because it may be gone by the
// time the lesson is disabled.
void TutorialGameManager::OnDisable() {
    if (auto* const ftue = PoolFTUEManager::instance()) ftue->useLongLesson(false);
    TutorialLesson::OnDisable();
}

// Each table and camera listener checks the current step first, so a tap or zoom that comes at
// another time changes nothing. They are added once, in run(), and serve repeated stages too.
void TutorialGameManager::listenToPlayer() {
    listen(physicsManager->OnBallClick, [this](BallListener& ball) {
        if (tutorialStep == IntroductionOne_TapRedBall && isTapHintShown && ball.poolBall->id == redBallId)
            enter(IntroductionOne_AimAtPocket);
    });
    gameUI->onPerspectiveButtonPressed.add(*this, [this] {
        if (tutorialStep == IntroductionTwo_ChangePerspective) enter(IntroductionTwo_ZoomToBall);
    });
    PoolCameraManager::instance()->onZoomIn.add(*this, [this] {
        if (tutorialStep == IntroductionTwo_ZoomToBall) enter(IntroductionTwo_BeginFinalShot);
    });
    // This is the second half of processEndIntroduction(): the game ends when the step opened
    // there is completed.
    PoolFTUEManager::instance()->onTutorialStepComplete.add(*this, [](const PoolFTUEManager::Step& step) {
        if (step->id == PoolFTUEManager::PLAY_H2H) PoolEngineManager::tavrixDriver()->gameIsOver();
    });
}

// ---- the stages ----

void TutorialGameManager::startStage1() {
    startStage(firstLayout);
    targetPocketId = 3;
    // onObjectBallSunk() is called only when an object ball falls, so without this reset a shot
    // that pots nothing would keep the result of the one before.
    targetShotSucceeded = false;
}

void TutorialGameManager::startStage2() {
    startStage(secondLayout);
    RuzuDuzuPlayer::mainPlayer()->aimAtBall(*getBallToAimAt());
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    getShotController()->tapToShootEnabled = true;  // the tap that zooms in
    targetPocketId = 2;
    targetShotSucceeded = false;
    allowAiming(false);
}

// ---- the steps ----

void TutorialGameManager::enter(TutorialStep step) {
    // The step is stored before its action runs, so an action may itself call enter() and the
    // later step stands. Steps under default show nothing here; they only keep the checks for
    // other steps from firing.
    switch (tutorialStep = step) {
        case IntroductionOne_TapRedBall:
            return askToTapRedBall();
        case IntroductionOne_AimAtPocket:
            return askToAimAtPocket();
        case IntroductionOne_TakeShot:
            return lineUpFirstShot();
        case IntroductionTwo_ChangePerspective:
            return gameUI->showPerspectiveChange();
        case IntroductionTwo_ZoomToBall:
            return gameUI->showTapToZoom();
        case IntroductionTwo_BeginFinalShot:
            // Until the delay is over the step stays IntroductionTwo_BeginFinalShot, which
            // update() ignores.
            delayedCall(*gameUI, 0.25f, [this] { beginFinalShot(); });
            return;
        case IntroductionTwo_FinalShotDrag:
            return gameUI->showZoomAimAt();
        case IntroductionTwo_FinalShotAim:
            return gameUI->showZoomPowerDrag();
        default:
            return;
    }
}

void TutorialGameManager::askToTapRedBall() {
    getShotController()->tapToShootEnabled = true;
    cue().aimTowardsDir({1, 0, 0}).forget();
    PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    allowAiming(false);
    // Taps on the red ball don't count until the hint's promise resolves, so the player can't skip
    // a hint he hasn't seen. A repeated stage has to wait for it again.
    isTapHintShown = false;
    const Promise<> shown(*this);
    shown.done(*this, [this] { isTapHintShown = true; });
    gameUI->showTapHint(shown);
}

void TutorialGameManager::askToAimAtPocket() {
    // Aim changes are reported during other steps too. Without these two resets an old sweep could
    // count as lined up before the player has aimed at the pocket.
    isShotLinedUpWithPocket = false;
    lastTargetLineSide.reset();
    allowAiming(true);
    table().enableFeltHighlightVisual(targetPocketId);
    gameUI->showAimHint();
}

void TutorialGameManager::lineUpFirstShot() {
    getShotController()->tapToShootEnabled = false;
    allowAiming(false);
    gameUI->showPowerHint();
    // To send the target to the pocket, the cue ball's centre must be one ball's width behind it
    // at contact. With a radius of 3, the target at x = 0 and the pocket towards +x, that point is
    // x = -6. The player is then turned from the cue ball towards it.
    const Vec3 ghostBall = targetBall().position() - targetsWayToPocket() * (2 * targetBall().radius);
    RuzuDuzuPlayer::mainPlayer()->aimTowards(ghostBall - table().cueBall()->position());
}

void TutorialGameManager::beginFinalShot() {
    gameUI->showFinalShotState();
    enter(IntroductionTwo_FinalShotDrag);
    allowAiming(true);
    table().enableFeltHighlightVisual(targetPocketId);
}

// A sweep over the ball, or over the line to the pocket, counts as lined up.
void TutorialGameManager::onAimChanged(Vec3 aimDirection) {
    // Called on every change, even when the result goes unused, because hasCrossedTarget()
    // remembers the side for the next comparison.
    const bool hasCrossed = hasCrossedTarget(aimDirection);
    // The gap is one minus the cosine between the target's predicted way and its way to the
    // pocket: 0 is a perfect line. While the preview misses the target its direction is zero and
    // the gap exactly 1, so a gap below 1 means that the target is hit and moves at least partly
    // towards the pocket.
    const float side = sideOfTarget(aimDirection), gap = 1 - dot(targetsWayToPocket(), targetsDirection());
    const bool isOnBall = gap < 1;
    const bool hasSweptOver = isOnBall ? lastTargetLineSide && differsInSign(*lastTargetLineSide, side) : hasCrossed;
    // Forgotten as soon as the aim leaves the ball, so the first reading after a return has
    // nothing to be compared with and can't pass for a sweep.
    lastTargetLineSide = isOnBall ? std::optional(side) : std::nullopt;
    isShotLinedUpWithPocket = gap <= AIM_LOCK_EPSILON || hasSweptOver;
}

void TutorialGameManager::update(float) {
    if (!RuzuDuzuPlayer::initialized() || cue().inShot() || cue().isBeingPulled() || cue().anyShotInProgress()) return;
    // A line that misses the target gives a product of 0 and so never counts as aimed. The last
    // two steps use this in both directions: the prompt changes to the power drag once the aim is
    // good and back again when it slips.
    const auto isAimed = [this] { return dot(targetsWayToPocket(), targetsDirection()) > linedUp; };
    if (tutorialStep == IntroductionOne_AimAtPocket && isShotLinedUpWithPocket)
        enter(IntroductionOne_TakeShot);
    else if (tutorialStep == IntroductionTwo_FinalShotDrag && isAimed())
        enter(IntroductionTwo_FinalShotAim);
    else if (tutorialStep == IntroductionTwo_FinalShotAim && !isAimed())
        enter(IntroductionTwo_FinalShotDrag);
}

// ---- the shots ----

void TutorialGameManager::OnStartShot(const Player& player) {
    TutorialLesson::OnStartShot(player);
    PoolFTUEManager::instance()->dismissOpenStep();
}

void TutorialGameManager::OnEndShot(const Player& player, const MessageInfo* messageInfo) {
    // Any step other than IntroductionOne_TakeShot is taken for the second stage's shot.
    TutorialLesson::OnEndShot(player, messageInfo);
    (tutorialStep == IntroductionOne_TakeShot ? afterFirstShot() : afterFinalShot()).forget();
}

Task<> TutorialGameManager::afterFirstShot() {
    // Copied because startStage1() and startStage2() clear targetShotSucceeded, while the choice
    // of the next step still needs it after them.
    const bool isPotted = targetShotSucceeded;
    enter(isPotted ? IntroductionOne_GreatJob : IntroductionOne_TryAgain);
    co_await say(isPotted ? "greatJob-imperative" : whyItMissed());
    co_await behindBlack([this, isPotted] {
        isPotted ? startStage2() : startStage1();
        enter(isPotted ? IntroductionTwo_ZoomToBall : IntroductionOne_TapRedBall);
    });
}

Task<> TutorialGameManager::afterFinalShot() {
    enter(targetShotSucceeded ? IntroductionTwo_GreatJob : IntroductionTwo_TryAgain);
    bool triesAgain = !targetShotSucceeded;
    // Only misses are counted, as a potted ball stops the condition early. The first and second
    // miss get a message; from the third on the player is asked, and his answer decides between
    // another try and the end.
    if (triesAgain && ++stage2Attempts > missesBeforeAsking) {
        const Promise<bool> answer(*this);
        openModal(TemplatePaths::FtueSkipTryAgain, answer);
        triesAgain = co_await answer;
    } else {
        co_await say(triesAgain ? whyItMissed() : "greatJob-imperative");
    }
    if (!triesAgain) co_return processEndIntroduction();
    co_await behindBlack([this] {
        startStage2();
        enter(IntroductionTwo_ChangePerspective);
    });
}

// A player who has the head-to-head stage behind him leaves at once. For others the step is
// opened, and the listener from listenToPlayer() ends the game when it completes.
void TutorialGameManager::processEndIntroduction() {
    if (service<FtueServiceApi>().hasStage(FtueServiceApi::H2H_STAGE_COMPLETE))
        return PoolEngineManager::tavrixDriver()->gameIsOver();
    PoolFTUEManager::instance()->openFtueStep(PoolFTUEManager::PLAY_H2H);
}
