/*
 * Passes the table's events in a fast break to the player they belong to and reports the penalties
 * that come back to the driver. The player works out the penalties; the judge decides at the end
 * of a shot or of a turn's time whether the game is over. Both players have their own progress, so
 * each call names its player, and the opponent is looked up only for judging and chat. The logic
 * itself keeps the shared game state and the local player's run of pots.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogic.h"

#include <algorithm>

#include "game/table/driver/ITavrixAsyncH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/scoring/ShotEvents.h"

namespace {
// Can be null, so callers test it before use.
ITavrixAsyncH2HDriver* driver() { return PoolEngineManager::tavGameModeDriver<ITavrixAsyncH2HDriver>(); }
}  // namespace

SimultaneousH2HGameLogic::SimultaneousH2HGameLogic(std::shared_ptr<GameLayout> gameLayout)
    : gameState(std::make_shared<SimultaneousH2HGameState>()) {
    gameState->gameLayout = std::move(gameLayout);
}

// Takes the two players from this device's view: the local one's opponent is otherPlayer(), and
// anyone else's is mainPlayer().
SimultaneousH2HGameLogic::Player& SimultaneousH2HGameLogic::opponentOf(const RuzuDuzuPlayer& player) {
    return player.isLocalPlayer() ? *Player::otherPlayer() : *Player::mainPlayer();
}

void SimultaneousH2HGameLogic::notify(const std::optional<Penalty>& penalty, const Player& player) {
    // The last shot result is dereferenced only when there is a penalty, so a player without a
    // result yet passes through here unharmed as long as he got none.
    if (penalty && driver()) driver()->onAddingPenalty(*penalty, *player.lastShotResult());
}

void SimultaneousH2HGameLogic::onStartTime(GameState& state, RuzuDuzuPlayer& player) {
    state.onStartTurn(player);
    dynamic_cast<Player&>(player).onStartTurn();
}
void SimultaneousH2HGameLogic::OnEndTime(GameState&, RuzuDuzuPlayer& who) {
    auto& player = dynamic_cast<Player&>(who);
    // The player's penalty is settled before the judge compares the two, and the driver hears of
    // it last, when gameIsComplete is already up to date.
    const auto penalty = player.onEndTurnTime();
    gameState->gameIsComplete = judge.checkAndSetWinnerInfo(*gameState, player, opponentOf(player));
    notify(penalty, player);
}

void SimultaneousH2HGameLogic::onStartShot(Player& player) { notify(player.onStartShot(), player); }
void SimultaneousH2HGameLogic::onBallMove(Player& player, const BallListener& ball) {
    // Distance to the target matters in the tie-break alone; otherwise each ball movement ends
    // here.
    if (!gameState->inTieBreak()) return;
    player.updateDistanceToTieBreakTarget(ball.poolBall->position());
    if (driver()) driver()->onUpdatingTieBreakState(player);
}
void SimultaneousH2HGameLogic::onBallHitBall(Player& player, const BallListener& ball, const BallListener& hitBall) {
    notify(player.onBallHitBall(PlayedBall::onTable(ball), PlayedBall::onTable(hitBall)), player);
}
void SimultaneousH2HGameLogic::onBallHitRail(Player& player, const BallListener& ball, int railId) {
    player.onBallHitRail(ball.body(), railId);
}
std::optional<SimultaneousH2HGameLogic::Penalty> SimultaneousH2HGameLogic::onBallInPocket(
    Player& player, const BallListener& ball, const PocketListener& pocket) {
    const auto penalty = player.onPocketingBall(PlayedBall::onTable(ball), pocket.id);
    notify(penalty, player);
    // The penalty is also returned, so the caller can act on it; empty means that the pot cost
    // nothing.
    return penalty;
}
void SimultaneousH2HGameLogic::onBallJumpOutOfTable(Player& player, const BallListener& ball) {
    notify(player.onBallJumpOutOfTable(ball.poolBall->id), player);
}
void SimultaneousH2HGameLogic::onEndShot(Player& player) {
    // Judging comes before the chat, which looks at whether the opponent has finished.
    judge.onEndShot(*gameState, player, opponentOf(player), player.getBallsMechanicalData());
    if (player.isLocalPlayer()) letBotComment(player);
}

// A computer opponent that has finished watches.
void SimultaneousH2HGameLogic::letBotComment(const Player& player) {
    // The cast gives null for events other than pots, which drops them; a potted cue ball doesn't
    // count either.
    const auto pots = std::ranges::count_if(player.ballCollisionEventRecorder->collisionEvents, [](const auto& event) {
        return dynamic_cast<const BallCollisionEventRecorder::BallHitPocketEvent*>(event.get()) &&
               !event->ball.isCueBall();
    });
    // Pots add up over shots: 1 and then 2 make 3, and a shot without a pot sets the run back to
    // 0. This stands before the early return so that the run is already right when the bot
    // finishes.
    ballsSunkInARow = pots ? ballsSunkInARow + static_cast<int>(pots) : 0;
    const Player& opponent = opponentOf(player);
    if (!opponent.isFinished || !opponent.isBot()) return;
    if (ballsSunkInARow >= 2) {
        aiChatController.attemptAnyMessage(
            std::vector<std::string>{AIChatController::niceRunIdentifier, AIChatController::wowIdentifier}, 25);
    } else {
        aiChatController.attemptAnyMessage(
            std::vector<std::string>{AIChatController::oopsIdentifier, AIChatController::laughEmojiId}, 1);
    }
}
