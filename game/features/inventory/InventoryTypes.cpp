/*
 * Hands the inventory's commands and its screen, modal, widget and badge classes to the type
 * registry, in one function that does nothing else. The calls are grouped by what they serve:
 * commands first, then cues, cue balls, tables and badges. The includes are here to declare the
 * listed types, so a type and its header come and go together.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/screens/CueBallEquipModalController.h"
#include "game/features/inventory/screens/CueBallLists.h"
#include "game/features/inventory/screens/CueBallModals.h"
#include "game/features/inventory/screens/CueInfoModalController.h"
#include "game/features/inventory/screens/EquipmentSelectModalController.h"
#include "game/features/inventory/screens/InventoryScreenController.h"
#include "game/features/inventory/screens/TableModals.h"
#include "game/features/inventory/screens/TablePartsView.h"
#include "game/features/inventory/screens/TablesController.h"
#include "game/features/inventory/screens/TablesItemController.h"
#include "game/features/inventory/screens/TablesScreenController.h"
#include "game/features/inventory/screens/TavScrollList.h"
#include "game/features/inventory/widgets/CueBallAttributes.h"
#include "game/features/inventory/widgets/CueBallItemController.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/inventory/widgets/InventoryBadges.h"
#include "game/features/inventory/widgets/TableCameraHomeScreenController.h"
#include "game/features/inventory/widgets/UIBall3D.h"
#include "game/features/inventory/widgets/UpgradeCueToolTip.h"

// Each type is listed once. When a class moves to another group, move its line instead of adding a
// second one.
void registerInventoryTypes() {
    // All nine commands of InventoryCommands.h. Their params and results aren't listed, since
    // those structs describe their fields through their own describe functions.
    registerType<SelectCueCommand>();
    registerType<UpgradeCueCommand>();
    registerType<SelectCueBallCommand>();
    registerType<SelectTableCommand>();
    registerType<PurchaseTableCommand>();
    registerType<SelectTablePartCommand>();
    registerType<PurchaseTablePartCommand>();
    registerType<SetTableBonusStateCommand>();
    registerType<UpgradeTableBonusCommand>();

    // Cues, together with the scroll list and the inventory screen.
    registerType<CueStatController>();
    registerType<CueItemController>();
    registerType<OpenCueComparisonWindow>();
    registerType<TavScrollList>();
    registerType<InventoryScreenController>();
    registerType<CueInfoModalController>();
    registerType<UpgradeCueToolTip>();

    // Cue balls. EquipmentSelectModalController belongs here in spite of its general name, because
    // what the player chooses in that modal is a cue ball.
    registerType<CueBallItemController>();
    registerType<UIBall3D>();
    registerType<CueBallAttributeController>();
    registerType<CueBallAttributesController>();
    registerType<BallAttributesController>();
    registerType<CueBallInventoryItem>();
    registerType<CueBallInventoryPage>();
    registerType<CueBallEquipModalController>();
    registerType<CueBallInfoController>();
    registerType<PurchaseCueBallItemController>();
    registerType<CueBallPurchaseModalController>();
    registerType<BallInfoModalController>();
    registerType<CueBallEquipmentSelectItem>();
    registerType<EquipmentSelectModalController>();

    // Tables, with their parts and bonuses. The last of the group comes from the widgets folder,
    // the others from screens.
    registerType<TablesItemController>();
    registerType<TablePartsView>();
    registerType<TablesScreenController>();
    registerType<TablesController>();
    registerType<TableBonusModalController>();
    registerType<TablePreviewModalController>();
    registerType<TableCameraHomeScreenController>();

    // The badges of all the groups above, kept together because they share one header.
    registerType<CueBadgeUIWidget>();
    registerType<TablesTabBadge>();
    registerType<TableBonusesTabBadge>();
    registerType<TableCustomizationTabBadge>();
    registerType<TablePartCategoryBadgeUIWidget>();
    registerType<MyTablesBadgeUIWidget>();
}
