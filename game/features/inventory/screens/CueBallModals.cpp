/*
 * Shows what one cue ball can do, sells the store's packs of it and equips it. offerPacks picks
 * the packs that match the ball, fills the option widgets and connects their buttons to the
 * purchaseItem of the modal at hand. Both kinds of purchase go through buy, which settles payment
 * first and then checks out. The purchase modal adds an event, the reveal and an optional equip,
 * while the short form only refreshes itself. These coroutines can outlast their modal, so they
 * check isAlive after a wait before they touch its members.
 */
#include "game/features/inventory/screens/CueBallModals.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/widgets/CueBallAttributes.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

namespace {

std::string struck(const std::string& text) { return "<s>" + text + "</s>"; }

void showWithParent(Text& label, bool isShown, const std::string& text) {
    label.object().parent()->setActive(isShown);
    label.setText(text);
}

// Nothing when he gives up in the store, or the purchase fails; of that he is told.
Task<std::optional<std::vector<RewardedItem>>> buy(std::shared_ptr<StoreItemDefn> pack,
                                                   FlowManager::PaymentOptions options) {
    if (!co_await canPayFor(pack, std::move(options))) co_return std::nullopt;
    // The lock is taken only after canPayFor, since the player may have to use the store during
    // that call. It is held until the checkout has finished, as it is released when this
    // coroutine's scope ends.
    const InputLock lock(PURCHASE_LOCK);
    co_return co_await checkOut(pack, "cue_ball");
}

// It goes on without the modal, which closes when he must visit the store first.
Task<> buyAndReveal(std::shared_ptr<StoreItemDefn> pack, Promise<> whenShort, std::string autoEquipId) {
    const auto bought = co_await buy(pack, {.noCurrencyPromise = whenShort});
    if (!bought) co_return;
    // The reference points into the pack, which this coroutine's own shared_ptr keeps alive over
    // the waits below.
    const std::string& id = pack->metadata.items.front().cueBallId;
    // This goes out before the rewards are revealed, so that subscribers such as the equip button
    // already count the new balls.
    EventBusRef::instance()->eventBus().publish(CueBallPurchasedEvent{id, cueBallQuantity(id)});
    co_await MultiRewardClaimer(*pack, *bought).run();
    // The equipped id is read after the reveal, so a ball that came into use in the meantime isn't
    // equipped a second time.
    if (!autoEquipId.empty() && autoEquipId != getEquippedCueBallId())
        co_await equipCueBall(autoEquipId, "BALL_PURCHASE");
}

}  // namespace

void CueBallInfoController::describe(TypeDescription<CueBallInfoController>& type) {
    type.name("CueBallInfoController")
        .base<UIScreen>()
        .field("cueBallAttributes", &CueBallInfoController::cueBallAttributes, required);
}

void CueBallInfoController::afterLoad() {
    UIScreen::afterLoad();
    const std::string& id = loadData<CueBallInfoLoadData>().cueBallId;
    cueBallAttributes->setData(inventoryService().getCueBallProgressionItem(id), true);
}

// ---- packs ----

void PurchaseCueBallItemController::describe(TypeDescription<PurchaseCueBallItemController>& type) {
    using C = PurchaseCueBallItemController;
    type.name("PurchaseCueBallItemController")
        .base<Component>()
        .field("purchaseButton", &C::purchaseButton, required)
        .field("cueBallImage", &C::cueBallImage, required)
        .field("numCueBallLabel", &C::numCueBallLabel, required)
        .field("purchaseCostLabel", &C::purchaseCostLabel, required)
        .field("discountPercentLabel", &C::discountPercentLabel, required)
        .field("slashedPriceLabel", &C::slashedPriceLabel, required)
        .field("slashedQuantityLabel", &C::slashedQuantityLabel, required);
}

