/*
 * Leads an online match by passing physics events to the game logic and its verdicts on to
 * players, display and driver. A shot starts with OnStartShot, which clears the last shot's
 * results, goes on through the ball events, and ends in OnEndShot, which either finishes the match
 * or reports the end of the shot. Turns change by the state's needToChangeTurn, and playNextShot
 * sets the table up before time starts. The logic, the state and the static turn data of the
 * players are shared, so the state is updated before anyone is told to read it.
 */
#include "game/table/rules/online/SyncH2HGameManager.h"

#include <algorithm>

#include "engine/base/Cancellation.h"
#include "engine/base/Random.h"
#include "game/core/text/LocManager.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/ShotController.h"

using State = SyncH2HRuzuDuzuGameState;

std::string SyncH2HGameManager::wordsFor(const std::string& key) {
    // Keys that speak of "you" or the opponent come from another table when two people share one
    // device. A key such as "weakBreak" is taken from "gameplay" in both cases.
    const bool namesPlayer = key.starts_with("you") || key.starts_with("opponent");
    return LocManager::instance()->translate(namesPlayer && RuzuDuzuGameLogic::inHotSeat() ? "hotSeat" : "gameplay",
                                             key);
}

// ---- the match ----

SyncH2HRuzuDuzuGameLogic& SyncH2HGameManager::syncH2HGameLogic() const {
    // The cast throws std::bad_cast if the logic isn't of the synchronized kind, so this manager
    // can't be used with another.
    return dynamic_cast<SyncH2HRuzuDuzuGameLogic&>(*gameLogic);
}
std::shared_ptr<State> SyncH2HGameManager::syncH2HGameState() const {
    return syncH2HGameLogic().syncH2HRuzuDuzuGameState();
}
std::shared_ptr<GameState> SyncH2HGameManager::currentGameState() const { return syncH2HGameState(); }

void SyncH2HGameManager::start() {
    attachEventListeners();
    poolEngineManager->initializePocketCongratulateTexts();
    poolEngineManager->initializePocketTextEffects();
}
void SyncH2HGameManager::attachEventListeners() {
    PhysicsManager& physics = *physicsManager;
    // The ball takes its new state before the logic hears of the hit; the rail and pocket events
    // keep the same order.
    listen(physics.OnBallHitBall, [this](BallListener& ball, BallListener& hitBall, Vec3) {
        ball.poolBall->OnState(BallState::HitBall);
        syncH2HGameLogic().onBallHitBall(ball.body(), hitBall.body());
    });
    listen(physics.OnBallHitRail, [this](BallListener& ball, int railId) {
        ball.poolBall->OnState(BallState::HitBoard);
        syncH2HGameLogic().OnBallHitBoard(ball.body(), railId);
    });
    listen(physics.OnBallHitPocket,
           [this](BallListener& ball, PocketListener& pocket) { onBallHitPocket(ball, pocket); });
    listen(physics.onBallJumpOutOfTable,
           [this](BallListener& ball) { syncH2HGameLogic().onBallJumpOutOfTable(ball.poolBall->id); });
    listen(physics.onBallStopDrag, [](BallListener&) {
        if (auto* driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>()) driver->onStoppingBallDrag();
    });
    RuzuDuzuPlayer::OnTurnChanged().add(*this, [this] {
        // Both players are told at each change, so the one who was active is switched off as the
        // other is switched on.
        for (const Player& player : RuzuDuzuPlayer::players())
            CallOnSetActivePlayer(player, player->playerId == RuzuDuzuPlayer::turnId());
    });
}

// Copies into the existing object instead of replacing it, so those who hold the shared state see
// the new values.
void SyncH2HGameManager::updateGameState(const State& newGameState) { syncH2HGameState()->copy(newGameState); }
void SyncH2HGameManager::updatePlayersState(const std::vector<std::shared_ptr<SyncH2HPoolPlayer>>& players) {
    for (const auto& player : players) {
        // Players are matched by userId, and one who isn't known here is skipped. They too are
        // updated in place.
        if (const auto here = SyncH2HPoolPlayer::getPlayer(player->userId)) here->copy(*player, true);
    }
    callOnUpdatingActiveBallsIds();
}
void SyncH2HGameManager::setBallInHand(bool cueBallInHand) { syncH2HGameState()->cueBallInHand = cueBallInHand; }
void SyncH2HGameManager::callOnUpdatingActiveBallsIds() {
    for (const Player& player : RuzuDuzuPlayer::players()) CallOnSetActiveBallsIds(player);
}

// ---- turns ----

