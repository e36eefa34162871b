/*
 * Adds the template paths of the cup's screens and modals to the framework's TemplatePaths
 * namespace, as compile-time constants.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path CorvaneCupScreen = "Prefabs/Screens/ui_pool_corvane_cup";
constexpr Path CorvaneCupStandingsScreen = "Prefabs/Screens/ui_pool_corvane_cup_standings";
constexpr Path CorvaneCupEndingScreen = "Prefabs/Screens/ui_pool_corvane_cup_ending";
constexpr Path CorvaneCupResultsScreen = "Prefabs/Screens/ui_pool_corvane_cup_results";
constexpr Path CorvaneCupLeaderboardModal = "Prefabs/Modals/ui_pool_modal_leaderboards_corvane_cup";
// The ampersand belongs to the path, which has to match the template's name to the letter.
constexpr Path CorvaneCupRuleAndRewardsModal = "Prefabs/Modals/ui_pool_modal_corvane_cup_rules&Rewards";

}  // namespace TemplatePaths