void PurchaseCueBallItemController::setData(StoreItemDefn& pack, bool disabled) {
    // The pack needs at least one item and one cost, because front is called on both lists.
    // offerPacks drops packs that lack either.
    const auto& contents = pack.metadata.items.front();
    const auto count = [](int quantity) {
        return localized("inventory.cueBall.count", {{"value", localizedNumber(quantity)}});
    };
    PoolUIUtil::loadCueBallImageSetDefaultOnFail(contents.cueBallId, *cueBallImage, true).done();
    purchaseCostLabel->setText(getCurrencyText(pack.costs.front()));
    numCueBallLabel->setText(count(StoreUIUtil::calculateDisplayQuantity(pack)));
    // A pack with an additional reward shows its plain quantity struck through, beside the
    // quantity that calculateDisplayQuantity gives.
    showWithParent(*slashedQuantityLabel, pack.hasAdditionalReward, struck(count(contents.quantity)));
    showWithParent(*slashedPriceLabel, pack.hasDiscountedCost, struck(getCurrencyText(pack.preSaleCosts.front())));
    // A pack without a sale gets a default one, so the percentages below can be read in either
    // case.
    const SaleItemDefn sale = pack.saleItem.value_or(SaleItemDefn());
    // A lower price takes precedence over an additional reward. With percentOff 20 and percentMore
    // 50, a pack that has both shows only the 20.
    showWithParent(*discountPercentLabel, pack.hasDiscountedCost || pack.hasAdditionalReward,
                   pack.hasDiscountedCost
                       ? localized("store.store-discount2", {{"amount", std::to_string(sale.percentOff)}})
                       : localized("store.store-additional", {{"amount", std::to_string(sale.percentMore)}}));
    purchaseButton->SetInteractable(!disabled);
}

void CueBallSellingModal::describe(TypeDescription<CueBallSellingModal>& type) {
    type.name("CueBallSellingModal")
        .base<UIScreen>()
        .field("purchaseBallsContainer", &CueBallSellingModal::purchaseBallsContainer)
        .field("purchaseOptions", &CueBallSellingModal::purchaseOptions);
}

void CueBallSellingModal::offerPacks(const CueBallProgressionItem& cueBall, bool disableOOCFlow) {
    StoreItems packs = storeService().getItemsByStoreType("cueBallPack");
    // A pack is matched by its first item alone. Those without costs or items must go, as setData
    // reads the front of both.
    std::erase_if(packs, [&](const Pack& pack) {
        const auto& contents = pack->metadata.items;
        return pack->costs.empty() || contents.empty() || contents.front().cueBallId != cueBall.cueBallId;
    });
    // The container isn't a required field, so a template may lack it. It is hidden when the ball
    // isn't refillable, even if there are packs.
    if (purchaseBallsContainer)
        purchaseBallsContainer->setActive(cueBall.refillType == RefillType::refillable && !packs.empty());
    // The loop runs over the widgets, not the packs. With three widgets and two packs the third is
    // hidden, and with five packs the last two have no place.
    for (std::size_t i = 0; i < purchaseOptions.size(); ++i) {
        PurchaseCueBallItemController& option = *purchaseOptions[i];
        option.object().setActive(i < packs.size());
        if (i >= packs.size()) continue;
        const Pack pack = packs[i];
        // A pack that costs more than the player has is disabled only if disableOOCFlow is set.
        // Otherwise its button works, and canPayFor deals with the shortage.
        option.setData(*pack, disableOOCFlow && !FlowManager::getCurrencyInNeed({pack->costs.front()}).empty());
        // The pack is captured by value, so it outlives the local list. Each call adds another
        // handler, so offerPacks should run once per load, as it does from afterLoad.
        option.purchaseButton->onClick.add(whileLoaded(), [this, pack] { purchaseItem(pack).forget(); });
    }
}

// ---- buying and equipping ----

void CueBallPurchaseModalController::describe(TypeDescription<CueBallPurchaseModalController>& type) {
    using C = CueBallPurchaseModalController;
    type.name("CueBallPurchaseModalController")
        .base<CueBallSellingModal>()
        .field("cueBallAttributes", &C::cueBallAttributes, required)
        .field("equipButton", &C::equipButton)
        .operation("onEquip", &C::onEquip);
}

void CueBallPurchaseModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<CueBallPurchaseLoadData>();
    offerPacks(*data.cueBall, data.disableOOCFlow);
    cueBallAttributes->setData(data.cueBall, true);
    updateEquipButtonState();
    // A purchase can make the ball playable and a selection can put it in use. Either changes the
    // button's state, which is worked out afresh each time.
    const auto update = [this](const auto&) { updateEquipButtonState(); };
    EventBusRef::instance()->eventBus().subscribe<CueBallPurchasedEvent>(whileLoaded(), update);
    subscribe<InventoryCueBallSelectedEvent>(update);
}

