#include "game/table/rules/online/H2HGameManager.h"

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/GameState.h"
#include "game/table/shot/ShotController.h"

ShotController* H2HGameManager::getShotController() const { return poolEngineManager->shotController.get(); }

void H2HGameManager::stopGame() {
    RuzuDuzuGameManager::stopGame();
    if (!gameIsComplete) CallOnGameComplete();
}
void H2HGameManager::forfeit(const Player& winner) {
    getShotController()->stopShot();
    currentGameState()->gameIsComplete = true;
    for (const Player& player : RuzuDuzuPlayer::players()) player->isWinner = player == winner;
    stopGame();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}
