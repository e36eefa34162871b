/*
 * Passes the events of the live table on to the judge, each time with the match's state, the
 * shooter and the opponent. Who shoots is worked out anew for every event from the main player's
 * myTurn, so nothing about the shooter is stored here. The static checks at the end pick the rules
 * of eight-ball or nine-ball by the type of the state they are given.
 */
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"

#include "engine/base/Log.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

SyncH2HRuzuDuzuGameLogic::Player SyncH2HRuzuDuzuGameLogic::getShotPlayer() {
    const auto main = RuzuDuzuPlayer::mainPlayer();
    return main && main->myTurn ? std::dynamic_pointer_cast<SyncH2HPoolPlayer>(main) : SyncH2HPoolPlayer::otherPlayer();
}
SyncH2HRuzuDuzuGameLogic::Player SyncH2HRuzuDuzuGameLogic::getOtherPlayer() {
    const auto main = RuzuDuzuPlayer::mainPlayer();
    return main && main->myTurn ? SyncH2HPoolPlayer::otherPlayer() : std::dynamic_pointer_cast<SyncH2HPoolPlayer>(main);
}
// The references point into the live state and players, so what the judge writes is at once the
// match's own. Both players have to exist by the time a shot is played.
SyncH2HRuzuDuzuGameLogicProcessor::Shot SyncH2HRuzuDuzuGameLogic::currentShot() const {
    return {*syncH2HRuzuDuzuGameState(), *getShotPlayer(), *getOtherPlayer()};
}

void SyncH2HRuzuDuzuGameLogic::onStartTime(GameState& state, RuzuDuzuPlayer& player) {
    state.onStartTurn(player);
    if (auto* const inTurns = dynamic_cast<SyncH2HPoolPlayer*>(&player)) inTurns->onStartTurn();
}
// Works on the match's own state and not on the arguments. The turn is only marked as passing
// here; myTurn is left as it is.
void SyncH2HRuzuDuzuGameLogic::OnEndTime(GameState& /*state*/, RuzuDuzuPlayer& /*player*/) {
    logInfo("OnEndPlayTime");
    const auto state = syncH2HRuzuDuzuGameState();
    state->cueBallInHand = state->needToChangeTurn = true;
}

void SyncH2HRuzuDuzuGameLogic::onStartShot() { syncH2HGameLogicProcessor().onStartShot(currentShot()); }
void SyncH2HRuzuDuzuGameLogic::onBallHitBall(const PoolBallPhysicsBody& ball1, const PoolBallPhysicsBody& ball2) {
    syncH2HGameLogicProcessor().onBallHitBall(currentShot(), ball1, ball2);
}
void SyncH2HRuzuDuzuGameLogic::OnBallHitBoard(const PoolBallPhysicsBody& ball, int railId) {
    syncH2HGameLogicProcessor().onBallHitBoard(currentShot(), ball, railId);
}
bool SyncH2HRuzuDuzuGameLogic::OnBallInPocket(const PoolBallPhysicsBody& ball, int pocketId) {
    return syncH2HGameLogicProcessor().onBallInPocket(currentShot(), ball, pocketId);
}
void SyncH2HRuzuDuzuGameLogic::onBallJumpOutOfTable(int ballId) {
    syncH2HGameLogicProcessor().onBallJumpOutOfTable(currentShot(), ballId);
}
// Without a cue ball object the judge gets a default Vec3 as the end position.
ShotVerdict SyncH2HRuzuDuzuGameLogic::OnEndShot() {
    const PoolBall* const cueBall = getShotPlayer()->cueball();
    return syncH2HGameLogicProcessor().onEndShot(currentShot(), cueBall ? cueBall->position() : Vec3());
}

// A null state fails both casts and so allows any ball. With an eight-ball state the player must
// be an eight-ball player too, or the reference cast throws std::bad_cast.
bool SyncH2HRuzuDuzuGameLogic::canTarget(int ballId, const SyncH2HPoolPlayer& player,
                                         const SyncH2HRuzuDuzuGameState* state) {
    if (const auto* eightBall = dynamic_cast<const AightRuzuDuzuGameState*>(state)) {
        return AightRuzuDuzuGameLogic::canTarget(ballId, dynamic_cast<const AightRuzuDuzuPlayer&>(player), *eightBall);
    }
    const auto* nineBall = dynamic_cast<const NineRuzuDuzuGameState*>(state);
    return !nineBall || NineBallGameLogic::canTarget(ballId, *nineBall);
}
// In nine-ball the potted ball's number doesn't matter, only whether the cue ball met the right
// ball first. Otherwise the potted ball itself must be one that the player may go for.
bool SyncH2HRuzuDuzuGameLogic::isFoul(int pocketedBallId, const SyncH2HPoolPlayer& player,
                                      const SyncH2HRuzuDuzuGameState* state) {
    if (dynamic_cast<const NineRuzuDuzuGameState*>(state)) return state->cueBallHasHitRightBall;
    return canTarget(pocketedBallId, player, state);
}
