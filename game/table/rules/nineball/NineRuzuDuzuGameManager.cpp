/*
 * Turns the ids that the nine-ball state lists for spotting into balls with a place on the table.
 * It only reads the state; an id leaves the list when the ball is reported as repositioned.
 */
#include "game/table/rules/nineball/NineRuzuDuzuGameManager.h"

#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

bool NineRuzuDuzuGameManager::shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const {
    // Entries of an earlier call are dropped, so the result speaks of this call alone. Each listed
    // ball gets the 9's default position, not just the 9.
    spottedBallsInfo.clear();
    const auto* const table = dynamic_cast<const NineRuzuDuzuEngineManagerAdapter*>(poolEngineManager.get());
    for (const int ballId : NineBallGameLogic::gameState()->spottedBallIds)
        if (PoolBall* const ball = poolEngineManager->getBallById(ballId))  // the other machine named it
            spottedBallsInfo.push_back({ball, table->default9BallPosition});
    return !spottedBallsInfo.empty();
}
