#include "engine/types/TypeDescription.h"
#include "game/features/h2h/driver/H2HPoolGameModeController.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/h2h/driver/TestPoolGameModeController.h"

void registerH2HDriverTypes() {
    registerType<H2HPoolGameModeController>();
    registerType<TestPoolGameModeController>();
    registerType<MatchResultsStateUI>();
}
