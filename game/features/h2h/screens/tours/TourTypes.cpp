/*
 * Hands the lobby's screen, its two strip controllers, the card parts, the smaller widgets and the
 * enter action to registerType, one call for each class, so a class added to this group needs its
 * own line here.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/screens/tours/EnterTourAction.h"
#include "game/features/h2h/screens/tours/TourCard.h"
#include "game/features/h2h/screens/tours/TourController.h"
#include "game/features/h2h/screens/tours/TourSelectScreen.h"
#include "game/features/h2h/widgets/TourWidgets.h"

void registerTourTypes() {
    registerType<TourSelectScreen>();
    registerType<EightBallTourController>();
    registerType<FastBreakTourController>();
    registerType<TourCardCommonFront>();
    registerType<TourCardFlip>();
    registerType<TourCardBack>();
    registerType<TourCuePrizeUIElement>();
    registerType<TourTableUIElement>();
    registerType<EnterTourAction>();
    registerType<TourTotalTrophiesUIWidget>();
    registerType<TourStatsUIWidget>();
}