void SyncH2HGameManager::initTurns(std::optional<int> turnId) {
    // Only a missing turnId leads to a random draw; 0 is a valid choice, as the test asks whether
    // a value is there, not what it is.
    RuzuDuzuPlayer::SetTurn(turnId ? *turnId : sharedRandom().range(0, 2));
    callOnUpdatingActiveBallsIds();
    hasFirstTurn = true;
}
// Only acts on the flag and doesn't clear it. The run of pots ends with the turn, so a player who
// stays at the table keeps his count.
void SyncH2HGameManager::changeTurnsifRequired() {
    if (!currentGameState()->needToChangeTurn) return;
    RuzuDuzuPlayer::ChangeTurn();
    ballsSunkInARow = 0;
}
// Looks ahead, so it is right only between the end of a shot and the change of turn. Asked after
// the change with the flag still set, it would name the wrong player.
bool SyncH2HGameManager::isNextShotBy(const RuzuDuzuPlayer& player) const {
    const bool isCurrent = RuzuDuzuPlayer::currentPlayer().get() == &player;
    return currentGameState()->needToChangeTurn ? !isCurrent : isCurrent;
}

void SyncH2HGameManager::playNextShot(std::shared_ptr<GameTimer> timer) {
    if (currentGameState()->gameIsComplete) return;
    H2HGameManager::playNextShot(timer);
    RuzuDuzuPlayer::currentPlayer()->timer = timer;
    // Time starts and the driver hears of the turn only once the table is ready, so setting up the
    // balls costs the player no time.
    prepareForNextShot().done(*this, [this, timer] {
        CallOnStartTime(RuzuDuzuPlayer::currentPlayer(), true);
        PoolEngineManager::tavrixDriver()->onBeginTurn(timer);
    });
}
Promise<> SyncH2HGameManager::prepareForNextShot() {
    // An already resolved promise lets the turn begin by the same path when there is nothing to
    // set up.
    if (!syncH2HGameState()->resetTable) return Promise<>::resolved();
    return poolEngineManager->resetBalls().then(*this, [this] {
        const auto state = syncH2HGameState();
        // Walks a copy of the ids, because repositioning updates the state that owns the list. The
        // flag is cleared last, when the balls are back in play.
        for (const int ballId : std::vector(state->pocketedBallIds)) onRepositioningPocketedBall(ballId);
        state->resetTable = false;
    });
}
Vec3 SyncH2HGameManager::getDefaultAimDirection() const {
    const auto shot = RuzuDuzuPlayer::currentPlayer()->defaultAimShot();
    // Without a suggested shot the aim is along the x axis.
    return shot ? shot->shotDirection() : Vec3{1, 0, 0};
}
void SyncH2HGameManager::onRepositioningPocketedBall(int ballId) {
    // The state goes first: nine-ball reads a player's active balls from it, so the update at the
    // end would otherwise miss the returned ball.
    syncH2HGameState()->onRepositioningPocketedBall(ballId);
    for (const Player& player : RuzuDuzuPlayer::players()) player->onRepositioningPocketedBall(ballId);
    if (auto* driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>())
        driver->onRepositioningPocketedBall(ballId);
    callOnUpdatingActiveBallsIds();
}

// ---- their time ----

void SyncH2HGameManager::endTimer(const Player& player) {
    // A timer is handled once. It is remembered before the wait in onTimeout begins, so further
    // calls for the same timer do nothing, while a new turn's timer passes.
    if (!timer()->autoEndTimer || timer() == expiredTimer) return;
    expiredTimer = timer();
    onTimeout(player).forget();
}
// Takes the player by value, because a coroutine can outlive the caller's reference while it
// waits.
Task<> SyncH2HGameManager::onTimeout(Player player) {
    const auto search = player->isBot() && player->timer ? player->timer->calcQuery : nullptr;
    if (search && !co_await CalcQuery::letsTimeRunOut(search)) co_return;  // its shot ends the turn
    // Checked after the wait, as the manager may have ended in the meantime.
    if (isAlive()) callOnEndTimer(false);
}
void SyncH2HGameManager::callOnEndTimer(bool forceEndTime) {
    // Calls the base class's version on purpose: the override here would stop at once, since the
    // timer is already stored as expired. While calculateTime is off, only a forced end gets
    // through.
    if (calculateTime || forceEndTime) H2HGameManager::endTimer(RuzuDuzuPlayer::currentPlayer());
}

// ---- shots ----

void SyncH2HGameManager::setReportedShot(const H2HSimResults& judged) {
    // Has to come after OnStartShot, which clears both values. Until a result is reported, no pot
    // earns points and none counts as the winning one.
    ballsThatEarn = judged.countedBalls;
    hasWonWithShot = judged.shotResults == H2HShotResult::WIN_GAME;
}

void SyncH2HGameManager::OnStartShot(const Player& player) {
    ballsThatEarn.clear();
    hasWonWithShot = false;
    H2HGameManager::OnStartShot(player);
    syncH2HGameLogic().onStartShot();
}

