// Knows the driver of the game mode in play.
#pragma once
#include "game/core/startup/ComponentSingleton.h"
#include "game/table/modes/GameModeBaseDriver.h"

class GameModeManager : public ComponentSingleton<GameModeManager> {
public:
    static void describe(TypeDescription<GameModeManager>& type);
    // Null between matches.
    static GameModeBaseDriver* getCurrentGameMode();

    Ref<GameModeBaseDriver> currentGameModeDriver;
    void endCurrentGameMode();
};