void CueBallPurchaseModalController::updateEquipButtonState() {
    // The button isn't a required field, so a template may come without it.
    if (!equipButton) return;
    const std::string& id = loadData<CueBallPurchaseLoadData>().cueBall->cueBallId;
    const bool isInUse = id == getEquippedCueBallId();
    equipButton->SetInteractable(!isBusy && !isInUse && canPlayWith(id));
    equipButton->getComponent<Looks>()->show("inUse", isInUse);
}

void CueBallPurchaseModalController::setBusy(bool busy) {
    isBusy = busy;
    updateEquipButtonState();
}

Task<> CueBallPurchaseModalController::purchaseItem(Pack pack) {
    // Buying and equipping share this flag, so neither can start while the other is running.
    if (isBusy) co_return;
    setBusy(true);
    const Promise<> whenShort;
    // buyAndReveal passes this promise on to the payment step as noCurrencyPromise. When it is
    // fulfilled the modal closes, while the purchase itself can go on.
    whenShort.done(whileLoaded(), [this] { dismiss(); });
    co_await buyAndReveal(pack, whenShort, loadData<CueBallPurchaseLoadData>().autoEquipCueBallIdIfAcquired);
    // The flag is cleared only after the reveal and any automatic equip, and only if the modal is
    // still there.
    if (isAlive()) setBusy(false);
}

Task<> CueBallPurchaseModalController::equip() {
    if (isBusy) co_return;
    setBusy(true);
    // The load data is copied before the wait, so that the callback can be reached even if the
    // modal has closed by then.
    const CueBallPurchaseLoadData data = loadData<CueBallPurchaseLoadData>();
    const bool isEquipped = co_await equipCueBall(data.cueBall->cueBallId, "BALL_PURCHASE");
    // The opener hears of the success before the isAlive check, so it is told even when this modal
    // is gone.
    if (isEquipped && data.onEquip) data.onEquip();
    if (!isAlive()) co_return;
    setBusy(false);
    // After a failure the modal stays open, with its button enabled again by setBusy.
    if (!isEquipped) co_return;
    cueBallAttributes->onEquip();
    dismiss();
}

// ---- the short form ----

void BallInfoModalController::describe(TypeDescription<BallInfoModalController>& type) {
    using C = BallInfoModalController;
    type.name("BallInfoModalController")
        .base<CueBallSellingModal>()
        .field("ballNameLabel", &C::ballNameLabel, required)
        .field("quantityLabel", &C::quantityLabel, required)
        .field("selectedLabel", &C::selectedLabel, required)
        .field("selectButton", &C::selectButton, required)
        .field("ballAttributes", &C::ballAttributes, required)
        .operation("selectBall", &C::selectBall);
}

void BallInfoModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<BallInfoLoadData>();
    ballNameLabel->setText(data.cueBall->getName());
    ballAttributes->setCueBallProgressionItem(data.cueBall);
    offerPacks(*data.cueBall, data.disableOOCFlow);
    refreshUI();
}

void BallInfoModalController::refreshUI() {
    const CueBallProgressionItem& cueBall = *loadData<BallInfoLoadData>().cueBall;
    const bool isUnlimited = cueBall.refillType == RefillType::unlimited;
    const bool isInUse = cueBall.cueBallId == getEquippedCueBallId();
    const int quantity = cueBallQuantity(cueBall.cueBallId);
    // An unlimited ball has no meaningful count, so it shows dashes in place of a number.
    quantityLabel->setText(isUnlimited ? "--" : std::to_string(quantity));
    selectedLabel->setActive(isInUse);
    // The button and the label take turns: a ball in use shows the label, and any other shows the
    // button, which works only if the ball can be played with.
    selectButton->object().setActive(!isInUse);
    selectButton->SetInteractable(canPlayWith(cueBall.cueBallId));
}

Task<> BallInfoModalController::purchaseItem(Pack pack) {
    // The result is used only as a sign of success. If nothing was bought, the quantity is the
    // same and no refresh is needed.
    if (co_await buy(pack, {}) && isAlive()) refreshUI();
}

Task<> BallInfoModalController::select() {
    // The copy lets the callback run after the wait even if this modal has closed. Only dismiss
    // needs it to be alive.
    const BallInfoLoadData data = loadData<BallInfoLoadData>();
    if (!co_await equipCueBall(data.cueBall->cueBallId, "BALL_INFO")) co_return;
    if (data.inventoryCallback) data.inventoryCallback();
    if (isAlive()) dismiss();
}
