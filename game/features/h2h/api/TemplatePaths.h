/*
 * Gives the prefabs of the H2H game modes, screens and modals names that are fixed at compile
 * time, inside the TemplatePaths namespace that the UI framework's header of the same name belongs
 * to. The path has to be looked up here and can't be built from the constant's name:
 * MatchResultsScreen, for one, leads to ui_pool_h2h_results, and H2HChatModal to
 * ui_pool_modal_h2hChat.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path TestPoolGameMode = "Prefabs/GameModes/TestPoolGameMode";
constexpr Path H2HPoolGameMode = "Prefabs/GameModes/H2HPoolGameMode";
constexpr Path SimultaneousH2HGameMode = "Prefabs/GameModes/SimultaneousH2HPoolGameMode";
constexpr Path TestSimultaneousH2HGameMode = "Prefabs/GameModes/TestSimultaneousH2HGameMode";
constexpr Path NineRuzuDuzuGameMode = "Prefabs/GameModes/NineRuzuDuzuGameMode";
constexpr Path GameStateMatchResultsStateUI = "Prefabs/Screens/ui_pool_gameHUD_matchResultsStateUI";
constexpr Path InGameH2HRules = "Prefabs/Modals/ui_pool_modal_h2h_rules";
constexpr Path H2HChatModal = "Prefabs/Modals/ui_pool_modal_h2hChat";
constexpr Path TourSelectionScreen = "Prefabs/Screens/ui_pool_tourSelect";
constexpr Path LoadingVsMatch = "Prefabs/Screens/ui_pool_h2h_load";
constexpr Path MatchResultsScreen = "Prefabs/Screens/ui_pool_h2h_results";
constexpr Path HoleResultsScreen = "Prefabs/Screens/ui_pool_holeResults";
constexpr Path FastPlayModeSelectScreen = "Prefabs/Screens/ui_pool_fastPlaySelect";
constexpr Path FastBreakRules = "Prefabs/Modals/ui_pool_modal_fastBreak_rules";
constexpr Path FastBreakScoreCardRules = "Prefabs/Modals/ui_pool_modal_fastBreak_scoreCard";

}  // namespace TemplatePaths
