/*
 * Adds the prefabs of the reward screens and modals to the TemplatePaths namespace, using the Path
 * type of the framework's header. Being constexpr, they can be included from several sources
 * without clashing. The compiler can't check a path, so moving a prefab means changing its string
 * here.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path PromoCodeScreen = "Prefabs/Modals/ui_pool_modal_promocode";
constexpr Path FreeRewardsScreen = "Prefabs/Screens/ui_pool_freeRewards";
constexpr Path FreeCaseScreen = "Prefabs/Modals/ui_pool_modal_freeCaseSpeedUp";
constexpr Path OpenMysteryRewards = "Prefabs/Screens/ui_pool_openCase";
constexpr Path MysteryBoxUnlockModal = "Prefabs/Modals/ui_pool_modal_mysteryCaseUnlock";
constexpr Path MysteryBagInfoModal = "Prefabs/Modals/ui_pool_modal_caseInfo";
constexpr Path CurrencyInfoModal = "Prefabs/Modals/ui_pool_modal_currencyInfo";
constexpr Path ProgressiveRewardsModal = "Prefabs/Modals/ui_pool_modal_progressive_rewards";
constexpr Path BadgeRevealModal = "Prefabs/Modals/ui_pool_modal_badgeReveal";

}  // namespace TemplatePaths
