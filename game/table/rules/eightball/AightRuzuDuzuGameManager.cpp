/*
 * Answers the eight-ball questions that come up around a pot: which ball returns to the table,
 * whether praise is due and how the crowd reacts. It keeps no data of its own and reads the shared
 * game state and the shooter. The shooter must be an AightRuzuDuzuPlayer, since the reference
 * casts throw std::bad_cast on another type.
 */
#include "game/table/rules/eightball/AightRuzuDuzuGameManager.h"

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/physics/AightRuzuDuzuBallsSortingManager.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "game/table/shot/ShotController.h"

bool AightRuzuDuzuGameManager::shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const {
    // Old entries must go first, because the result is read from whether the vector is empty.
    spottedBallsInfo.clear();
    const auto state = AightRuzuDuzuGameLogic::gameState();
    // Stays true until the state's onRepositioningPocketedBall clears blackBallInPocket, so asking
    // twice before that reports the black twice.
    if (state->blackBallInPocket && !state->gameIsComplete) {
        spottedBallsInfo.push_back({poolEngineManager->getBallById(RuzuDuzuGameLogic::blackBallId),
                                    AightRuzuDuzuBallsSortingManager::AIGHT_BALL_POS});
    }
    return !spottedBallsInfo.empty();
}

bool AightRuzuDuzuGameManager::canPlayPocketCongratulation(const Player& player, const BallListener& ball) const {
    return SyncH2HGameManager::canPlayPocketCongratulation(player, ball) &&
           AightRuzuDuzuGameLogicProcessor::isValidShotCallOut(*AightRuzuDuzuGameLogic::gameState(),
                                                               dynamic_cast<const AightRuzuDuzuPlayer&>(*player),
                                                               ball.poolBall->id);
}

bool AightRuzuDuzuGameManager::isFinalBall(const Player& player, const BallListener& ball) const {
    // A black potted by a shooter still on his group is not the final ball.
    return RuzuDuzuGameLogic::isBlackBall(ball.poolBall->id) &&
           dynamic_cast<const AightRuzuDuzuPlayer&>(*player).isBlack;
}

void AightRuzuDuzuGameManager::playCrowdReactionOnPocketing(BallListener& ball, PocketListener& pocket,
                                                            const Player& player) {
    const auto& shooter = dynamic_cast<const AightRuzuDuzuPlayer&>(*player);
    EffectsController* const crowd = effects();
    if (!crowd || !shooter.canPlayCrowdReactions()) return;
    // An empty optional differs from every pocket id, so without the first test each uncalled pot
    // would get the bad reaction. Coming before the black's branch, this also keeps a black in the
    // wrong pocket from being cheered.
    if (shooter.calledPocketId && shooter.calledPocketId != pocket.id) {
        crowd->playBadCrowdReaction();
    } else if (shooter.isBlack && AightRuzuDuzuGameLogic::gameState()->blackBallInPocket) {
        crowd->playGreatCrowdReaction();
    } else {
        SyncH2HGameManager::playCrowdReactionOnPocketing(ball, pocket, player);
    }
}
