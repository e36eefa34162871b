/*
 * Registers the component types of the home screen, its mode selection, its event widgets and its
 * badges with the engine, one call for each type, and keeps no state of its own.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/home/screens/EventWidgets.h"
#include "game/features/home/screens/FeaturedOfferWidget.h"
#include "game/features/home/screens/HomeBadges.h"
#include "game/features/home/screens/MainMenuController.h"
#include "game/features/home/screens/ModeSelectScreenController.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/rewards/widgets/MysteryBoxSlot.h"

// A new home component needs a line here besides its static describe. The describe methods in
// EventWidgets.cpp only fill in the description that they are handed, with the type's name, base,
// fields and operations, and don't register anything themselves.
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
    registerType<MysteryBoxSlot>();
    registerType<FeaturedOfferWidget>();
    registerType<TournamentWidgetController>();
    registerType<TournamentToasterController>();
    registerType<SeasonPassWidgetController>();
    registerType<CorvaneCupWidgetController>();
    registerType<BattleWidgetController>();
    registerType<GiftBadgeController>();
    registerType<NewsBadgeController>();
    registerType<SocialBadgeController>();
    registerType<TableBadgeController>();
    registerType<EquipmentBadgeUIWidget>();
}
