/*
 * Manages the time in which a shot can be taken back. A shot goes from rolling to at rest, which
 * pauses the clock and starts a countdown. When that runs out, the shot is dropped and the manager
 * goes on. A rewind holds the countdown and ends in `rewindLastShot()` or `releaseRewindWindow()`.
 */
#include "game/features/campaign/driver/ChallengeTableDriver.h"

#include "engine/types/TypeDescription.h"
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/ui/framework/UIManager.h"

using Driver = ChallengeTableDriver;

void ChallengeTableDriver::describe(TypeDescription<ChallengeTableDriver>& type) {
    type.name("ChallengeTableDriver")
        .base<SoloGameModeDriver>()
        .field("gameUI", &Driver::gameUI, required)
        .operation("onRewind", &Driver::onRewind);
}

SoloGameUIController& ChallengeTableDriver::hud() const { return *gameUI; }
ChallengeContext& ChallengeTableDriver::context() const { return challengeGameManager->context(); }
int ChallengeTableDriver::calculateStarsEarned() const {
    return starsOf(ChallengeGameLogic::gameState()->challengeOverReason());
}

bool ChallengeTableDriver::pauseClock() {
    const bool wasRunning = context().isTimeRunning();
    // Brings the time up to date before pausing, and returns the earlier state so that callers can
    // restore it.
    context().updateElapsedTime();
    context().pauseElapsedTime();
    return wasRunning;
}

void ChallengeTableDriver::onStartShot(const Player&) {
    shot = Shot::rolling;
    gameUI->onStartShot();
    gameUI->showRewind(true);
}

void ChallengeTableDriver::onEndShot(const Player&, const MessageInfo*, const Timer&) {
    // Ignores the end of a shot that was dropped meanwhile.
    if (shot != Shot::rolling) return;
    shot = Shot::atRest;
    // While a rewind is being paid for, its release opens the window instead.
    if (!challengeGameManager->rewindInProgress) openRewindWindow();
}

void ChallengeTableDriver::openRewindWindow() {
    pauseClock();
    // With a popup open, the full countdown starts over instead of ending the window.
    rewindDelayTween = delayedCall(whileRunning(), REWIND_WINDOW_SECONDS, [this] {
        // Behind a menu nothing goes on.
        if (layerOf(LayerType::Popups).getCurrentView(true)) return openRewindWindow();
        dropShot();
        challengeGameManager->rewindWindowEnded();
    });
}

bool ChallengeTableDriver::holdRewindWindow() {
    // The exchange claims the rewind, so a second press during payment is refused.
    if (!canTakeShotBack() || std::exchange(challengeGameManager->rewindInProgress, true)) return false;
    rewindDelayTween.kill();
    gameUI->showRewind(false);
    pauseClock();
    return true;
}

void ChallengeTableDriver::rewindLastShot() {
    dropShot();
    challengeGameManager->rewindLastShot().done();
}

// Balls that still roll open the window themselves when they stop.
void ChallengeTableDriver::releaseRewindWindow() {
    challengeGameManager->rewindInProgress = false;
    gameUI->showRewind(true);
    if (shot == Shot::atRest) openRewindWindow();
}

void ChallengeTableDriver::dropShot() {
    // Also kills the countdown, so no old timer can act on a later shot.
    shot = Shot::none;
    rewindDelayTween.kill();
    gameUI->showRewind(false);
}

Promise<> ChallengeTableDriver::restartChallenge() {
    dropShot();
    gameUI->showUIForStartOfPlay();
    return challengeGameManager->restartChallenge();
}
