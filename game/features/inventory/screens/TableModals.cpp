/*
 * Draws a table bonus from the player's inventory and sends its two commands, the switch and the
 * upgrade; a second modal builds one fixed table in a loader. The bonus type comes in as load
 * data, and the bonus is looked up anew by each method that needs it. refresh() draws after
 * loading, on each bonus update and after a paid upgrade. It shares with setState() a count of
 * unanswered switches, so that an update in between doesn't turn the toggle back.
 */
#include "game/features/inventory/screens/TableModals.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/screens/Paying.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/WebImage.h"

static std::shared_ptr<InventoryTableBonus> ownedBonus(TableBonusType type) {
    return inventoryService().getUserInventoryTableBonus(*currentUser(), type);
}

void TableBonusModalController::describe(TypeDescription<TableBonusModalController>& type) {
    using C = TableBonusModalController;
    type.name("TableBonusModalController")
        .base<UIScreen>()
        .field("looks", &C::looks, required)
        .field("titleField", &C::titleField, required)
        .field("bonusDescription", &C::bonusDescription, required)
        .field("iconImage", &C::iconImage, required)
        .field("levelField", &C::levelField, required)
        .field("progressSlider", &C::progressSlider, required)
        .field("progressField", &C::progressField, required)
        .field("upgradeButton", &C::upgradeButton, required)
        .field("upgradeButtonField", &C::upgradeButtonField, required)
        .field("activateToggle", &C::activateToggle, required)
        .field("frequencyField", &C::frequencyField, required)
        .field("rewardItems", &C::rewardItems)
        .field("onUpgraded", &C::onUpgraded)
        .operation("onToggleState", &C::onToggleState)
        .operation("onUpgrade", &C::onUpgrade);
}

void TableBonusModalController::afterLoad() {
    UIScreen::afterLoad();
    titleField->setText(localized("table.bonus." + enumName(bonusType())));
    bonusDescription->setText(localized("table.bonus-" + enumName(bonusType()) + "-description"));
    iconImage->setResourceImageDefaultOnFail(PoolUIUtil::getResourcePathForTableBonus(bonusType())).done();
    refresh();
    subscribe<InventoryTableBonusesUpdatedEvent>([this](const auto&) { refresh(); });
}

void TableBonusModalController::refresh() {
    const auto bonus = ownedBonus(bonusType());
    // Without the bonus or its config the modal keeps what it showed before.
    if (!bonus || !bonus->config) return;
    // No next item means the top level: the bar is full, the text says so, and the button keeps
    // the text it had.
    const auto& next = bonus->config->nextLevelTableBonusProgressionItem;
    looks->show("maxLevel", !next);
    looks->show("full", bonus->canBeUpgraded());
    upgradeButton->SetInteractable(bonus->canBeUpgraded());
    // While a switch is unanswered the inventory may be older than the toggle, so the toggle is
    // left alone.
    if (switchesOnTheirWay == 0) activateToggle->setIsOn(!bonus->disabled);
    levelField->setText(std::to_string(bonus->level));
    frequencyField->setText(std::to_string(bonus->config->frequency));
    // The casts keep the fraction: 30 points of 40 give 0.75, where whole numbers would give 0.
    progressSlider->setValue(next ? static_cast<float>(bonus->upgradePoints) / static_cast<float>(next->instances) : 1);
    progressField->setText(next ? formatText("{0}/{1}", bonus->upgradePoints, next->instances)
                                : localized("common.maxed"));
    if (next)
        upgradeButtonField->setText(
            localized("tables.bonus-upgrade", {{"price", getCurrencyText(*next->purchaseCost)}}));
    showRewards(*bonus->config);
}

void TableBonusModalController::showRewards(const TableBonusProgressionItem& level) {
    for (std::size_t i = 0; i < rewardItems.size(); ++i) {
        // Each reward keeps its own slot, so a hidden one leaves a gap. With guild points second
        // of three and no active guild, the first and third slots show.
        const auto* const reward = i < level.rewardWeights.size() ? &level.rewardWeights[i] : nullptr;
        const bool isShown =
            reward && (reward->currencyType != CurrencyType::GuildPoints || currentUser()->hasActiveGuild());
        rewardItems[i]->object().setActive(isShown);
        if (isShown) rewardItems[i]->setData(*reward);
    }
}

// After the last answer the switch shows what the server has.
Task<> TableBonusModalController::setState(bool isOn) {
    // Counted before the first wait, so that a refresh() during it already knows of the switch.
    ++switchesOnTheirWay;
    // The command takes the disabled state, hence the negation: switching on sends false.
    co_await isAccepted(all(inventoryService().setTableBonusState(currentUser(), bonusType(), !isOn)));
    // Three quick taps bring the count to 3, and only the answer that brings it back to 0 sets the
    // toggle. It is set quietly, so that it isn't taken for another tap.
    if (isAlive() && --switchesOnTheirWay == 0)
        activateToggle->setIsOnWithoutNotify(!ownedBonus(bonusType())->disabled);
}

Task<> TableBonusModalController::upgrade() {
    const auto bonus = ownedBonus(bonusType());
    if (!bonus->canBeUpgraded()) co_return;
    // Copied before the wait, so that the price he is asked for is also the one that is reported.
    const CurrencyPrice price = *bonus->config->nextLevelTableBonusProgressionItem->purchaseCost;
    const bool isUpgraded = co_await payFor(price, "BONUS_UPGRADE_LOCK", [bonus, price] {
        GameAnalyticsUtils::sendAnalyticsCurrencyFlow({price}, AnalyticsWord::TABLE_BONUS_ITEM,
                                                      GameAnalyticsUtils::getLocationName(AnalyticsWord::STORE));
        // The command names the level to reach: from level 3 it asks for 4.
        return all(inventoryService().upgradeTableBonus(currentUser(), bonus->tableBonusType, bonus->level + 1));
    });
    if (!isUpgraded || !isAlive()) co_return;
    refresh();
    onUpgraded.raise();
}

void TablePreviewModalController::describe(TypeDescription<TablePreviewModalController>& type) {
    type.name("TablePreviewModalController")
        .base<UIScreen>()
        .field("tableLoader", &TablePreviewModalController::tableLoader, required);
}

void TablePreviewModalController::afterLoad() {
    UIScreen::afterLoad();
    // Loading doesn't wait for the table, which appears when it is built.
    buildTable().forget();
}

Task<> TablePreviewModalController::buildTable() {
    const auto table = inventoryService().getTableItem(previewedTableId);
    if (!table) co_return;
    const TableDescriptor tableChoices = CustomTablesSceneManager::getDefaultTableDescriptor(*table);
    co_await tableLoader->initializeTable(tableChoices);
    // The loader is first set up, then given the folder's table, then told to apply it. The modal
    // may close during each wait, so the later steps ask first.
    if (isAlive()) co_await tableLoader->setSinglePartTableIfDifferent(tableChoices.tableFolder);
    if (isAlive()) co_await tableLoader->applyTableIfChanged();
}
