/*
 * Adds the prefab paths of the leaderboard and league modals to the shared TemplatePaths
 * namespace, so a new name here mustn't clash with one that another feature puts there.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path LeagueLeaderboardsModal = "Prefabs/Modals/ui_pool_modal_leaderboards";
constexpr Path StandingsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_league";
constexpr Path FriendsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_friends";
constexpr Path DivisionsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_division";
constexpr Path LeagueEndResultsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_promotion";

}  // namespace TemplatePaths
