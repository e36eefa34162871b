/*
 * Adds the asset paths of the tutorial's modal, game mode and table layouts to the shared
 * namespace, next to those of the framework.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path FtueSkipTryAgain = "Prefabs/Modals/ui_pool_modal_skip_try_again";
constexpr Path TutorialGameMode = "Prefabs/GameModes/TutorialGameMode";
constexpr Path TUTORIAL_LAYOUT_1 = "Prefabs/PoolAssets/GameLayouts/Tutorial-1";
constexpr Path TUTORIAL_LAYOUT_2 = "Prefabs/PoolAssets/GameLayouts/Tutorial-2";
constexpr Path H2H_FTUE_LAYOUT = "Prefabs/PoolAssets/GameLayouts/Tutorial-3";

}  // namespace TemplatePaths
