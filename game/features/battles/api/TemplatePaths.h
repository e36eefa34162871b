#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path BattleGameMode = "Prefabs/GameModes/PoolBattleGameMode";
constexpr Path BattleHomeScreen = "Prefabs/Screens/ui_pool_royaleSelect";
constexpr Path BattleStageLoadingScreen = "Prefabs/Screens/ui_pool_load_royale";
constexpr Path BattleEventEndFlow = "Prefabs/Screens/ui_pool_royaleEndFlow";
constexpr Path BattleStartingSoonBannerModal = "Prefabs/Modals/ui_pool_modal_royale_startingSoon";
constexpr Path BattleRoundIntroModal = "Prefabs/modals/ui_pool_modal_royale_round_rules";
constexpr Path BattleRoundResultsScreen = "Prefabs/Modals/ui_pool_modal_royale_results";
constexpr Path BattleStageOverModal = "Prefabs/Modals/ui_pool_modal_royale_stageTransition";
constexpr Path BattleOverModal = "Prefabs/Modals/ui_pool_modal_royale_topFinisher";
constexpr Path BattleRulesRewardsModal = "Prefabs/Modals/ui_pool_modal_royale_rules&Rewards";
constexpr Path BattleRulesModal = "Prefabs/Modals/ui_pool_modal_royale_rules";
constexpr Path BattleLeadersModal = "Prefabs/Modals/ui_pool_modal_royale_allTimeLeaders";
constexpr Path BattleEnterModal = "Prefabs/Modals/ui_pool_modal_royale_enter";
constexpr Path BattleEventResultsModal = "Prefabs/Modals/ui_pool_modal_royale_finalResults";

}  // namespace TemplatePaths
