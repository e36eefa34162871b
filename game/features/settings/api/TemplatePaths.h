/*
 * Gives the templates of the settings, help and developer screens their paths. The constants join
 * a shared namespace, so their names must not clash with those of other headers.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path SettingsScreen = "Prefabs/Modals/ui_pool_modal_settings";
constexpr Path HelpScreen = "Prefabs/Modals/ui_pool_modal_help";
constexpr Path DebugPasswordModal = "Prefabs/Modals/ui_pool_modal_debugPassword";
constexpr Path DebugHudScreen = "Prefabs/Screens/ui_pool_debugHUD";
constexpr Path UIUnitTestScreen = "Prefabs/Screens/UIUnitTest/UIUnitTestScreen";
constexpr Path UIUnitTestScreenAlt = "Prefabs/Screens/UIUnitTest/UIUnitTestScreenAlt";

}  // namespace TemplatePaths