void SyncH2HGameManager::OnEndShot(const Player& player, const MessageInfo* /*messageInfo*/) {
    // A match that was forfeited during the shot is already over, so the late end of the shot must
    // not be judged or announced again.
    if (currentGameState()->gameIsComplete) return;
    const ShotVerdict verdict = syncH2HGameLogic().OnEndShot();
    if (verdict.activeBallsChanged) callOnUpdatingActiveBallsIds();
    // The flag passed on is true when the shooter isn't the local player, which means the bot
    // comments on its own shot.
    if (verdict.mayAmuseBot) letBotCommentFoul(!player->isLocalPlayer()).forget();

    MessageInfo message;
    message.isNegative = verdict.message.isNegative;
    const bool hasMessage = !verdict.message.key.empty();
    if (hasMessage) message.message = wordsFor(verdict.message.key);

    // Read after the logic's OnEndShot, which may just have ended the game.
    const bool isOver = currentGameState()->gameIsComplete;
    if (isOver) {
        stopGame();
    } else {
        CallOnEndShot(player);
    }
    // The base gets the message built from the verdict, not the one passed in, or null when there
    // is nothing to say. It points to a local, so it is valid only during the call.
    H2HGameManager::OnEndShot(player, hasMessage ? &message : nullptr);
    if (isOver) {
        // The winner is already set by the logic at this point, which the audio needs to pick the
        // right sound.
        playMatchEndAudio();
        PoolEngineManager::tavrixDriver()->gameIsOver();
    }
}

void SyncH2HGameManager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    // The player is fetched once and used for the whole pot.
    const Player player = RuzuDuzuPlayer::currentPlayer();
    ball.poolBall->OnState(BallState::EnterInPocket);
    const bool activeBallsChanged = syncH2HGameLogic().OnBallInPocket(ball.body(), pocket.id);
    playCrowdReactionOnPocketing(ball, pocket, player);
    if (ball.poolBall->isCueBall()) {
        ballsSunkInARow = 0;
    } else {
        poolEngineManager->onBallSunk(*ball.poolBall, player);
        // Only the local player's pots count, and the cue ball ends the run. This must happen
        // before praisePot, which reads the count.
        if (player->isLocalPlayer()) ++ballsSunkInARow;
    }
    if (activeBallsChanged) callOnUpdatingActiveBallsIds();
    praisePot(ball, pocket);
}

void SyncH2HGameManager::praisePot(BallListener& ball, PocketListener& pocket) {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    const auto kind = RuzuDuzuGameLogicProcessor::kindOfPot(
        currentGameState()->ballCollisionEventRecorder()->getFilteredEvents(), {ball.poolBall->id, pocket.id});
    const bool isSpecial = kind != PocketCongratulateType::NONE;
    if (!ball.poolBall->isCueBall() && canPlayPocketCongratulation(player, ball)) {
        // Points depend on the reported result: a ball that isn't among ballsThatEarn can still be
        // praised, but brings nothing.
        playPocketText(pocket, kind, std::ranges::count(ballsThatEarn, ball.poolBall->id) > 0);
        // Follows the pot's own text and needs both the reported win and the final ball, so other
        // balls dropping in the same shot don't trigger it.
        if (hasWonWithShot && isFinalBall(player, ball)) playEightBallText(pocket);
    }
    // From here on it is only about chat, which a bot's own pots don't set off.
    if (player->isBot()) return;
    if (isSpecial) {
        aiChatController.attemptAnyMessage(
            std::vector<std::string>{AIChatController::coolEmojiId, AIChatController::greatShotIdentifier}, 25);
    } else if (ballsSunkInARow >= 4) {
        // The count already includes this ball, so three earlier pots in a row and this one reach
        // the 4. A special pot takes the branch above instead, however long the run.
        aiChatController.attemptAnyMessage(
            std::vector<std::string>{AIChatController::niceRunIdentifier, AIChatController::wowIdentifier}, 25);
    }
}
bool SyncH2HGameManager::canPlayPocketCongratulation(const Player& player, const BallListener& /*ball*/) const {
    // A missing player gives false, and so does one who plays elsewhere, so his pots show neither
    // points nor praise here.
    return player && isAtThisDevice(*player);
}
void SyncH2HGameManager::playCrowdReactionOnPocketing(BallListener& ball, PocketListener& pocket,
                                                      const Player& player) {
    EffectsController* const crowd = effects();
    // There may be no effects, in which case the pot simply has no crowd reaction.
    if (crowd && player->canPlayCrowdReactions())
        crowd->playCrowdReaction(ball, pocket.id, *currentGameState()->ballCollisionEventRecorder());
}
Task<> SyncH2HGameManager::letBotCommentFoul(bool isItsOwn) {
    // Runs on unscaled time, so a changed game speed doesn't alter the pause, and the token ties
    // the wait to this manager's life.
    co_await seconds(2, TimeKind::unscaled, lifeToken());
    if (isItsOwn) {
        aiChatController.attemptAnyMessage(AIChatController::angryEmojiId, 10);
    } else {
        aiChatController.attemptAnyMessage(
            std::vector<std::string>{AIChatController::oopsIdentifier, AIChatController::laughEmojiId}, 1);
    }
}
