/*
 * Adds the tournaments' prefab paths to the `TemplatePaths` namespace, which the framework's
 * header of the same name is included for. The paths are plain literals, so a mistyped one still
 * compiles.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path TournamentGameMode = "Prefabs/GameModes/TournamentGameMode";
// This path and the next differ by a single final "s": the plural is the home screen, the singular
// one tournament's screen.
constexpr Path TournamentHomeScreen = "Prefabs/Screens/ui_pool_tournaments";
constexpr Path TournamentScreen = "Prefabs/Screens/ui_pool_tournament";
// Ends in the same prefab name as the next path; only the folder, Screens/Tournaments or Modals,
// tells the two apart.
constexpr Path TournamentInfoView = "Prefabs/Screens/Tournaments/ui_pool_modal_tournament_rules&Rewards";
constexpr Path TournamentRulesRewardsView = "Prefabs/Modals/ui_pool_modal_tournament_rules&Rewards";
constexpr Path TournamentRulesScreen = "Prefabs/Modals/ui_pool_modal_tournament_rules";
constexpr Path TournamentRulesModal = "Prefabs/Modals/ui_pool_modal_tournament_rules_in-game";
constexpr Path TournamentOverallRulesModal = "Prefabs/Modals/ui_pool_modal_tournament_overall_rules";
constexpr Path TournamentLeadersModal = "Prefabs/Modals/ui_pool_modal_leaderboards_tournament_leaders";
constexpr Path TournamentStandingsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_tournament_standings";
constexpr Path TournamentScorecardModal = "Prefabs/Modals/ui_pool_modal_tournament_scoreCard";
constexpr Path TournamentEnterModal = "Prefabs/Modals/ui_pool_modal_tournament_enter";
// The prefab's name speaks of royale, so a search for "tournament" among the prefabs will not find
// it.
constexpr Path TournamentAlertModal = "Prefabs/Modals/ui_pool_modal_royale_divisionNotMet";
constexpr Path TournamentPauseModal = "Prefabs/Modals/ui_pool_modal_pauseMenu_tournaments";
constexpr Path TournamentRestartModal = "Prefabs/Modals/ui_pool_modal_tournament_restartRound";
constexpr Path TournamentEndModal = "Prefabs/Modals/ui_pool_tournament_roundResults";
constexpr Path TournamentInfoModal = "Prefabs/Modals/ui_pool_modal_tournament_info";
constexpr Path TournamentEquipmentRequirementsModal = "Prefabs/Modals/ui_pool_modal_tournament_cannotEnter";
constexpr Path TournamentBadgeInfoModal = "Prefabs/Modals/ui_pool_modal_tournament_badgeInfo";

}  // namespace TemplatePaths
