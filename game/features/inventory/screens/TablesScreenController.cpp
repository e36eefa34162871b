/*
 * Runs the tables screen: the row of tables, the bonuses, the parts view and the change of table
 * in the menu scene. A tap on another table stores it and raises onChangeTable;
 * loadStoredTabledToSelect() later takes it out for loadTable(), which downloads, equips and hands
 * over to showInScene(). A set of looks serves as a curtain over the change until raiseCurtain().
 * He can tap or leave during each wait, so the coroutines check that the screen is open and that
 * no newer change has begun.
 */
#include "game/features/inventory/screens/TablesScreenController.h"

#include "engine/async/Wait.h"
#include "engine/base/Log.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/screens/Paying.h"
#include "game/features/inventory/screens/TablePartsView.h"
#include "game/features/inventory/screens/TablesItemController.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/table/cameras/CameraOrbitEventListener.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/widgets/DownloadBarController.h"

namespace {

using Self = TablesScreenController;
using MenuScene = CustomTablesSceneManager;

// In seconds: the glide of the list, and the pause before the scene changes its table.
constexpr float scrollSeconds = 0.3f, switchDelay = 0.5f;

EventBus& bus() { return EventBusRef::instance()->eventBus(); }

void setSceneState(const char* state) {
    if (MenuScene* const scene = MenuScene::instance()) scene->setState(state);
}

}  // namespace

void TablesScreenController::describe(TypeDescription<Self>& type) {
    type.name("TablesScreenController")
        .base<UIScreen>()
        .field("looks", &Self::looks, required)
        .field("titleField", &Self::titleField, required)
        .field("originField", &Self::originField, required)
        .field("tableItemTemplate", &Self::tableItemTemplate, required)
        .field("tablesScrollRect", &Self::tablesScrollRect, required)
        .field("bonusControllers", &Self::bonusControllers)
        .field("partsView", &Self::partsView, required)
        .field("onChangeTable", &Self::onChangeTable)
        .operation("onTablesButton", &Self::onTablesButton)
        .operation("onCustomizeButton", &Self::onCustomizeButton)
        .operation("onBonusButton", &Self::onBonusButton)
        .operation("onResetButton", &Self::onResetButton)
        .operation("onTablesViewEnter", &Self::onTablesViewEnter)
        .operation("onBonusViewEnter", &Self::onBonusViewEnter)
        .operation("loadStoredTabledToSelect", &Self::loadStoredTabledToSelect);
}

// Cancelled when the screen goes.
Wait TablesScreenController::wait(float duration) {
    // Unscaled, so the wait runs on even when the game's time stands still.
    return seconds(duration, TimeKind::unscaled, whileLoaded().lifeToken());
}

// ---- coming and going ----

void TablesScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void TablesScreenController::afterLoad() {
    UIScreen::afterLoad();
    // Comes first, because it sets selectedTableController, which the handlers and showTab() use
    // without a check.
    listTables();
    listBonuses();
    // A part may be granted when its view has closed already.
    subscribe<InventoryTablesUpdatedEvent>([this](const auto&) {
        // An open parts view redraws on this event by itself. Dressing the table here as well
        // would take off what he is trying on.
        if (!partsView->isOpen()) dressMenuTable(selectedTableController->table()->id).done();
    });
    if (MenuScene* const scene = MenuScene::instance()) {
        scene->onPartCategoryChange.add(whileLoaded(), [this](TablePartType type) { partsView->showCategory(type); });
        scene->gotoHomeState();
    }
    showTab(Tab::tables);
    onTablesViewEnter();
    // Not waited for, so the screen can be used while tables open.
    autoUnlock().forget();
}

void TablesScreenController::didShow() {
    // The curtain falls only if there is a scene, since showInScene() has to lift it again.
    if (MenuScene::instance()) {
        looks->add("changing");
        showInScene(selectedTableController).forget();
    }
    HudController::setMainMenuHudNavigationTab(NavBarController::tablesTab);
    processDeepLink();
    UIScreen::didShow();
}

