#include "game/features/campaign/driver/ChallengeTableDriver.h"

#include "engine/types/TypeDescription.h"
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/ui/framework/UIManager.h"

using Driver = ChallengeTableDriver;

void Driver::describe(TypeDescription<Driver>& type) {
    type.name("ChallengeTableDriver")
        .base<SoloGameModeDriver>()
        .field("gameUI", &Driver::gameUI, required)
        .operation("onRewind", &Driver::onRewind);
}

SoloGameUIController& Driver::hud() const { return *gameUI; }
ChallengeContext& Driver::context() const { return challengeGameManager->context(); }
int Driver::calculateStarsEarned() const { return starsOf(ChallengeGameLogic::gameState()->challengeOverReason()); }

bool Driver::pauseClock() {
    const bool wasRunning = context().isTimeRunning();
    context().updateElapsedTime();
    context().pauseElapsedTime();
    return wasRunning;
}

void Driver::onStartShot(const Player&) {
    shot = Shot::rolling;
    gameUI->onStartShot();
    gameUI->showRewind(true);
}

void Driver::onEndShot(const Player&, const MessageInfo*, const Timer&) {
    if (shot != Shot::rolling) return;
    shot = Shot::atRest;
    if (!challengeGameManager->rewindInProgress) openRewindWindow();
}

void Driver::openRewindWindow() {
    pauseClock();
    rewindDelayTween = delayedCall(whileRunning(), REWIND_WINDOW_SECONDS, [this] {
        // Behind a menu nothing goes on.
        if (layerOf(LayerType::Popups).getCurrentView(true)) return openRewindWindow();
        dropShot();
        challengeGameManager->rewindWindowEnded();
    });
}

bool Driver::holdRewindWindow() {
    if (shot == Shot::none || std::exchange(challengeGameManager->rewindInProgress, true)) return false;
    rewindDelayTween.kill();
    gameUI->showRewind(false);
    pauseClock();
    return true;
}

void Driver::rewindLastShot() {
    dropShot();
    challengeGameManager->rewindLastShot().done();
}

// Balls that still roll open the window themselves when they stop.
void Driver::releaseRewindWindow() {
    challengeGameManager->rewindInProgress = false;
    gameUI->showRewind(true);
    if (shot == Shot::atRest) openRewindWindow();
}

void Driver::dropShot() {
    shot = Shot::none;
    rewindDelayTween.kill();
    gameUI->showRewind(false);
}

Promise<> Driver::restartChallenge() {
    dropShot();
    gameUI->showUIForStartOfPlay();
    return challengeGameManager->restartChallenge();
}
