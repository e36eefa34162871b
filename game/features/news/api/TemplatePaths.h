/*
 * Adds the popup of messages of the day to the template paths.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path MOTDModal = "Prefabs/Modals/ui_pool_modal_MOTD";

}  // namespace TemplatePaths
