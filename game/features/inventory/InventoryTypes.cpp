#include "engine/types/TypeDescription.h"
#include "game/features/inventory/api/InventoryCommands.h"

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
}
