/*
 * Adds the inventory's templates to the namespace that the framework's header begins, so that
 * callers name them like those of other features.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

// The compiler can't check these strings; a wrong one shows only when the template is looked up.
constexpr Path EquipmentSelectModal = "Prefabs/Modals/ui_pool_modal_equipment_select";
constexpr Path InventoryScreen = "Prefabs/Screens/ui_pool_inventory";
constexpr Path TablesScreen = "Prefabs/Screens/ui_pool_tables";
constexpr Path CueInfoModal = "Prefabs/Modals/ui_pool_modal_inventory_comparison_cue";
constexpr Path BuyCueModal = "Prefabs/Modals/ui_pool_modal_cue_buy";
constexpr Path CueBallInfoModal = "Prefabs/Modals/ui_pool_modal_cueBallInfo";
constexpr Path CueBallEquipModal = "Prefabs/Modals/ui_pool_modal_cueBall_equip";
// This and the next two differ by little more than their endings, so compare the whole string when
// choosing or changing one.
constexpr Path CueBallPurchaseEquipModal = "Prefabs/Modals/ui_pool_modal_cueBall_buy_equip";
constexpr Path CueBallPurchaseModalStandard = "Prefabs/Modals/ui_pool_modal_cueBall_standard";
constexpr Path CueBallPurchaseEquipModalStandard = "Prefabs/Modals/ui_pool_modal_cueBall_standard_equip";
constexpr Path TableBonusModal = "Prefabs/Modals/ui_pool_modal_tableBonus";
constexpr Path TableInfoModal = "Prefabs/Modals/ui_pool_modal_tableInfo";

}  // namespace TemplatePaths