void TablesScreenController::processDeepLink() {
    // The link is cleared only when both features are unlocked; until then it stays pending.
    if (DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("tables") && isFeatureUnlocked(CueSchoolUnlock::Tables) &&
        isFeatureUnlocked(CueSchoolUnlock::TableBonuses))
        DeepLinkingServiceApi::clearDeepLinkDescription();
}

void TablesScreenController::beginUnload(ViewPromise unloadPromise) {
    keepLastChoice();
    partsView->close();
    if (MenuScene* const scene = MenuScene::instance()) scene->gotoHomeState();
    // He may leave in the middle of a change, and showInScene() then stops without lifting the
    // curtain. This also lets the camera orbit again.
    raiseCurtain();
    UIScreen::beginUnload(unloadPromise);
}

// Who leaves before the curtain has fallen still gets the table that he tapped.
void TablesScreenController::keepLastChoice() {
    // Taken out, so that a late loadStoredTabledToSelect() finds nothing.
    const Item item = std::exchange(storedTableToSelect, {});
    if (!item || !item->canEquip() || item->isEquipped()) return;
    const auto assets = MenuScene::requiredResourcesFor(*item->table());
    // A table with files still to download isn't equipped, as nobody stays to see to them.
    if (AssetManager::instance()->downloadRequiredForAssets(assets)) return;
    isAccepted(all(inventoryService().selectTable(currentUser(), item->table()->id))).forget();
}

// ---- the tabs ----

void TablesScreenController::showTab(Tab now) {
    tab = now;
    looks->show("parts", tab == Tab::parts);
    looks->show("bonuses", tab == Tab::bonuses);
    // The parts view sets the scene's state itself. A table that can't be configured has no parts
    // to open and falls through to the plain table view.
    if (tab == Tab::parts && selectedTableController->table()->configurable)
        return partsView->open(selectedTableController->table());
    partsView->close();
    setSceneState(tab == Tab::bonuses ? "bonus" : "selectTable");
}

void TablesScreenController::onTablesButton() {
    showTab(Tab::tables);
    // A table that he only looked at gives way to the equipped one.
    handleOnTableSelected(equippedItem());
}

void TablesScreenController::onCustomizeButton() { showTab(Tab::parts); }
void TablesScreenController::onBonusButton() { showTab(Tab::bonuses); }

void TablesScreenController::onResetButton() {
    // With the parts open, reset means level 0 of the shown kind; otherwise it chooses the first
    // table of the list.
    partsView->isOpen() ? partsView->resetPart() : handleOnTableSelected(tables.front());
}

void TablesScreenController::onTablesViewEnter() { postEnterMenu("TABLES"); }
void TablesScreenController::onBonusViewEnter() { postEnterMenu("TABLE_BONUSES"); }

// ---- the lists ----

void TablesScreenController::listTables() {
    for (const auto& table : listedTables()) {
        auto& item =
            *instantiate(tableItemTemplate, &tablesScrollRect->content->object())->getComponent<TablesItemController>();
        item.setTableData(table, table->id == equippedBag().selectedTableId);
        item.onSelected = [this](TablesItemController& tapped) { handleOnTableSelected(&tapped); };
        item.onPurchased = [this](TablesItemController& tapped) { purchase(&tapped).forget(); };
        tables.emplace_back(&item);
    }
    // Needs the equipped marks that the loop has just set.
    selectedTableController = equippedItem();
    selectedTableController->setSelected(true);
    showTitle();
}

void TablesScreenController::listBonuses() {
    for (int type = 0; const Item& item : bonusControllers) {
        // The order of the cards stands for the enum's values: the first card gets type 0, the
        // second type 1.
        item->setBonusData(static_cast<TableBonusType>(type++));
        item->onSelected = [](TablesItemController& tapped) {
            // The modal reads this type back as its load data.
            openModal(TemplatePaths::TableBonusModal, *tapped.bonusType());
        };
    }
    subscribe<InventoryTableBonusesUpdatedEvent>([this](const auto&) {
        for (const Item& item : bonusControllers) item->updateBonusData();
    });
}

