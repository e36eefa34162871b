#include "engine/types/TypeDescription.h"
#include "game/ui/framework/lists/Fitters.h"
#include "game/ui/framework/lists/Marquee.h"

void registerListsTypes() {
    registerType<ScaleToFitAspect>();
    registerType<OffsetAspectScale>();
    registerType<StretchAspectOffset>();
    registerType<ScaleToMaintainAspect>();
    registerType<ScaleToFitParent>();
    registerType<SyncAnchors>();
    registerType<SyncSize>();
    registerType<MarqueeItem>();
    registerType<MarqueeScroll>();
    registerType<MarqueeScrollDrag>();
    registerType<MarqueText>();
}
