/*
 * Adds the template paths of the profile and report modals to TemplatePaths.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path UserProfileModal = "Prefabs/Modals/ui_pool_userProfile";
constexpr Path ReportUserModal = "Prefabs/Modals/ui_pool_modal_inappropriate_content";

}  // namespace TemplatePaths
