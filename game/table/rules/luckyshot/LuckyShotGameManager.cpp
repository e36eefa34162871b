/*
 * Runs the single shot from the first turn to the end of the game. The shared state from
 * LuckyShotGameLogic decides hit or miss and records that the game is complete, which in turn
 * keeps playNextShot from aiming again until reset() is called.
 */
#include "game/table/rules/luckyshot/LuckyShotGameManager.h"

#include "game/core/text/LocManager.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/luckyshot/LuckyShotGameLogic.h"

void LuckyShotGameManager::start() {
    listenToBalls();
    giveTurnToPlayer();
}
void LuckyShotGameManager::reset() { LuckyShotGameLogic::gameState()->reset(); }
std::shared_ptr<GameState> LuckyShotGameManager::currentGameState() const { return LuckyShotGameLogic::gameState(); }

// The cue begins at the golden ball.
PoolBall* LuckyShotGameManager::getBallToAimAt() const {
    // Index 0 is the cue ball and index 1 the target; with fewer than two balls there is nothing
    // to aim at.
    return PoolBalls().size() < 2 ? nullptr : PoolBalls()[1].get();
}

void LuckyShotGameManager::playNextShot(std::shared_ptr<GameTimer> timer) {
    SoloGameManager::playNextShot(std::move(timer));
    if (PoolBall* const target = getBallToAimAt(); target && !currentGameState()->gameIsComplete)
        RuzuDuzuPlayer::mainPlayer()->aimAtBall(*target);
}

// The message passed in is ignored, as the text depends on the ring reached. The state is updated
// before the base class runs, so gameIsComplete is already true there.
void LuckyShotGameManager::OnEndShot(const Player& player, const MessageInfo* /*messageInfo*/) {
    const auto* const table = dynamic_cast<const LuckyShotPoolEngineManagerAdapter*>(poolEngineManager.get());
    // Unlike getBallToAimAt, at(1) throws when the target ball is missing, so both balls must
    // still be in the list, even if pocketed.
    const PoolBall& targetBall = *PoolBalls().at(1);
    const bool isHit =
        LuckyShotGameLogic::gameState()
            ->onEndShot(targetBall.getBallMechanicalData(), table ? table->targetRingController.get() : nullptr)
            .ringIndexReached.has_value();
    const MessageInfo message{LocManager::instance()->translate("gameplay", isHit ? "luckyShotHit" : "luckyShotMissed"),
                              !isHit};
    SoloGameManager::OnEndShot(player, &message);
    stopGame();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}
