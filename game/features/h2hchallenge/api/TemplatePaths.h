/*
 * Names the prefabs of the challenge's screens. Callers pass these constants to openModal or
 * runModal, so each path has to match its prefab.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path H2HChallengeInfoModal = "Prefabs/Components/ui_pool_h2hChallenge_instructions";
constexpr Path H2HChallengeModal = "Prefabs/Modals/ui_pool_h2h_challenge_modal";
constexpr Path H2HChallengeMultiplierUpdateModal = "Prefabs/Modals/ui_pool_modal_h2h_challenge_multiplier_updates";
constexpr Path H2HChallengeProgressUpdateModal = "Prefabs/Modals/ui_pool_modal_h2h_challenge_progress_updates";

}  // namespace TemplatePaths
