/*
 * Draws a card from a table, a level of a part or a bonus, and hands its taps to the owner's
 * callbacks. The table and part setters work out ownership and price from the inventory, then
 * switch named looks on and off. The equipped look is itself the record that isEquipped() reads,
 * while isOwned is kept apart for canEquip(). The card sends no commands: its owner does that and
 * calls unlock() after a purchase, ahead of the next full redraw.
 */
#include "game/features/inventory/screens/TablesItemController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/widgets/InventoryBadges.h"
#include "game/online/Current.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

using Self = TablesItemController;

void TablesItemController::describe(TypeDescription<Self>& type) {
    type.name("TablesItemController")
        .base<Component>()
        .field("looks", &Self::looks, required)
        .field("titleField", &Self::titleField, required)
        .field("iconImage", &Self::iconImage, required)
        .field("progressBar", &Self::progressBar, required)
        .field("progressBarTextField", &Self::progressBarTextField, required)
        .field("foundInTextField", &Self::foundInTextField, required)
        .field("shieldTextField", &Self::shieldTextField, required)
        .field("priceField", &Self::priceField, required)
        .field("badgeCountTextField", &Self::badgeCountTextField, required)
        .field("onUnlock", &Self::onUnlock)
        .operation("select", &Self::select)
        .operation("onBuyBtn", &Self::onBuyBtn);
}

void TablesItemController::setTableData(std::shared_ptr<TableItem> tableItem, bool isEquippedTable) {
    shownTable = std::move(tableItem);
    const TableItem& table = *shownTable;
    const auto owned = ownedTable(table.id);
    const bool isForSale = owned && owned->canBePurchased();
    // The starter table counts as owned without a purchase, but still needs its entry in the
    // inventory.
    isOwned = owned && (owned->purchased || table.id == STARTER_TABLE_ID);
    setEquipped(isEquippedTable);
    setLocked(!isOwned);
    const int tour = table.metadata.foundInTour;
    foundInTextField->setText(tour > 0 ? localized("table.found-in-tour", {{"tour", std::to_string(tour)}}) : "");
    // A table that opens by itself shows no price. The cost is read only when it is to be shown.
    showPrice(isForSale && !owned->canAutoUnlock() ? &*table.purchaseCost : nullptr);
    // Shards count only until he can buy: 12 of 50 reads 12/50, and once the table is for sale the
    // bar goes.
    showProgress(table.shardsToUnlock > 0 && !isOwned && !isForSale, owned ? owned->tableShards : 0,
                 table.shardsToUnlock);
    titleField->setText(table.getName());
    showPicture(PoolUIUtil::getResourcePathForTable(table.asset));
    // This method runs again for the same card, so only the first run subscribes. The handler
    // reads shownTable when it is called and so counts for the table shown by then.
    if (std::exchange(followsInventory, true)) return;
    EventHub::instance()->subscribe<InventoryTablesUpdatedEvent>(*this, [this](const auto&) {
        showCount(TableBadgeCounters::getCountOfTableParts(ownedTable(shownTable->id).get()));
    });
}

void TablesItemController::setPartData(std::shared_ptr<TableItem> tableItem, std::shared_ptr<TablePartsItem> partItem) {
    shownTable = std::move(tableItem);
    shownPart = std::move(partItem);
    // Each lookup may find nothing: no table, no entry for the kind, or no info for the level.
    // Without a level info the part isn't for sale, has 0 shards and is owned only at level 0.
    const auto owned = ownedTable(shownTable->id);
    const InventoryTablePart* const part = owned ? owned->tableParts.find(shownPart->tablePartType) : nullptr;
    const InventoryTablePart::LevelInfo* const level = part ? part->getLevelInfo(shownPart->level) : nullptr;
    const bool isForSale = level && level->canBePurchased();
    isOwned = level ? level->canBeEquipped() : shownPart->level == 0;
    // Compared with the fitted level, so at most one level of a kind is equipped.
    setEquipped(part && part->selectedLevel == shownPart->level);
    setLocked(!isOwned);
    showPrice(isForSale ? &*shownPart->purchaseCost : nullptr);
    showProgress(!isOwned && !isForSale, level ? level->tablePartShards : 0, shownPart->instances);
    titleField->setText(shownPart->getName());
    showPicture(PoolUIUtil::getResourcePathForTablePart(shownTable->asset, shownPart->tablePartType, shownPart->level));
}

