/*
 * Deals the levels of one kind of table part onto cards and dresses the menus' table to match.
 * open() sets the table, showCategory() the kind, redraw() fills the slots, and showLevel() marks
 * a card and rebuilds the table. A tap runs choose(), which tries a level on and has it fitted if
 * he owns it; a purchase ends there too. Level n sits in slot n - 1, and level 0 has no card. The
 * table is null while the view is closed.
 */
#include "game/features/inventory/screens/TablePartsView.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/screens/Paying.h"
#include "game/features/inventory/screens/TablesItemController.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

const char* sceneStateOf(TablePartType type) {
    // Indexed by the enum's value, so the order must follow TablePartType.
    constexpr const char* states[] = {"cornerPockets", "sidePockets", "felt", "bumpers", "frames"};
    return states[static_cast<int>(type)];
}

Promise<> dressMenuTable(const std::string& tableId) {
    auto* const scene = CustomTablesSceneManager::instance();
    if (!scene) return Promise<>::resolved();
    return scene->buildTable(TableSceneLoaderInfo::createFromInventory(*currentUser()->inventory, tableId));
}

void TablePartsView::describe(TypeDescription<TablePartsView>& type) {
    type.name("TablePartsView")
        .base<Component>()
        .field("slots", &TablePartsView::slots)
        .operation("showCategory", &TablePartsView::showCategory)
        .operation("resetPart", &TablePartsView::resetPart);
}

void TablePartsView::onWake() {
    for (const Ref<TablesItemController>& slot : slots) {
        slot->object().setActive(false);  // until it has a part
        // The handlers read the part at the tap, so a slot can be dealt another part without new
        // handlers.
        slot->onSelected = [this](TablesItemController& tapped) { choose(tapped.part()->level).forget(); };
        slot->onPurchased = [this](TablesItemController& tapped) { purchase(&tapped).forget(); };
    }
    if (EventHub::instanceValid())
        EventHub::instance()->subscribe<InventoryTablesUpdatedEvent>(*this, [this](const auto&) { redraw(); });
}

void TablePartsView::open(std::shared_ptr<TableItem> tableItem) {
    table = std::move(tableItem);
    showCategory(viewingPart);
}

void TablePartsView::close() {
    // The table is taken out before the dressing starts, so the view counts as closed at once, and
    // a second close() does nothing.
    if (table) dressMenuTable(std::exchange(table, nullptr)->id).done();
}

void TablePartsView::showCategory(TablePartType type) {
    if (!table) return;
    viewingPart = type;
    // A level tried on belongs to the kind shown before and would be taken for the same level of
    // this one.
    triedOn.reset();
    if (auto* const scene = CustomTablesSceneManager::instance()) scene->setState(sceneStateOf(type));
    redraw();
}

int TablePartsView::fittedLevel() const {
    const auto owned = ownedTable(table->id);
    const InventoryTablePart* const part = owned ? owned->tableParts.find(viewingPart) : nullptr;
    // Without the table, or an entry for this kind, level 0 counts as fitted.
    return part ? part->selectedLevel : 0;
}

void TablePartsView::redraw() {
    if (!table) return;
    for (const Ref<TablesItemController>& slot : slots) slot->object().setActive(false);
    for (const auto& part : currentGameData()->tableParts) {
        if (part->tableId != table->id || part->tablePartType != viewingPart) continue;
        // Keeps the index below in range: with five slots, levels 1 to 5 get a card, while 0 and 6
        // get none.
        if (part->level < 1 || part->level > std::ssize(slots)) continue;
        TablesItemController& slot = *slots[part->level - 1];
        slot.object().setActive(true);
        slot.setPartData(table, part);
    }
    showLevel();
}

// On its card, and on the table, which wears the fitted parts of the other kinds.
void TablePartsView::showLevel() {
    const int level = triedOn.value_or(fittedLevel());
    // Level 0 matches no slot, so no card is marked then.
    for (int i = 0; i < std::ssize(slots); ++i) slots[i]->setSelected(i + 1 == level);
    auto* const scene = CustomTablesSceneManager::instance();
    if (!scene) return;
    auto worn = TableSceneLoaderInfo::createFromInventory(*currentUser()->inventory, table->id);
    if (!worn.tablePartTypeLevelIndexMap) worn.tablePartTypeLevelIndexMap.emplace();
    worn.tablePartTypeLevelIndexMap->set(viewingPart, level);
    scene->buildTable(std::move(worn)).forget();
}

Task<> TablePartsView::choose(int level) {
    if (!table) co_return;
    triedOn = level;
    showLevel();
    // Level 0 has no card to ask, so owning the table is enough for it.
    const bool isHis = level == 0 ? ownedTable(table->id) != nullptr : slots[level - 1]->canEquip();
    if (!isHis) co_return;
    const auto command = inventoryService().selectTablePart(currentUser(), table->id, viewingPart, level);
    // When accepted, the level stays as tried on until the kind changes. After a refusal it is
    // dropped, and the fitted level comes back.
    if (co_await isAccepted(all(command)) || !isAlive() || !table) co_return;
    triedOn.reset();
    showLevel();
}

Task<bool> TablePartsView::confirmPurchase(int level) {
    // A level 3 that its predecessor unlocks looks at slot 1, which holds level 2. The test for
    // level > 1 must come first, or level 1 would look before the first slot.
    if (slots[level - 1]->part()->unlockedByPrevious && level > 1 && !slots[level - 2]->canEquip()) {
        co_await tellPlayer("table.body.unable-to-purchase", "confirmation.unable-purchase-title");
        co_return false;
    }
    // On a table that he has purchased he isn't asked again.
    if (ownedTable(table->id)->purchased) co_return true;
    co_return co_await askPlayer({.title = "confirmation.purchase-title",
                                  .message = "table.body.purchase-part",
                                  .yes = "common.purchase",
                                  .no = "common.not-now"});
}

Task<> TablePartsView::purchase(Ref<TablesItemController> slot) {
    // Held through the waits, during which the slot may be dealt another part.
    const std::shared_ptr<TablePartsItem> part = slot->part();
    if (!co_await confirmPurchase(part->level)) co_return;
    const bool isBought = co_await payFor(*part->purchaseCost, "PURCHASE_LOCK", [part] {
        return all(
            inventoryService().purchaseTablePart(currentUser(), part->tableId, part->tablePartType, part->level));
    });
    // If the slot shows another part by now, that one must be neither unlocked nor fitted.
    if (!isBought || !isAlive() || slot->part() != part) co_return;
    // Must come before choose(), which asks canEquip() and would otherwise only try the part on.
    slot->unlock();
    co_await choose(part->level);
}