Self::Item TablesScreenController::equippedItem() const {
    const auto found = std::ranges::find_if(tables, [](const Item& item) { return item->isEquipped(); });
    // If no card is marked, the first one stands in, so the list must hold at least one table;
    // at() throws on an empty one.
    return found == tables.end() ? tables.at(0) : *found;
}

void TablesScreenController::showTitle() {
    const TableItem& table = *selectedTableController->table();
    const int tour = table.metadata.foundInTour;
    titleField->setText(table.getName());
    // Tour 0 means that the table wasn't found in a tour.
    originField->setText(tour > 0 ? localized("table.of-tour", {{"tour", std::to_string(tour)}})
                                  : localized("table.of-the-house"));
    looks->show("defaultTable", !table.configurable);
}

void TablesScreenController::scrollTo(const TablesItemController& item) {
    // A function rather than a number, so the target can be worked out from the layout as it is
    // when asked.
    const auto centred = [view = tablesScrollRect, card = Ref(&rectOf(item))] {
        const float middle = rectIn(*card, *view->content).center().x - view->content->rect().x;
        // Puts the card in the middle, within the list's ends. In a view 600 wide, a card centred
        // at 900 gives 600; one at 100 would give -200 and is held at 0.
        return std::clamp(middle - view->view().rect().width / 2, 0.f, view->range().x);
    };
    tablesScrollRect->glideTo(centred, scrollSeconds);
}

// Tables whose shards are all that they cost open one after the other, while the list takes no drag.
Task<> TablesScreenController::autoUnlock() {
    bool hasUnlocked = false;
    // Walks a copy, since other code runs during the waits.
    for (const Item& item : std::vector(tables)) {
        const auto owned = ownedTable(item->table()->id);
        if (!owned || !owned->canAutoUnlock()) continue;
        hasUnlocked = true;
        tablesScrollRect->horizontal = false;
        const bool isBought = co_await isAccepted(all(inventoryService().purchaseTable(currentUser(), owned->tableId)));
        if (!isOpen()) co_return;
        // A refused table stays closed, and the next one has its turn.
        if (!isBought) continue;
        scrollTo(*item);
        // Slightly longer than the glide, 0.5 seconds in all, so that the card is in place before
        // it opens. The next wait gives him time to see it.
        co_await wait(scrollSeconds + 0.2f);
        item->unlock();
        co_await wait(1.5f);
    }
    tablesScrollRect->horizontal = true;
    // If an unlock was tried, the list stays where it is.
    if (!hasUnlocked) scrollTo(*equippedItem());
}

// ---- another table ----

void TablesScreenController::handleOnTableSelected(Item item) {
    if (!MenuScene::instance()) return;
    // A newer tap replaces one that is still stored.
    storedTableToSelect = item;
    // The scene needn't change for the table already chosen, so no curtain falls, but it may still
    // have to be equipped.
    if (item == selectedTableController) return loadStoredTabledToSelect();
    looks->add("changing");
    onChangeTable.raise();
}

void TablesScreenController::loadStoredTabledToSelect() {
    // Taken out before loading, so a second call does nothing and a new tap can be told from this
    // one.
    if (const Item item = std::exchange(storedTableToSelect, {}); item && isOpen()) loadTable(item).forget();
}

Task<> TablesScreenController::loadTable(Item item) {
    const bool isThere = co_await download(item);
    if (!isOpen()) co_return;
    // While another selection is unanswered, the equipped mark may soon be out of date. With A
    // equipped and B on its way, a tap on A must be sent too, or B would win.
    if (isThere && item->canEquip() && (!item->isEquipped() || selection.isPending())) selection = equip(item);
    if (!isThere || item == selectedTableController) {
        // Nothing will change in the scene. If a change is already running, the curtain is left
        // for that one to lift.
        if (!looks->shows("loading")) raiseCurtain();
        co_return;
    }
    selectedTableController->setSelected(false);
    selectedTableController = item;
    item->setSelected(true);
    scrollTo(*item);
    // The title names the old table until showInScene() replaces it; raiseCurtain() takes this
    // look off.
    looks->add("unnamed");
    co_await showInScene(item);
}

