/*
 * Counts what the badges on the inventory's tabs and cards show, and recounts when the inventory
 * changes. InventoryBadge subscribes on waking, and its events lead to refresh, which passes the
 * subclass's count() to setAmount. The counts are taken from the current user's inventory at each
 * call, so no totals are stored that could go stale. The one thing remembered is the table last
 * selected, which the part badges use.
 */
#include "game/features/inventory/widgets/InventoryBadges.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"

// Needs a logged-in user with an inventory; neither pointer is checked here.
static const Inventory& inventory() { return *currentUser()->inventory; }

namespace TableBadgeCounters {

static int purchasableLevels(const InventoryTablePart& part) {
    return static_cast<int>(std::ranges::count_if(part.levels, &InventoryTablePart::LevelInfo::canBePurchased));
}

int getCountOfTableParts(const InventoryTable* table, TablePartType partType) {
    // A missing table or part counts as 0, so badges may pass the null that shownTable gives for a
    // table he doesn't own.
    const InventoryTablePart* const part = table ? table->tableParts.find(partType) : nullptr;
    return part ? purchasableLevels(*part) : 0;
}

int getCountOfTableParts(const InventoryTable* table) {
    return table ? sumOf(table->tableParts, purchasableLevels) : 0;
}

int getCountOfTablePartsPerTable() {
    return sumOf(inventory().tables, [](const std::shared_ptr<InventoryTable>& table) {
        // Hidden tables, and those without a configuration, add nothing to the total.
        return table->config && !table->config->metadata.hidden ? getCountOfTableParts(table.get()) : 0;
    });
}

int getCountOfTablesUnlockedAndPurchasable() { return sumOf(inventory().tables, &InventoryTable::canBePurchased); }

static int coveredLevels(const std::shared_ptr<InventoryTableBonus>& bonus) {
    if (!bonus || !bonus->config) return 0;
    // Each level uses up its points before the next is tried. With 25 points and levels that need
    // 10, 12 and 20, the remainder goes 15, 3, -17, so 2 levels are covered. The walk also stops
    // at the last level.
    int levels = 0, points = bonus->upgradePoints;
    for (auto next = bonus->config->nextLevelTableBonusProgressionItem; next && (points -= next->instances) >= 0;
         next = next->nextLevelTableBonusProgressionItem)
        ++levels;
    return levels;
}

int getCountOfTableBonuses(TableBonusType bonusType) {
    return coveredLevels(inventoryService().getUserInventoryTableBonus(*currentUser(), bonusType));
}

int getCountOfTableBonuses() { return sumOf(inventory().tableBonuses, coveredLevels); }

}  // namespace TableBadgeCounters

void InventoryBadge::onWake() {
    BadgeController::onWake();
    if (EventHub::instanceInvalid()) return;
    // The event's content isn't used: each of these events causes a full recount through the
    // subclass's count().
    const auto recount = [this](const auto&) { refresh(); };
    EventHub& hub = *EventHub::instance();
    hub.subscribe<InventoryCuesUpdatedEvent>(*this, recount);
    hub.subscribe<InventoryTablesUpdatedEvent>(*this, recount);
    hub.subscribe<InventoryTableBonusesUpdatedEvent>(*this, recount);
    EventBus& bus = EventBusRef::instance()->eventBus();
    bus.subscribe<InventoryCueViewedEvent>(*this, recount);
    bus.subscribe<InventoryEquippedCueChanged>(*this, recount);
    bus.subscribe<MyTableSelectedEvent>(*this, [this](const auto& event) {
        // Stored before the recount, because count() in the part badges reads it through
        // shownTable.
        tableItem = event.tableItem;
        refresh();
    });
}

std::shared_ptr<InventoryTable> InventoryBadge::shownTable() const {
    // Looked up by id at each call, so the badge sees the present record and not one from the time
    // of the selection.
    return tableItem ? ownedTable(tableItem->id) : nullptr;
}

void CueBadgeUIWidget::describe(TypeDescription<CueBadgeUIWidget>& type) {
    // Names BadgeController as the base, since InventoryBadge has no description of its own; the
    // other badges here do the same.
    type.name("CueBadgeUIWidget").base<BadgeController>();
}

int CueBadgeUIWidget::count() const {
    return sumOf(inventory().cues, [](const auto& cue) { return cue->isNew(currentClientSettings()); });
}

void TablesTabBadge::describe(TypeDescription<TablesTabBadge>& type) {
    type.name("TablesTabBadge").base<BadgeController>();
}

void TableBonusesTabBadge::describe(TypeDescription<TableBonusesTabBadge>& type) {
    type.name("TableBonusesTabBadge").base<BadgeController>();
}

void TableCustomizationTabBadge::describe(TypeDescription<TableCustomizationTabBadge>& type) {
    type.name("TableCustomizationTabBadge").base<BadgeController>();
}

void TablePartCategoryBadgeUIWidget::describe(TypeDescription<TablePartCategoryBadgeUIWidget>& type) {
    type.name("TablePartCategoryBadgeUIWidget")
        .base<BadgeController>()
        .field("tablePartType", &TablePartCategoryBadgeUIWidget::tablePartType);
}

void MyTablesBadgeUIWidget::describe(TypeDescription<MyTablesBadgeUIWidget>& type) {
    type.name("MyTablesBadgeUIWidget").base<BadgeController>();
}

int MyTablesBadgeUIWidget::count() const {
    using namespace TableBadgeCounters;
    // The three sums cover separate things, tables, their parts and the bonuses, so a table and
    // its parts can both add to the total: 1 table, 3 part levels and 2 bonus levels show 6.
    return getCountOfTablesUnlockedAndPurchasable() + getCountOfTablePartsPerTable() + getCountOfTableBonuses();
}
