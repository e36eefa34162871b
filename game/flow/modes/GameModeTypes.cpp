/*
 * Registers PreAimStateUI with the engine's types; its abstract base is left out.
 */
#include "engine/types/TypeDescription.h"
#include "game/flow/modes/GameStateScreens.h"

void registerGameModeTypes() { registerType<PreAimStateUI>(); }