// The bar tells him of a failure.
Task<bool> TablesScreenController::download(Item item) {
    const DownloadBarController::LoadData wanted{MenuScene::requiredResourcesFor(*item->table()), Promise<>(*this)};
    // With everything at hand no modal opens.
    if (!AssetManager::instance()->downloadRequiredForAssets(wanted.assets)) co_return true;
    openModal(TemplatePaths::DownloadDLCModal, wanted);
    try {
        // Waits for the promise that the modal was given; a failure arrives as an exception and
        // becomes false.
        co_await wanted.downloadDonePromise;
        co_return true;
    } catch (const Exception&) {
        co_return false;
    }
}

// After a refusal the table that he still has comes back.
Task<> TablesScreenController::equip(Item item) {
    const bool isEquipped = co_await isAccepted(all(inventoryService().selectTable(currentUser(), item->table()->id)));
    if (!isOpen()) co_return;
    // All cards are marked from the bag rather than from this answer, since another selection may
    // have come in between.
    for (const Item& each : tables) each->setEquipped(each->table()->id == equippedBag().selectedTableId);
    // Only if he still looks at the refused table; if he has moved on, he isn't pulled back.
    if (!isEquipped && item == selectedTableController && !item->isEquipped()) handleOnTableSelected(equippedItem());
}

// Behind the curtain. A newer change takes over from this one.
Task<> TablesScreenController::showInScene(Item item) {
    // Each call takes a new number. An older call finds after its next wait that its number is no
    // longer the newest, and stops without lifting the curtain.
    const int change = newestChange.begin();
    const auto isOvertaken = [&] { return !isOpen() || !newestChange.is(change) || !MenuScene::instance(); };
    looks->add("loading");
    // Title and table change only after this pause, which gives the curtain time to fall.
    co_await wait(switchDelay);
    if (isOvertaken()) co_return;
    const std::shared_ptr<TableItem> table = item->table();
    showTitle();
    // The camera stays still during the change, until raiseCurtain() publishes the opposite event.
    bus().publish(CameraOrbitDisableEvent{});
    bus().publish(MyTableSelectedEvent{table});
    try {
        co_await MenuScene::instance()->setTable(table, false);
        if (isOvertaken()) co_return;
        // The parts go on after the table is set, and the scene must then let go of its own lock
        // before the curtain may rise.
        co_await dressMenuTable(table->id);
        co_await until([] { return !InputLockManager::hasLock(MenuScene::CHANGE_TABLE_SCENE_LOCK); });
    } catch (const Exception& failure) {
        // A failure is only logged and the method goes on, or the curtain would stay down for
        // good.
        if (!isOvertaken()) logWarning(std::string("The table stays out of sight: ") + failure.what());
    }
    if (isOvertaken()) co_return;
    // The parts view still holds the table from before. Showing the tab again opens it on the new
    // one, or closes it if that one can't be configured.
    if (tab == Tab::parts) showTab(tab);
    looks->remove("loading");
    // If he has tapped yet another table, the curtain stays down for that change.
    if (!storedTableToSelect) raiseCurtain();
}

void TablesScreenController::raiseCurtain() {
    for (const char* const look : {"changing", "loading", "unnamed"}) looks->remove(look);
    bus().publish(CameraOrbitEnableEvent{});
}

Task<> TablesScreenController::purchase(Item item) {
    // Held by the command itself, so it doesn't depend on the card while he is in the store.
    const std::shared_ptr<TableItem> table = item->table();
    const bool isBought = co_await payFor(*table->purchaseCost, "PURCHASE_LOCK", [table] {
        GameAnalyticsUtils::sendAnalyticsCurrencyFlow({*table->purchaseCost}, AnalyticsWord::TABLE_PURCHASE,
                                                      GameAnalyticsUtils::getLocationName(AnalyticsWord::TABLE));
        return all(inventoryService().purchaseTable(currentUser(), table->id));
    });
    if (!isBought || !isOpen()) co_return;
    // Must come before the selection, because loadTable() equips only what canEquip() allows.
    item->unlock();
    handleOnTableSelected(item);
}
