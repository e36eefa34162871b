#include "game/table/rules/nineball/NineRuzuDuzuGameManager.h"

#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"

bool NineRuzuDuzuGameManager::shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const {
    spottedBallsInfo.clear();
    const auto* const table = dynamic_cast<const NineRuzuDuzuEngineManagerAdapter*>(poolEngineManager.get());
    for (const int ballId : NineBallGameLogic::gameState()->spottedBallIds)
        spottedBallsInfo.push_back({poolEngineManager->getBallById(ballId), table->default9BallPosition});
    return !spottedBallsInfo.empty();
}
