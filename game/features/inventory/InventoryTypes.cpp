#include "engine/types/TypeDescription.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/widgets/CueBallItemController.h"
#include "game/features/inventory/widgets/CueItemController.h"

void registerInventoryTypes() {
    registerType<SelectCueCommand>();
    registerType<UpgradeCueCommand>();
    registerType<SelectCueBallCommand>();
    registerType<SelectTableCommand>();
    registerType<PurchaseTableCommand>();
    registerType<SelectTablePartCommand>();
    registerType<PurchaseTablePartCommand>();
    registerType<SetTableBonusStateCommand>();
    registerType<UpgradeTableBonusCommand>();

    registerType<CueStatController>();
    registerType<CueItemController>();
    registerType<OpenCueComparisonWindow>();
    registerType<CueBallItemController>();
}
