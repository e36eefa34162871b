// The part of SimultaneousH2HPoolGameUIController that shows the opponent's table, for a glimpse or because the local
// player is done, and that leads into the tie-break.
#include <cmath>

#include "engine/async/Clock.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"

namespace {
PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }
}  // namespace

// ---- the opponent's table ----

void SimultaneousH2HPoolGameUIController::displayOpponentsView(bool display) {
    // The hidden camera and the picture that shows its view are switched together.
    cameras().enableHiddenViewCamera(display);
    debugOpponentView->setActive(display);
}

void SimultaneousH2HPoolGameUIController::onOtherPlayerStartShot() {
    const auto main = FastBreakPlayer::mainPlayer();
    // The exchange marks the break even during the tie-break, and lets only the first call
    // through. onResumingAnInProgressMatch calls this too if the opponent has already shot.
    if (std::exchange(otherPlayerBroke, true) || main->inTieBreak) return;
    watchOpponentButtonAnimator->SetBool("key2", true);
    // A player without shots left is not pointed to the button, as evaluateEnterWatchMode takes
    // him to the other table by itself.
    if (!main->hasTakenAllAllowedShots()) manualWatchModeToolTip->show();
}

void SimultaneousH2HPoolGameUIController::onWatchButton() {
    manualWatchModeToolTip->dismiss();
    // This only flips the state flag. isWatching follows when enableWatchModeCamera or
    // disableWatchModeCamera runs, both of which describe offers as operations. In forced watch
    // mode and in the tie-break the button changes no view.
    if (!isInForcedWatchMode && !FastBreakPlayer::mainPlayer()->inTieBreak)
        stateManager->SetBool("glimpse", !isWatching);
}

void SimultaneousH2HPoolGameUIController::setWatching(bool watches) {
    isWatching = watches;
    if (const auto main = FastBreakPlayer::mainPlayer()) main->isViewingOpponentsPlay = watches;
}

void SimultaneousH2HPoolGameUIController::enableWatchModeCamera() {
    // showDistances sets this flag, after which a late call can no longer pull the camera off the
    // tie-break.
    if (isInTieBreaker) return;
    setWatching(true);
    cameras().enableWatchModeCamera(true);
}

void SimultaneousH2HPoolGameUIController::disableWatchModeCamera() {
    setWatching(false);
    cameras().enableWatchModeCamera(false);
}

void SimultaneousH2HPoolGameUIController::evaluateEnterWatchMode() {
    const auto main = FastBreakPlayer::mainPlayer();
    // Watching is forced only while there is something to watch: the local player has used all his
    // shots and the opponent has not.
    if (!main->hasTakenAllAllowedShots() || FastBreakPlayer::otherPlayer()->hasTakenAllAllowedShots()) return;
    if (poolEngineManager->isGameOver()) return;
    main->isInWatchMode = isInForcedWatchMode = true;
    manualWatchModeToolTip->dismiss();
    // A glimpse that is still open gives way to the lasting watch state, so the two flags are not
    // on together.
    stateManager->SetBool("glimpse", false);
    stateManager->SetBool(animWatchOpponent, true);
}

void SimultaneousH2HPoolGameUIController::enterWatchOpponent() {
    // Can be called as an operation as well as from onBeginTurn, so it checks that the player is
    // there and really in watch mode.
    if (const auto main = FastBreakPlayer::mainPlayer(); !main || !main->isInWatchMode) return;
    setWatching(true);
    cameras().setActiveCameraSequence(true).done();
    cameras().enableHiddenLayer(true, true);
}

// Undoes both ways of watching, the glimpse and the forced one, so callers need not know which is
// on. The local player must exist.
void SimultaneousH2HPoolGameUIController::endWatchMode() {
    disableWatchModeCamera();
    FastBreakPlayer::mainPlayer()->isInWatchMode = false;
    stateManager->SetBool("glimpse", false);
    stateManager->SetBool(animWatchOpponent, false);
    cameras().enableHiddenLayer(false, false);
}

// Who comes back to the game finds his own table, if he still has a shot there.
void SimultaneousH2HPoolGameUIController::onPause(bool paused) {
    // Stopping the earlier routine first means that quick pausing and resuming leaves at most one
    // pending return. A forced watcher has no shot to go back to and stays where he is.
    stopRoutine(afterPauseRoutine);
    if (!paused && isWatching && !isInForcedWatchMode) afterPauseRoutine = startRoutine(returnToOwnTable());
}

Routine SimultaneousH2HPoolGameUIController::returnToOwnTable() {
    // The switch waits one frame after resuming. If the game is paused again before that, onPause
    // stops the routine and the view stays.
    co_yield nextFrame();
    endWatchMode();
}

// ---- the tie-break ----

Task<> SimultaneousH2HPoolGameUIController::displayTieBreakInstructions() {
    // A result means the local player's tie-break shot is already over, so there is nothing left
    // to explain.
    if (FastBreakPlayer::mainPlayer()->tieBreakShotResult) co_return;
    // Watching ends before showDistances marks the tie-break, so that the player sees his own
    // table when the instructions come up.
    endWatchMode();
    hideCueSlider();
    initBallReturn({});
    stateManager->SetBool("tied", true);
    watchOpponentButtonAnimator->SetBool("key2", false);
    // One finished player is enough to count as cleared; the uncleared look is for a tie in which
    // neither of them finished.
    const bool isCleared = FastBreakPlayer::mainPlayer()->isFinished || FastBreakPlayer::otherPlayer()->isFinished;
    getComponent<Looks>()->show("uncleared", !isCleared);
    co_await nextFrame(lifeToken());
    stateManager->SetBool("tieBreakerIntro", true);
    showDistances();
    co_await countDown(TIE_BREAKER_COUNTDOWN_TIME);
    stateManager->SetBool("tieBreakerIntro", false);
}

Task<> SimultaneousH2HPoolGameUIController::countDown(float timeToElapse) {
    // The end is fixed once on the unscaled clock, so slow frames do not add up and the game's
    // time scale does not stretch the countdown.
    const double end = gameClock().unscaledTime() + timeToElapse;
    for (double left = timeToElapse; left > 0;) {
        co_await nextFrame(lifeToken());
        left = std::max(end - gameClock().unscaledTime(), 0.);
        // The cast drops the fraction: with 2.6 seconds left the text is :02. Since left is held
        // at 0 or above, the last pass writes :00 and the loop ends. A time of 0 or less leaves
        // the text untouched.
        tieBreakerCountdownTimerTextField->setText(formatText(":{0:00}", static_cast<int>(left)));
    }
}

// With the mark on the rail that the cue ball has to touch.
void SimultaneousH2HPoolGameUIController::showDistances() {
    isInTieBreaker = true;
    // Set here as well because displayHUD calls this directly when a match resumes in the
    // tie-break, without the instructions.
    stateManager->SetBool("tied", true);
    playerBallDistanceWidget->setData(FastBreakPlayer::mainPlayer());
    opponentBallDistanceWidget->setData(FastBreakPlayer::otherPlayer());
    // The instructions and a resumed match can both come through here; the widgets take their
    // player again, but the mark is made only once.
    if (bumperTipInstance) return;
    bumperTipInstance = instantiate(tieBreakerBumperIndicator);
    // The mark sits where the cloth ends in the direction of positive x, with the other two
    // coordinates at 0.
    bumperTipInstance->transform().setPosition({poolEngineManager->physicsManager->clothBounds().max().x, 0, 0});
}