void TablesItemController::setBonusData(TableBonusType type) {
    shownBonus = type;
    updateBonusData();
}

void TablesItemController::updateBonusData() {
    const auto bonus =
        shownBonus ? inventoryService().getUserInventoryTableBonus(*currentUser(), *shownBonus) : nullptr;
    // Updates may come before a type is set or while the bonus is unknown; the card then stays as
    // it is.
    if (!bonus || !bonus->config) return;
    const auto& next = bonus->config->nextLevelTableBonusProgressionItem;
    // At the top level 1 of 1 fills the bar. The text would read 1/1, so the next line must come
    // after this one.
    showProgress(true, next ? bonus->upgradePoints : 1, next ? next->instances : 1);
    if (!next) progressBarTextField->setText(localized("common.maxed"));
    looks->show("full", bonus->canBeUpgraded());
    looks->show("off", bonus->disabled);
    titleField->setText(localized("table.bonus." + enumName(*shownBonus)));
    shieldTextField->setText(std::to_string(bonus->level));
    showCount(TableBadgeCounters::getCountOfTableBonuses(*shownBonus));
    showPicture(PoolUIUtil::getResourcePathForTableBonus(shownBonus));
}

void TablesItemController::showProgress(bool isShown, int pieces, int needed) {
    looks->show("collecting", isShown);
    // Needing nothing counts as full, which also keeps zero out of the division. 3 of 4 gives
    // 0.75.
    progressBar->setValue(needed > 0 ? static_cast<float>(pieces) / static_cast<float>(needed) : 1);
    progressBarTextField->setText(formatText("{0}/{1}", pieces, needed));
}

void TablesItemController::showPrice(const CurrencyPrice* price) {
    looks->show("forSale", price != nullptr);
    // Without a price the field keeps its old text, and only the look goes.
    if (price) priceField->setText(localized("common.buy-price", {{"value", getCurrencyText(*price)}}));
}

void TablesItemController::showCount(int count) {
    // The badge is the parent of its number, so both vanish at 0.
    badgeCountTextField->object().parent()->setActive(count > 0);
    badgeCountTextField->setText(std::to_string(count));
}

// Pictures are small downloads of their own, apart from their tables.
void TablesItemController::showPicture(const std::string& path) {
    // The setters run again on inventory changes, and an unchanged path must not start another
    // load. The exchange stores the new path and gives back the old one to compare.
    if (std::exchange(picturePath, path) != path) iconImage->setResourceImageDefaultOnFail(path).done();
}

void TablesItemController::unlock() {
    // Set here without waiting for the inventory, since owners choose the item right after
    // unlocking it and then ask canEquip().
    isOwned = true;
    setLocked(false);
    showPrice(nullptr);
    looks->remove("collecting");
    // Raised last, when the card already looks owned.
    onUnlock.raise();
}

bool TablesItemController::isEquipped() const { return looks->shows("equipped"); }
void TablesItemController::setEquipped(bool value) { looks->show("equipped", value); }
void TablesItemController::setSelected(bool value) { looks->show("chosen", value); }
void TablesItemController::setLocked(bool isLocked) { looks->show("closed", isLocked); }

void TablesItemController::select() {
    // The card passes itself, so one handler can read what it shows at the tap. Without a handler
    // nothing happens.
    if (onSelected) onSelected(*this);
}

void TablesItemController::onBuyBtn() {
    if (onPurchased) onPurchased(*this);
}
