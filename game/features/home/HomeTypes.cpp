#include "engine/types/TypeDescription.h"
#include "game/features/home/screens/MainMenuController.h"
#include "game/features/home/screens/ModeSelectScreenController.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"

void registerHomeTypes() {
    registerType<HudController>();
    registerType<NavBarController>();
    registerType<CurrencyBarController>();
    registerType<CurrencyBarCounter>();
    registerType<MainMenuController>();
    registerType<ModeSelectScreenController>();
    registerType<GatedModeCard>();
    registerType<TournamentModeSelectWidgetController>();
    registerType<LuckyShotModeSelectWidgetController>();
}
