/*
 * Adds the prefab paths of the lucky shot's table, pause menu and modal to the shared
 * TemplatePaths namespace.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path LuckyShotGameMode = "Prefabs/GameModes/LuckyShotGameMode";
constexpr Path LuckyShotPauseMenu = "Prefabs/Modals/ui_pool_modal_pauseMenu_corvaneShot";
constexpr Path CorvaneShotModal = "Prefabs/Modals/ui_pool_modal_corvaneShot";

}  // namespace TemplatePaths
