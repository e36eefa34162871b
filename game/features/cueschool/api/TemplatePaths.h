/*
 * Adds the prefab paths of the cue school's screen and two modals to the shared TemplatePaths
 * namespace.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path CueSchoolScreen = "Prefabs/Screens/ui_pool_CueSchool";
constexpr Path CueSchoolFeatureLocked = "Prefabs/Modals/ui_pool_cueSchool_locked_modal";
constexpr Path CueSchoolFeatureUnlocked = "Prefabs/Modals/ui_pool_cueSchool_unlock";

}  // namespace TemplatePaths
