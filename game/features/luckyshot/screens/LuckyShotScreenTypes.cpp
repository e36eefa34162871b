/*
 * Registers the lucky shot's controllers and widgets in a single call. A type's own describe
 * function supplies the details, so this list holds nothing but the types.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/luckyshot/screens/LuckyShotGameModeController.h"
#include "game/features/luckyshot/screens/LuckyShotModalController.h"
#include "game/features/luckyshot/screens/LuckyShotPoolGameUIController.h"
#include "game/features/luckyshot/widgets/LuckyShotWidget.h"

void registerLuckyShotScreenTypes() {
    registerType<LuckyShotGameModeController>();
    registerType<LuckyShotPoolGameUIController>();
    registerType<LuckyShotModalController>();
    registerType<LuckyShotRewardWidget>();
    registerType<LuckyShotWidget>();
}
