/*
 * Runs the live challenge: it hands the physics callbacks to the processor, which judges them on
 * the shared state, and then turns the outcome into messages, effects and screen updates. A shot
 * goes from OnStartShot() through hits and pots to rewindWindowEnded(), which judges its end, or
 * to rewindLastShot(), which takes it back. Meanwhile a periodic ping drives the clock, which may
 * end the challenge between shots. shotInProgress and gameIsComplete keep these paths from ending
 * it out of turn.
 */
#include "game/table/rules/challenge/ChallengeGameManager.h"

#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/modes/IChallengeGameUI.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/scoring/BallRoles.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/shot/ShotController.h"

using State = CampaignChallengeGameState;

namespace {

// Fetched anew at each use, because start() replaces the object and a kept pointer would go on
// showing the old challenge.
std::shared_ptr<State> state() { return ChallengeGameLogic::gameState(); }

struct Message {
    const char* key;  // none: nothing is shown
    bool isNegative = true;
    // Left out, it repeats the message key; scratches and fouls give a sentence of their own.
    const char* explanation = key;  // for the results
};
Message messageOf(const State& state) {
    using enum ChallengeOverReason;
    switch (state.challengeOverReason()) {
        case won1Star:
        case won2Star:
        case won3Star:
            return {"tableCleared-imperative", false};
        case lostDueToScratch:
            // The cue ball and the black ball share this reason, so the flag decides which
            // sentence the results show.
            return {"scratched-imperative", true, state.blackBallInPocket ? "youPocketed8Ball" : "youScratched"};
        case lostDueToFoul:
            return {"foul-imperative", true, "youTouchedWrongBall"};
        case lostDueToWrongOrder:
            return {"orderViolation-imperative"};
        case lostDueToWrongPocket:
            return {"wrong-pocket-imperative"};
        case lostDueToTimeExceeded:
            return {"outOfTime-imperative"};
        case lostDueToNoShotsRemaining:
            return {"outOfShots-imperative"};
        case lostDueToFailedMinimumRequirements:
            return {"noStar-imperative"};
        case notOver:
            // The null key makes showChallengeOverMessage() return without touching the screen or
            // the verdict.
            return {nullptr};
    }
    throw Exception("challengeOverReason is out of range");
}

}  // namespace

ChallengeGameLogic& ChallengeGameManager::challengeLogic() const {
    // A gameLogic of another type makes the cast throw instead of giving a wrong reference.
    return dynamic_cast<ChallengeGameLogic&>(*gameLogic);
}
ChallengeContext& ChallengeGameManager::context() const { return state()->challengeContext; }
std::shared_ptr<GameState> ChallengeGameManager::currentGameState() const { return state(); }
PoolBall* ChallengeGameManager::getBallToAimAt() const { return challengeLogic().getNextBallToAimAt(); }

// ---- the challenge ----

Promise<> ChallengeGameManager::startChallenge(const CampaignActiveChallenge::ProgressData* saved) {
    // start() takes the list by reference, so a fresh challenge needs an empty one that outlives
    // the call.
    static const std::vector<BallMechanicalData> none;
    gameIsComplete = shotInProgress = rewindInProgress = false;
    listenToBalls();
    // A restart comes through here with the subscription still in place. Removing it first keeps
    // the clock from being driven twice.
    EventHub::instance()->unsubscribe<PeriodicPingEvent>(*this);
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const PeriodicPingEvent&) { updateClock(); });
    getShotController()->reset();
    replayManager.reset();
    // Has to run before the screen is filled below, because the calls there read the new context
    // and the ordered ball lists.
    challengeLogic().start(PoolBalls(), saved ? &saved->context : nullptr, saved ? saved->ballMechStates : none,
                           areRacked(PoolBalls()));

    updateGameUI();
    showMessage("goodLuck-imperative", false, 1);
    // The format is chosen once from the time at the start: 60 remaining gives minutes, 59 gives
    // seconds.
    if (context().timeRemaining() > 59)
        gameUI->useMinutesTimerFormatter();
    else
        gameUI->useSecondsTimerFormatter();
    gameUI->initBallReturn(context().pocketedTargetBallIds());
    gameUI->setOrderedTargetBalls(challengeLogic().orderedTargetBalls);
    giveTurnToPlayer();
    setActiveBalls(challengeLogic().orderedTargetBalls);
    startNextShot(*gameUI, false);
    poolEngineManager->initializePocketCongratulateTexts();
    return poolEngineManager->setRelaventCamera();
}

Promise<> ChallengeGameManager::restartChallenge() {
    // The new start waits for the balls to be back, since startChallenge() looks at how they lie
    // to tell whether there is a break.
    return poolEngineManager->resetBalls().then(*this, [this] {
        gameUI->resetAfterRewind();
        return startChallenge();
    });
}

void ChallengeGameManager::challengeComplete() {
    CallOnGameComplete();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}
void ChallengeGameManager::stopGame() {
    SoloGameManager::stopGame();
    gameIsComplete = true;
    stopListeningToBalls();
    // OnDisable() leads here too, at a time when the hub may be gone already; asking for its
    // instance is avoided then.
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe<PeriodicPingEvent>(*this);
}
void ChallengeGameManager::OnDisable() {
    stopGame();
    SoloGameManager::OnDisable();
}

