/*
 * Adds the season's prefab paths to the shared TemplatePaths namespace, so that callers open a
 * screen or modal by constant instead of repeating its string.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path SeasonPassScreen = "Prefabs/Screens/ui_pool_season_pass";
constexpr Path SeasonPassPurchaseScreen = "Prefabs/Modals/ui_pool_modal_seasonPass";
constexpr Path SeasonPassToaster = "Prefabs/Modals/ui_pool_modal_seasonPassUpdate";
constexpr Path KrellPassUnlockScreen = "Prefabs/Modals/ui_pool_krell_pass_unlock";

}  // namespace TemplatePaths
