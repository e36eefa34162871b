/*
 * Registers the head-to-head game modes, their test variants and the results screen with the type
 * system. Each registerType call names its class as a template argument, hence the headers of all
 * of them.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/driver/H2HPoolGameModeController.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/h2h/driver/SimultaneousH2HGameModeController.h"
#include "game/features/h2h/driver/TestPoolGameModeController.h"
#include "game/features/h2h/driver/TestSimultaneousH2HGameModeController.h"

void registerH2HDriverTypes() {
    registerType<H2HPoolGameModeController>();
    registerType<TestPoolGameModeController>();
    registerType<SimultaneousH2HGameModeController>();
    registerType<TestSimultaneousH2HGameModeController>();
    registerType<MatchResultsStateUI>();
}
