/*
 * Plays the lesson as a state machine over currentStep. Entering a step sets up the table, camera
 * and overlay for it; update then watches the aim and the cue and moves on, while the zoom comes
 * as a camera event and the shot through OnStartShot and OnEndShot. A potted target leads to
 * praise, the report to the server and the end of the game. A miss resets the table and goes back
 * to aiming, without the welcome.
 */
#include "game/features/tutorial/lesson/ShortTutorialGameManager.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Transform.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

using Lesson = ShortTutorialGameManager;
using Ftue = PoolFTUEManager;
using enum Lesson::TutorialStep;

// For unit vectors 0.997 allows about 4.4 degrees off the line; the 0.01 below allows a cosine
// down to 0.99, about 8 degrees.
constexpr float linedUp = 0.997f;    // the cosine between the ball's line and its way to the pocket
constexpr float nearTarget = 0.01f;  // what the cosine of a cue that swept over the ball may lack

Ftue& ftue() { return *Ftue::instance(); }
PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }

FTUEStepLoadData advice(const std::string& message, const std::string& instruction) {
    return {.message = localized("ftue." + message), .instructions = localized("ftue." + instruction)};
}

}  // namespace

Task<> ShortTutorialGameManager::run() {
    initializeTutorial();
    cameras().onZoomIn.add(*this, [this] {
        // A zoom during another step is ignored. The view locked here stays locked until OnEndShot
        // frees it.
        if (currentStep != TapBallToZoom) return;
        gameUI->lockView(true);
        finishStep(Ftue::ZOOM_IN_SF, AimAtPocket);
    });
    co_await welcome();
    setTutorialState(SlideAndAimAtBall);
}

void ShortTutorialGameManager::initializeTutorial() {
    startStage(firstLayout);
    targetShotSucceeded = false;
}

// ---- the steps ----

void ShortTutorialGameManager::setTutorialState(TutorialStep step) {
    // currentStep is set before the step's actions run, so whatever they trigger already sees the
    // new step. The last two steps are coroutines that go on after this returns.
    switch (currentStep = step) {
        case Welcome:
            return;
        case SlideAndAimAtBall:
            return askToAimAtBall();
        case TapBallToZoom:
            ftue().openFtueStep(Ftue::ZOOM_IN_SF);
            return gameUI->setFTUEAnimStateTapToZoom();
        case AimAtPocket:
            return askToAimAtPocket();
        case PullBackCue:
            gameUI->showZoomPowerDrag();
            return ftue().openFtueStep(Ftue::MAKE_SHOT_SF, advice("ftue_pull_back", "ftue_pull_back_instruction"));
        case MakeShot:
            gameUI->goToIdle();
            return ftue().dismissOpenStep();
        case GoodJob:
            return praise().forget();
        case TryAgain:
            return tryAgain().forget();
    }
}

void ShortTutorialGameManager::finishStep(const char* stepId, TutorialStep next) {
    setTutorialState(next);
    // This only reports the step; the steps are stored as complete together, in
    // completeAllNecessaryTutorialSteps.
    Ftue::sendAnalyticsForStep(ftue().getTutorialStepById(stepId), false);
}

void ShortTutorialGameManager::update(float) {
    if (!RuzuDuzuPlayer::initialized() || cue().inShot() || cue().anyShotInProgress()) return;
    // At most one change is made per call, and the order counts: in PullBackCue the pull is tested
    // before the aim, so a player who is already pulling goes on to MakeShot even if his aim has
    // slipped. Slipping without a pull sends him back to AimAtPocket.
    if (currentStep == SlideAndAimAtBall && lockToTargetBall())
        lockOnTarget();
    else if (currentStep == AimAtPocket && isBallAimedTowardsPocket())
        finishStep(Ftue::AIM_AT_POCKET_OR_MAKE_SHOT_SF, PullBackCue);
    else if (currentStep == AimAtPocket)
        showWayToPocket();
    else if (currentStep == PullBackCue && cue().isBeingPulled())
        setTutorialState(MakeShot);
    else if (currentStep == PullBackCue && !isBallAimedTowardsPocket())
        finishStep(Ftue::MAKE_SHOT_SF, AimAtPocket);
    else if (currentStep == MakeShot && !cue().isBeingPulled() && cue().uiShotSlider()->enabled())
        setTutorialState(PullBackCue);  // let go without a shot
}

void ShortTutorialGameManager::askToAimAtBall() {
    cue().aimTowardsDir(aimDirection = {1, 0, 0}).forget();
    cue().shotPreviewer->clearPreviewState();  // the line of the last try may still be on the ball
    cameras().setActiveCameraSequence(true).done();
    gameUI->setFTUEAnimStateAim2D();
    ftue().openFtueStep(Ftue::SWIPE_AIM_AT_BALL_SF);
    allowAiming(true);
}

void ShortTutorialGameManager::lockOnTarget() {
    allowAiming(false);
    delayedCall(*gameUI, 0.01f, [way = wayToTarget()] { RuzuDuzuPlayer::mainPlayer()->aimTowards(way); });
    finishStep(Ftue::SWIPE_AIM_AT_BALL_SF, TapBallToZoom);
}

