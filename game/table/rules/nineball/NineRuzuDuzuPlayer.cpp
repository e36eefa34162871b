/*
 * Answers nine-ball's questions about a player. Which ball may be hit and which are active comes
 * from the current game's shared state, so both players get the same answer; the player's own
 * addition is the count of fouls in a row. shouldCallShot is the exception, as it works on the
 * state it is given.
 */
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"

#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

void NineRuzuDuzuPlayer::describe(TypeDescription<NineRuzuDuzuPlayer>& type) {
    type.base<SyncH2HPoolPlayer>()
        .variantOf<RuzuDuzuPlayer>("NineRuzuDuzuPlayer")
        .field("consecutiveFouls", &NineRuzuDuzuPlayer::consecutiveFouls);
}

NineRuzuDuzuPlayer::NineRuzuDuzuPlayer(const NineRuzuDuzuPlayer& other)
    : SyncH2HPoolPlayer(other), consecutiveFouls(other.consecutiveFouls) {}
RuzuDuzuPlayer::Ptr NineRuzuDuzuPlayer::clone() const { return std::make_shared<NineRuzuDuzuPlayer>(*this); }
void NineRuzuDuzuPlayer::copy(const RuzuDuzuPlayer& other, bool fullCopy) {
    SyncH2HPoolPlayer::copy(other, fullCopy);
    const auto& player = dynamic_cast<const NineRuzuDuzuPlayer&>(other);
    // These fields are copied whatever fullCopy says; the flag only reaches the base class.
    userId = player.userId;
    shotNumber = player.shotNumber;
    consecutiveFouls = player.consecutiveFouls;
}

bool NineRuzuDuzuPlayer::isHittingCorrectBall(int ballId) const {
    return NineBallGameLogic::gameState()->isNextLegalBallToHitFirst(ballId);
}
bool NineRuzuDuzuPlayer::isHittingCorrectBall(const BallListener& ball) const {
    return isHittingCorrectBall(ball.poolBall->id);
}
bool NineRuzuDuzuPlayer::isHittingCorrectBall(const BallListener& targetBall, const BallListener& /*comboBall*/) const {
    return isHittingCorrectBall(targetBall);
}
// Tells about the shot as a whole, so the ball passed in makes no difference.
bool NineRuzuDuzuPlayer::wasHittingCorrectBall(const BallListener& /*ball*/) const {
    return NineBallGameLogic::gameState()->cueBallHasHitRightBall;
}
bool NineRuzuDuzuPlayer::shouldCallShot(const Rules& rules, const SyncH2HRuzuDuzuGameState& state) const {
    // Nothing is called on the break, even when all shots must be called.
    if (state.inBreak()) return false;
    return rules.callAllShots || (rules.call9Ball && dynamic_cast<const NineRuzuDuzuGameState&>(state).isOn9Ball());
}
// Always returns a list, in ascending order and possibly empty, never a missing value.
std::optional<std::vector<int>> NineRuzuDuzuPlayer::GetActiveBallsIds() const {
    const std::set<int>& balls = NineBallGameLogic::gameState()->remainingBalls;
    return std::vector(balls.begin(), balls.end());
}