void ChallengeGameManager::updateClock() {
    context().updateElapsedTime();
    // A shot on its way may still win.
    if (!state()->isOver() && context().isTimeExpired() && !shotInProgress) {
        // Running out of time isn't always a loss: stars that are already earned can turn it into
        // a win here.
        challengeLogic().challengeGameLogicProcessor.evaluateChallengeOver(*state());
        showChallengeOverMessage();
        // Also drops the ping subscription, so the clock doesn't come back to a challenge that has
        // ended.
        stopGame();
        challengeComplete();
    }
    updateGameUI();
}

// ---- shots ----

void ChallengeGameManager::OnStartShot(const Player& player) {
    // From here on the clock can't end the challenge, until the rewind window has closed or the
    // shot is taken back.
    shotInProgress = true;
    SoloGameManager::OnStartShot(player);
    challengeLogic().challengeGameLogicProcessor.onStartShot(*state());
}

void ChallengeGameManager::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
    // Taken before the hit is judged. The message then appears for the hit that decides the
    // challenge and not again for those that follow while the balls roll on.
    const bool wasOver = state()->isOver();
    challengeLogic().challengeGameLogicProcessor.onBallHitBall(*state(), PlayedBall::onTable(ball),
                                                               PlayedBall::onTable(hitBall));
    if (!wasOver) onChallengeDecided();
    playDeadBallEffectIfNecessary(*ball.poolBall, *hitBall.poolBall, contactPoint);
}

void ChallengeGameManager::onBallHitRail(BallListener& ball, int railId) {
    challengeLogic().challengeGameLogicProcessor.onBallHitRail(*state(), ball.body(), railId);
}

void ChallengeGameManager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    const bool wasOver = state()->isOver();
    // The pointer from aimStateBeforeShot() lives until the call returns, which is as long as the
    // processor uses it. It may be null.
    challengeLogic().challengeGameLogicProcessor.onBallInPocket(*state(), PlayedBall::onTable(ball), pocket.id,
                                                                getShotController()->aimStateBeforeShot().get());
    const BallCollisionEventRecorder& shot = *state()->ballCollisionEventRecorder();
    if (!wasOver) {
        if (EffectsController* const crowd = effects()) crowd->playCrowdReaction(ball, pocket.id, shot);
        onChallengeDecided();
        // After a scratch the active balls stay as they were, and the cue ball isn't reported as
        // sunk.
        if (!state()->cueBallInPocket()) {
            setActiveBalls(challengeLogic().orderedTargetBalls);
            if (!PoolBall::isNothingBall(ball.poolBall.get()))
                poolEngineManager->onBallSunk(*ball.poolBall, RuzuDuzuPlayer::currentPlayer());
        }
    }
    // Asks the state as judged above, so a pot that lost the challenge gets no praise.
    if (ChallengeGameLogicProcessor::isValidShotCallOut(*state())) praisePot(ball, pocket, shot);
}

void ChallengeGameManager::onChallengeDecided() {
    if (!state()->isOver()) return;
    showChallengeOverMessage();
    // Just marks the decision. The game ends when the rewind window closes, and rewindLastShot()
    // can still clear the flag.
    gameIsComplete = true;
}

void ChallengeGameManager::rewindWindowEnded() {
    shotInProgress = false;
    // Decided while the balls rolled, with reason and message already set, so the end of the shot
    // isn't judged again.
    if (gameIsComplete) return PoolEngineManager::tavrixDriver()->gameIsOver();
    challengeLogic().challengeGameLogicProcessor.onEndShot(*state());
    if (state()->isOver()) {
        showChallengeOverMessage();
        return challengeComplete();
    }
    CallOnEndShot(RuzuDuzuPlayer::mainPlayer());
    startNextShot(*gameUI, true);
    // Time goes on after the next shot has been set up.
    context().resumeElapsedTime();
}

Promise<> ChallengeGameManager::rewindLastShot() {
    // Held until the next shot is ready, since putting the balls back must not pass for the end of
    // a shot.
    rewindInProgress = true;
    gameIsComplete = shotInProgress = false;
    gameUI->resetAfterRewind();
    poolEngineManager->resetBallsToLastState();
    context().rewindToLastShot();
    state()->resetState();
    setActiveBalls(challengeLogic().orderedTargetBalls);
    showMessage("rewind-imperative", false);
    startNextShot(*gameUI, true);
    // Read after rewindToLastShot(), so the ball return shows what was down before the shot that
    // was taken back.
    gameUI->initBallReturn(context().pocketedTargetBallIds());
    rewindInProgress = false;
    return Promise<>::resolved();
}

// ---- the screen ----

void ChallengeGameManager::showMessage(const std::string& key, bool isNegative, float delay) {
    MessageInfo message{LocManager::instance()->translate("gameplay", key), isNegative};
    message.delay = delay;
    gameUI->setGameMessage(message);
}
void ChallengeGameManager::showChallengeOverMessage() {
    const Message message = messageOf(*state());
    if (!message.key) return;
    showMessage(message.key, message.isNegative);
    verdict = localized(std::string("gameplay.") + message.explanation);
}

void ChallengeGameManager::updateGameUI() {
    const CampaignChallengeConfig::Rules& rules = context().challengeRules;
    const std::string shots = std::to_string(context().shotsTaken());
    // With a limit of 10 the third shot reads "3/10", without one just "3".
    gameUI->setNumShots(rules.hasShotLimit() ? shots + "/" + std::to_string(rules.maxShots) : shots);
    if (rules.isTimedEvent()) gameUI->setTimer(context());
}
