/*
 * Adds the campaign's game modes, screens and modals to the shared `TemplatePaths` namespace as
 * compile-time constants, so that code such as `quit()` and `showObjectivesModal()` refers to a
 * name instead of repeating the string.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path CampaignChallengeGameMode = "Prefabs/GameModes/CampaignChallengeGameMode";
constexpr Path ChallengeEditorMode = "Prefabs/GameModes/ChallengeEditorMode";
// A bare name without the "Prefabs/" folder that the others begin with.
constexpr Path Scene_Solo = "UI_Pool_GameMode_Solo";
constexpr Path CampaignHomeScreen = "Prefabs/Screens/ui_pool_challengeSelect";
constexpr Path CampaignWheelScreen = "Prefabs/Screens/ui_pool_campaignWheel";
constexpr Path CampaignModal = "Prefabs/Modals/ui_pool_modal_challenge";
constexpr Path CampaignModalV2 = "Prefabs/Modals/ui_pool_modal_challenge_solo";
constexpr Path CampaignLockedModal = "Prefabs/Modals/ui_pool_modal_challenge_locked";
constexpr Path CampaignObjectivesModal = "Prefabs/Modals/ui_pool_modal_challenge_objectives_progress";
constexpr Path CampaignLevelUnlockedModal = "Prefabs/Modals/ui_pool_modal_skillLevelUnlocked";
constexpr Path SaveAsModal = "Prefabs/Modals/ui_pool_modal_saveAs";

}  // namespace TemplatePaths
