/*
 * Adds the prefab paths of the challenge's screen and modals to the shared namespace. Their
 * spelling varies between `checkPoint` and `checkpoint`, so copy it exactly.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path CheckpointChallengeInfoModal = "Prefabs/Components/ui_pool_checkPointChallenge_instructions";
constexpr Path CheckpointChallenge = "Prefabs/Screens/ui_pool_checkpointChallenge";
constexpr Path CheckpointChallengePurchaseModal = "Prefabs/Modals/ui_pool_modal_checkPointChallenge_heartPurchase";

}  // namespace TemplatePaths
