/*
 * Registers the boot component with the engine's type descriptions.
 */
#include "engine/types/TypeDescription.h"
#include "game/app/BootFlowManager.h"

void registerAppTypes() { registerType<BootFlowManager>(); }
