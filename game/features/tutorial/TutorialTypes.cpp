#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/screens/FTUEOverlays.h"

void registerTutorialTypes() {
    registerType<FTUEDynamicTargetController>();
    registerType<FTUETapController>();
    registerType<FTUEDismissWhenComplete>();
    registerType<TipBesideTarget>();
    registerType<SkipOrTryAgainController>();
}
