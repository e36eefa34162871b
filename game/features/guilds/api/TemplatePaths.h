/*
 * Adds the prefab paths of the club's screens and modals to the shared TemplatePaths namespace, so
 * that code opening one names a constant instead of repeating a string.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path GuildScreen = "Prefabs/Screens/ui_pool_club_home";
constexpr Path GuildSettings = "Prefabs/Modals/ui_pool_modal_clubs_settings";
constexpr Path GuildAvatarUpload = "Prefabs/Modals/ui_pool_modal_clubs_avatarUpload";
constexpr Path GuildLocationSelect = "Prefabs/Modals/ui_pool_modal_clubs_location_select";
constexpr Path GuildSearch = "Prefabs/Modals/ui_pool_modal_clubs_customSearch";
constexpr Path GuildSummary = "Prefabs/Modals/ui_pool_modal_clubs_clubSummary";
// The path has to match the prefab's real folder: this one lies under Screens although its own
// name says modal, so the folder can't be worked out from the name.
constexpr Path GuildCelebration = "Prefabs/Screens/ui_pool_modal_clubs_onboardingCelebration";
constexpr Path GuildDetails = "Prefabs/Modals/ui_pool_modal_clubs_graphs";
constexpr Path GuildResults = "Prefabs/Modals/ui_pool_modal_clubs_results";
constexpr Path GuildMemberSettings = "Prefabs/Modals/ui_pool_modal_clubMemberOptions";
constexpr Path GuildMessages = "Prefabs/Modals/ui_pool_modal_clubs_messages";
constexpr Path GuildPointsToaster = "Prefabs/Screens/ui_pool_clubs_pointAward";
constexpr Path GuildInfo = "Prefabs/Modals/ui_pool_modal_club_info";
constexpr Path GuildRewards = "Prefabs/Modals/ui_pool_modal_club_rewards";

}  // namespace TemplatePaths
