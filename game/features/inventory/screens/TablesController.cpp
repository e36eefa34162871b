/*
 * Runs a tables screen whose pages are states of an animator and of the menu scene. Inventory
 * events only set a flag, and onFrame() then redraws the cards. selectedTable is the one he looks
 * at, which need not be the one equipped. enterState() redraws, dresses the table afresh and moves
 * the animator and scene, while chooseTable() changes the table and equips it if he may. The
 * private methods read selectedTable without a check, so afterLoad() sets it before entering a
 * state.
 */
#include "game/features/inventory/screens/TablesController.h"

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/motion/Animator.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/screens/TablePartsView.h"
#include "game/features/inventory/screens/TablesItemController.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"

using Self = TablesController;

void TablesController::describe(TypeDescription<Self>& type) {
    type.name("TablesController")
        .base<UIScreen>()
        .field("titleField", &Self::titleField, required)
        .field("tableItemTemplate", &Self::tableItemTemplate, required)
        .field("tablesScrollRect", &Self::tablesScrollRect, required)
        .operation("onTablesButton", &Self::onTablesButton)
        .operation("onCustomizeButton", &Self::onCustomizeButton)
        .operation("onBonusButton", &Self::onBonusButton)
        .operation("onResetButton", &Self::onResetButton);
}

void TablesController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base class begins to load, so that the background is among what the screen
    // waits for.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void TablesController::afterLoad() {
    UIScreen::afterLoad();
    // Three events share one flag, so several in a frame cost a single refresh().
    const auto markDirty = [this](const auto&) { setInventoryDirty(); };
    subscribe<InventoryTablesUpdatedEvent>(markDirty);
    subscribe<InventoryTableSelectedEvent>(markDirty);
    subscribe<InventoryTableBonusesUpdatedEvent>(markDirty);
    // The handler holds this screen, so it is tied to the time while it is loaded.
    if (auto* const scene = CustomTablesSceneManager::instance())
        scene->onPartCategoryChange.add(whileLoaded(), [this](TablePartType type) { handlePartCategoryChange(type); });
    selectedTable = inventoryService().getTableItem(equippedBag().selectedTableId);
    enterState("selectTable");
    showSelectedTable();
}

void TablesController::onFrame() {
    // The flag is cleared first, so a mark set during refresh() counts for the next frame.
    if (std::exchange(inventoryDirty, false)) refresh();
}

void TablesController::refresh() {
    Object& list = tablesScrollRect->content->object();
    for (std::size_t i = 0; const auto& table : listedTables()) {
        // Cards are reused in order and made only when they run out: with 8 cards and 9 tables,
        // just the ninth is new.
        if (i == tablesItemControllers.size())
            tablesItemControllers.emplace_back(
                instantiate(tableItemTemplate, &list)->getComponent<TablesItemController>());
        TablesItemController& item = *tablesItemControllers[i++];
        // Equipped follows the bag and selected follows this screen, so two different cards can
        // carry the marks.
        item.setTableData(table, table->id == equippedBag().selectedTableId);
        item.setSelected(table->id == selectedTable->id);
        item.onSelected = [this](TablesItemController& tapped) { chooseTable(tapped.table()); };
        if (auto* const toggle = item.getComponentInChildren<Toggle>())
            toggle->setGroup(list.getComponent<ToggleGroup>());
    }
    titleField->setText(selectedTable->getName());
    if (animator() && animator()->hasParameter("defaultTable"))
        animator()->setBool("defaultTable", !selectedTable->configurable);
}

// What was only tried on comes off.
void TablesController::enterState(const std::string& state) {
    refresh();
    dressMenuTable(selectedTable->id).done();
    // A template whose animator lacks the parameter is left as it is.
    if (animator() && animator()->hasParameter(state)) animator()->setTrigger(state);
    if (auto* const scene = CustomTablesSceneManager::instance()) scene->setState(state);
}

void TablesController::showSelectedTable() {
    auto* const scene = CustomTablesSceneManager::instance();
    if (!scene) return;
    scene->setTable(selectedTable, false)
        .done(
            whileLoaded(), [](const std::string& tableId) { dressMenuTable(tableId).done(); },
            [](std::exception_ptr) {});
}

void TablesController::handlePartCategoryChange(TablePartType type) {
    // Remembered for onResetButton(), which resets this kind while one is set.
    currentPartType = type;
    enterState(sceneStateOf(type));
}

void TablesController::onTablesButton() {
    currentPartType.reset();
    enterState("selectTable");
}

void TablesController::onResetButton() {
    // Within a kind of part, reset means level 0 of that kind; without one it means the first
    // listed table.
    currentPartType ? choosePart(*currentPartType, 0) : chooseTable(listedTables().front());
}

void TablesController::choosePart(TablePartType type, int level) {
    const auto owned = ownedTable(selectedTable->id);
    const InventoryTablePart* const part = owned ? owned->tableParts.find(type) : nullptr;
    const InventoryTablePart::LevelInfo* const info = part ? part->getLevelInfo(level) : nullptr;
    // Sent only if the level differs from the fitted one and he may wear it; level 0 passes
    // without an info. With level 2 fitted and a level 3 that he can't equip, nothing is sent.
    if (part && part->selectedLevel != level && (info ? info->canBeEquipped() : level == 0))
        inventoryService().selectTablePart(currentUser(), selectedTable->id, type, level).done();
    // Shown whether or not the choice was sent, which is how a part is tried on.
    if (auto* const scene = CustomTablesSceneManager::instance()) scene->showPart(*selectedTable, type, level).done();
}

void TablesController::chooseTable(std::shared_ptr<TableItem> table) {
    if (table->id == selectedTable->id) return;
    selectedTable = std::move(table);
    const auto owned = ownedTable(selectedTable->id);
    // A table that he can't equip, or has equipped already, is only looked at.
    if (owned && owned->canBeEquipped() && owned->tableId != equippedBag().selectedTableId)
        inventoryService().selectTable(currentUser(), owned->tableId).done();
    refresh();
    showSelectedTable();
}