void ShortTutorialGameManager::askToAimAtPocket() {
    table().enableFeltHighlightVisual(targetPocketId);
    // This step is also entered from PullBackCue when the aim slips, so the power has to be taken
    // away again.
    gameUI->allowPower(false);
    gameUI->setFTUEAnimStateAim3D(shownDirection = directionTowardsPocket());
    ftue().openFtueStep(Ftue::AIM_AT_POCKET_OR_MAKE_SHOT_SF,
                        advice("ftue_aim_at_pocket_sf", "aim_at_pocket_sf_instruction"));
    allowAiming(true);
}

// A quick drag may have swept past the pocket.
void ShortTutorialGameManager::showWayToPocket() {
    const int direction = directionTowardsPocket();
    // Runs on each update while the aim is off; the exchange lets the animation change only when
    // the direction does.
    if (std::exchange(shownDirection, direction) != direction) gameUI->setFTUEAnimStateAim3D(direction);
}

Task<> ShortTutorialGameManager::praise() {
    const Ref<TutorialPoolGameUIController> hud = gameUI;
    // The requests start before the praise is shown, so the input lock below covers only what is
    // left of the wait.
    const Promise<> stored = completeAllNecessaryTutorialSteps();
    co_await say("perfect-shot-imperative");
    {
        const InputLock untilServerKnows(*this, tutorialInputLock);
        co_await stored;
    }
    if (!hud) co_return;
    FTUEStepLoadData farewell = advice("ftue_optional_end_sf", "optional_end_sf_instruction");
    const Promise<> dismissed(*this);
    farewell.dismissPromise = dismissed;
    ftue().openFtueStep(Ftue::PLAY_H2H_SF, farewell);
    co_await dismissed;
    Ftue::sendAnalyticsForStep(ftue().getTutorialStepById(Ftue::PLAY_H2H_SF), false);
    PoolEngineManager::tavrixDriver()->gameIsOver();
}

// The lesson goes on whether or not the server has heard of it.
Promise<> ShortTutorialGameManager::completeAllNecessaryTutorialSteps() {
    FtueServiceApi& stages = service<FtueServiceApi>();
    const auto lesson = stages.updateStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE);
    const auto match = stages.updateStage(FtueServiceApi::H2H_STAGE_COMPLETE);
    // Until the cue school is complete and claimed, the last sequence stays out of this and the
    // tutorial is not marked as finished.
    const auto steps = service<CueSchoolServiceApi>().isCueSchoolCompleteAndClaimed()
                           ? ftue().markTutorialAndAllRemainingStepsComplete()
                           : ftue().markAllButLastTutorialStepsComplete();
    return all(lesson, match, steps).fail(ftue(), CrashManager::sendHandledCrashReport);
}

Task<> ShortTutorialGameManager::tryAgain() {
    co_await say(whyItMissed());
    co_await behindBlack([this] {
        initializeTutorial();
        setTutorialState(SlideAndAimAtBall);
    });
}

// ---- the shot ----

void ShortTutorialGameManager::OnStartShot(const Player& player) {
    TutorialLesson::OnStartShot(player);
    // Kept in a member because the lock has to last from this callback until OnEndShot.
    whileBallsRoll = InputLock(tutorialInputLock, LockVisual::none);
    setTutorialState(MakeShot);  // also after a pull that was over within one frame
}

void ShortTutorialGameManager::onObjectBallSunk(bool isTargetInItsPocket) {
    // Once true, the flag is not undone by another ball that drops later in the same shot.
    targetShotSucceeded |= isTargetInItsPocket;
}

void ShortTutorialGameManager::OnEndShot(const Player& player, const MessageInfo* messageInfo) {
    whileBallsRoll.release();
    gameUI->lockView(false);
    TutorialLesson::OnEndShot(player, messageInfo);
    setTutorialState(targetShotSucceeded ? GoodJob : TryAgain);
}

// ---- the aim ----

// A fast swipe across the ball counts too.
bool ShortTutorialGameManager::lockToTargetBall() {
    // Asked ahead of the || so that it runs on each check, even when the ball already has a
    // direction.
    const bool hasCrossed = hasCrossedTarget(aimDirection);
    return targetsDirection() != Vec3() ||
           (hasCrossed && 1 - dot(wayToTarget(), cue().cuePivot->forward()) <= nearTarget);
}

bool ShortTutorialGameManager::isBallAimedTowardsPocket() const {
    return dot(targetsWayToPocket(), targetsDirection()) > linedUp;
}

int ShortTutorialGameManager::directionTowardsPocket() const {
    // Gives 2 when the wanted x and z are both smaller than the present ones, 1 when both are
    // larger, and otherwise 0. In x and z, wanted (-0.8, 0.6) against (-0.6, 0.8) gives 2, while
    // (0.6, 0.8) against (0.8, 0.6) gives 0.
    const Vec3 wanted = targetsWayToPocket(), now = normalize(targetsDirection());
    return wanted.x < now.x && wanted.z < now.z ? 2 : wanted.x > now.x && wanted.z > now.z ? 1 : 0;
}
