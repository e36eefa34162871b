#include "game/table/modes/GameModeManager.h"

GameModeBaseDriver* GameModeManager::getCurrentGameMode() {
    return instanceValid() ? instance()->currentGameModeDriver.get() : nullptr;
}

void GameModeManager::endCurrentGameMode() {
    if (currentGameModeDriver) currentGameModeDriver->quit();
    currentGameModeDriver = nullptr;
}

void GameModeBaseDriver::onWake() {
    if (GameModeManager::instanceValid()) GameModeManager::instance()->currentGameModeDriver = this;
}
