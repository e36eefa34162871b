/*
 * Ties each member of the commands' params and results to the name under which the type system
 * knows it. Every name is spelled like its member today, but the two are separate: renaming a
 * member leaves the string as it was. A member added to one of these structs stays unknown to its
 * description until it gets a field call here.
 */
#include "game/features/inventory/api/InventoryCommands.h"

#include "engine/types/TypeDescription.h"

void UpdatedBagResult::describe(TypeDescription<UpdatedBagResult>& type) {
    type.field("updatedBag", &UpdatedBagResult::updatedBag);
}

void UpdatedCueResult::describe(TypeDescription<UpdatedCueResult>& type) {
    type.field("updatedInventoryCue", &UpdatedCueResult::updatedInventoryCue);
}

void UpdatedTableBonusResult::describe(TypeDescription<UpdatedTableBonusResult>& type) {
    type.field("updatedInventoryTableBonus", &UpdatedTableBonusResult::updatedInventoryTableBonus);
}

void SelectCueParams::describe(TypeDescription<SelectCueParams>& type) { type.field("cueId", &SelectCueParams::cueId); }

void UpgradeCueParams::describe(TypeDescription<UpgradeCueParams>& type) {
    type.field("cueId", &UpgradeCueParams::cueId).field("level", &UpgradeCueParams::level);
}

void SelectCueBallParams::describe(TypeDescription<SelectCueBallParams>& type) {
    type.field("cueBallId", &SelectCueBallParams::cueBallId);
}

// Serves both selecting and purchasing a table, so a change reaches both commands.
void TableIdParams::describe(TypeDescription<TableIdParams>& type) { type.field("tableId", &TableIdParams::tableId); }

// Likewise shared, by selecting and purchasing a part.
void TablePartParams::describe(TypeDescription<TablePartParams>& type) {
    type.field("tableId", &TablePartParams::tableId)
        .field("tablePartType", &TablePartParams::tablePartType)
        .field("level", &TablePartParams::level);
}

void SetTableBonusStateParams::describe(TypeDescription<SetTableBonusStateParams>& type) {
    type.field("tableBonusType", &SetTableBonusStateParams::tableBonusType)
        .field("disabled", &SetTableBonusStateParams::disabled);
}

// The bonus is named by its type alone, without an id.
void UpgradeTableBonusParams::describe(TypeDescription<UpgradeTableBonusParams>& type) {
    type.field("tableBonusType", &UpgradeTableBonusParams::tableBonusType)
        .field("level", &UpgradeTableBonusParams::level);
}
