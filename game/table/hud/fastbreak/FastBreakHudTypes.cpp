/*
 * Passes the component types of fast break's HUD to registerType, separately from the common table
 * HUD, whose CommonPoolGameUIController is the base of the controller registered first here.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/hud/fastbreak/FastBreakTips.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/table/hud/fastbreak/SimultaneousH2HPoolGameUIController.h"

void registerFastBreakHudTypes() {
    registerType<SimultaneousH2HPoolGameUIController>();
    registerType<FastBreakTips>();
    registerType<BallPipsUIWidget>();
    registerType<BallDistanceFromTargetUIWidget>();
    registerType<TieBreakerDistanceUIWidget>();
    registerType<FastPlayPenaltyFlyoutItem>();
    registerType<OpponentsViewUIController>();
    registerType<ManualWatchModeToolTip>();
}
