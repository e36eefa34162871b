/*
 * Fills a reward cell from several kinds of data and remembers what a tap should open. The setData
 * overloads sort the data into a currency, a case, a cue ball or a table; currencies and cases go
 * through two shared setters, which start by clearing the tap action and then overwrite picture,
 * name and amount. Whatever is particular to the source, such as a tap action, a range or a tour,
 * therefore has to be set after them.
 */
#include "game/features/rewards/widgets/RewardItemController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TableItem.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/UIUtil.h"
#include "game/ui/widgets/WebImage.h"

// The text for Premium is filed under "Cash", so Premium looks up store.item.Cash-name, while
// other types use their own name.
static std::string storeName(const std::string& type) {
    return localized("store.item." + (type == "Premium" ? "Cash" : type) + "-name");
}

void RewardItemController::describe(TypeDescription<RewardItemController>& type) {
    using C = RewardItemController;
    type.name("RewardItemController")
        .base<Component>()
        .field("animator", &C::animator)
        .field("itemNameField", &C::itemNameField)
        .field("itemAmountField", &C::itemAmountField, required)
        .field("itemImage", &C::itemImage, required);
}

// The handler is added once and looks up tapAction at each tap, so a cell can be refilled without
// touching the button. With an empty action the tap does nothing.
void RewardItemController::onWake() {
    if (auto* const button = getComponent<Button>())
        button->onClick.add(*this, [this] {
            if (tapAction) tapAction();
        });
}

std::string RewardItemController::storeNameOf(CurrencyType currency) { return storeName(enumName(currency)); }

void RewardItemController::setData(const ItemInfo& info) {
    tapAction = {};
    if (!info.itemType) return showStoreCase(info);
    const std::string type = enumName(*info.itemType);
    // ItemType and CurrencyType are separate enums, matched here by the spelling of their names.
    // Renaming a value in just one of them would leave that currency without its picture and tap
    // action.
    for (const auto& field : RewardUtil::currencyFields) {
        if (enumName(field.currency) != type) continue;
        setCurrencyReward(field.currency, info.quantity);
        // Must follow setCurrencyReward, which empties tapAction. The info is captured by copy,
        // because the tap may come after the reference has ended.
        tapAction = [field, info] { onCurrencyClicked(field.currency, info.quantity); };
    }
    setText(itemNameField, storeName(type));
    itemAmountField->setText(toBigRounded(info.quantity));
    if (info.itemType == ItemInfo::ItemType::CueBalls) showCueBall(info);
    if (info.itemType == ItemInfo::ItemType::Table) showTable(info);
}

void RewardItemController::showCueBall(const ItemInfo& info) {
    setText(itemNameField, CueBallItemReward("", {info.cueBallId}).cueBallName());
    PoolUIUtil::loadCueBallImageSetDefaultOnFail(info.cueBallId, *itemImage, true).done();
    tapAction = [info] { onCueBallClicked(info.cueBallId); };
}

// A table that isn't found keeps the general name and amount that setData has written, and gets no
// tap action.
void RewardItemController::showTable(const ItemInfo& info) {
    const auto table = getOrDefault(currentGameData()->tables, info.tableId);
    if (!table) return;
    setText(itemNameField, table->getName());
    // Where one shard is enough to unlock the table, the word for a table replaces the count.
    if (table->shardsToUnlock <= 1) itemAmountField->setText(localized("common.table"));
    PoolUIUtil::loadTableImageSetDefaultOnFail(table->id, *itemImage, true).done();
    tapAction = [info] { onTableClicked(info.tableId, info.quantity); };
}

void RewardItemController::showStoreCase(const ItemInfo& info) {
    if (!info.bagType) return;
    const int tour = info.getTour(service<H2HServiceApi>().getHighestUserTourUnlock());
    setCaseReward(*info.bagType);
    // setCaseReward blanks the amount and the tap action, so the tour and the action come after
    // it.
    itemAmountField->setText(localized("common.tour", {{"val", std::to_string(tour)}}));
    tapAction = [info, tour] { onBagClicked(*info.bagType, tour); };
}

// A case takes precedence over everything else in the item, and only the first pack id counts.
// Without one, a first reward that isn't a currency leaves the cell as it was.
void RewardItemController::setData(const RewardItem& item) {
    if (!item.cuePackIds.empty()) return setCaseReward(RewardUtil::bagTypeFromRewardId(item.cuePackIds.front()));
    const std::shared_ptr<IReward> first = RewardUtil::GetReward(item);
    if (const auto* const currency = dynamic_cast<CurrencyReward*>(first.get()))
        setCurrencyReward(currency->currencyType, currency->amount);
}

void RewardItemController::setData(const TableBonusProgressionItem::RewardWeightInfo& weight) {
    setCurrencyReward(weight.currencyType, weight.min);
    // Replaces the rounded minimum with the exact range: 5 and 10 give "5-10", while 5 and 5 give
    // just "5".
    const std::string least = std::to_string(weight.min);
    itemAmountField->setText(weight.min == weight.max ? least : least + '-' + std::to_string(weight.max));
}

void RewardItemController::setCaseReward(BagType bagType) {
    tapAction = {};
    itemImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(bagType)).done();
    // Blanked before the name is written: in a cell without a name field the name goes into the
    // amount field, and the other order would wipe it.
    itemAmountField->setText("");
    setText(itemNameField ? itemNameField : itemAmountField,
            localized("common.mystery-bag", {{"bagType", BagTypeUtil::getBagTypeDisplayName(bagType)}}));
}

void RewardItemController::setCurrencyReward(CurrencyType currency, int amount) {
    tapAction = {};
    itemImage->setSprite(UISpriteManager::instance()->getSpriteByCurrencyType(currency));
    setText(itemNameField, UIUtil::getLocalizedCurrencyName(currency).value_or(""));
    itemAmountField->setText(toBigRounded(amount));
}

// With an animator the object itself isn't switched; only the flag "on" changes, and the look is
// left to the animation. Without one, the whole object is switched on or off.
void RewardItemController::setActive(bool isActive) {
    if (!animator) return object().setActive(isActive);
    animator->setEnabled(true);
    animator->setBool("on", isActive);
}

void RewardItemController::setItemNameColor(Color color) {
    if (itemNameField) itemNameField->setColor(color);
}

void RewardItemController::setItemAmountColor(Color color) { itemAmountField->setColor(color); }

void RewardItemController::onCurrencyClicked(CurrencyType currencyType, int amount) {
    openModal(TemplatePaths::CurrencyInfoModal, CurrencyInfoLoadData{currencyType, amount});
}

void RewardItemController::onCueBallClicked(const std::string& cueBallId) {
    openModal(TemplatePaths::CueBallInfoModal, CueBallInfoLoadData{cueBallId});
}

void RewardItemController::onTableClicked(const std::string& tableId, std::int64_t amount) {
    openModal(TemplatePaths::TableInfoModal, TableInfoLoadData{tableId, amount});
}

void RewardItemController::onBagClicked(BagType bagType, int tour) {
    openModal(TemplatePaths::MysteryBagInfoModal, MysteryBagInfoLoadData{bagType, tour});
}
