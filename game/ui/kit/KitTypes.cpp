/*
 * Enters the component types of the kit in the type registry; a new one needs its own line here.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/kit/ButtonRow.h"
#include "game/ui/kit/WidgetMotion.h"
#include "game/ui/kit/WidgetParts.h"

void registerKitTypes() {
    registerType<Breathe>();
    registerType<ButtonRow>();
    registerType<Divider>();
    registerType<Emphasis>();
    registerType<Entrance>();
    registerType<FillImage>();
    registerType<FillView>();
    registerType<PriceGuard>();
    registerType<RarityColor>();
    registerType<Spin>();
}
