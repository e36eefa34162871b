#include "game/table/modes/GameModeManager.h"

#include "engine/types/TypeDescription.h"
#include "game/table/modes/GameModeBaseDriver.h"

void GameModeBaseDriver::describe(TypeDescription<GameModeBaseDriver>& type) {
    type.name("GameModeBaseDriver").base<Component>();
}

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
