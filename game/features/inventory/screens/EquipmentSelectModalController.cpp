/*
 * Offers a short row of cue balls and equips the picked one when the player leaves the sheet.
 * slotOrder ranks the balls, init cuts the ranking to the number of slots, and updateUI gives each
 * slot a type that decides its look and what a press does. A pick is just kept in
 * selectedCueBallId until equipSelectedCueball sends it, which happens on entering, on opening the
 * whole list and on unloading. These three share one promise, so a pick that is on its way isn't
 * sent twice.
 */
#include "game/features/inventory/screens/EquipmentSelectModalController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/store/api/OfferLoadData.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/store/widgets/FeaturedOffers.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

using Self = EquipmentSelectModalController;
using Slot = CueBallEquipmentSelectItem;

// The order counts: slotOrder appends missing balls in this sequence, and its stable sort keeps it
// wherever the sort keys tie.
constexpr std::string_view cashBallIds[] = {"cueball_7", "cueball_6", "cueball_5",
                                            "cueball_4", "cueball_3", "cueball_2"};

bool isCashBall(const std::string& id) { return std::ranges::count(cashBallIds, id) > 0; }

std::shared_ptr<StoreItemDefn> findStoreItem(const std::string& id) {
    return service<StoreServiceApi>().getItemDefn(id);
}

// An empty string means that the item's metadata names no cue ball, and the callers test for that.
std::string firstCueBallOf(const StoreItemDefn& item) {
    for (const auto& contents : item.metadata.items)
        if (!contents.cueBallId.empty()) return contents.cueBallId;
    return {};
}

// The first that its card shows; without one, all that its rewards hold.
std::vector<std::string> cueBallsOf(const StoreItemDefn& item) {
    if (const std::string shown = firstCueBallOf(item); !shown.empty()) return {shown};
    std::vector<std::string> ids;
    for (const std::string& rewardId : item.rewardIds) {
        // A reward id that can't be resolved gives an empty list instead of a null dereference,
        // and the cast below passes over rewards that aren't cue balls.
        const auto reward = service<RewardServiceApi>().rewardItemFromRewardId(rewardId);
        for (const auto& part : reward ? RewardUtil::GetRewards(*reward) : DisplayRewards())
            if (const auto* const balls = dynamic_cast<CueBallItemReward*>(part.get()))
                ids.push_back(balls->cueBallPack.cueBall);
    }
    return ids;
}

std::string getMostRecentlyPurchasedCueBallId() {
    const auto& purchases = currentUser()->store->realMoneyPurchases;
    // Read from the back, so the last entry in the list counts as the latest. A ball that is in
    // use or used up is passed over: if the last purchase was the equipped ball and the one before
    // it is still owned, the earlier one is returned.
    for (auto purchase = purchases.rbegin(); purchase != purchases.rend(); ++purchase) {
        const auto item = findStoreItem(purchase->storeItemId);
        for (const std::string& id : item ? cueBallsOf(*item) : std::vector<std::string>())
            if (id != equippedBag().selectedCueBallId && cueBallQuantity(id) >= 1) return id;
    }
    return {};
}

}  // namespace

// The first match wins, in the order of the offers and then of their items. Just the ball named in
// an item's metadata is considered, so one found solely among its rewards is never featured.
// Without a match the id is empty and the offer is null, which showTag relies on.
FeaturedCueBall FeaturedCueBall::find() {
    for (const auto& offer : activeFeaturedOffers()) {
        for (const std::string& itemId : offer->storeItemIds) {
            const auto item = findStoreItem(itemId);
            const std::string id = item ? firstCueBallOf(*item) : "";
            if (!id.empty() && cueBallQuantity(id) < 1) return {id, offer, item};
        }
    }
    return {};
}

// ---- a slot ----

void CueBallEquipmentSelectItem::describe(TypeDescription<Slot>& type) {
    type.name("CueBallEquipmentSelectItem")
        .base<CueBallFace>()
        .field("startObject", &Slot::startObject, required)
        .field("tagImage", &Slot::tagImage, required)
        .field("tagTitle", &Slot::tagTitle, required)
        .operation("onPressed", &Slot::onPressed);
}

void CueBallEquipmentSelectItem::setData(const std::string& cueBallId, Type itemType,
                                         const FeaturedCueBall& featuredBall) {
    const auto cueBall = inventoryService().getCueBallProgressionItem(cueBallId);
    if (!cueBall) return;
    type = itemType;
    // Slots are reused for other balls, and showTag and onFrame look at this field without asking
    // for the type. An offer left over from an earlier ball would put its tag and its expiry on
    // the new one.
    featured = type == Type::FEATURED_FOR_SALE_BALL ? featuredBall : FeaturedCueBall();
    const bool isForSale = type == Type::FEATURED_FOR_SALE_BALL || type == Type::PURCHASABLE_CASH_BALL;
    // onFrame may have switched the button off for an expired offer that this slot showed before.
    setInteractable(true);
    showCueBall(cueBall).done();
    showCount(cueBallQuantity(cueBallId));
    // Has to follow showCount, so that the buy label takes the place of the count.
    if (isForSale) countField->setText(localized("cueballselect.buy-now"));
    // EQUIPPED here also covers a ball that is merely picked, since updateUI gives that type to
    // the pick before the server has heard of it.
    getComponent<Looks>()->setLook(isForSale ? "forSale" : type == Type::EQUIPPED ? "chosen" : "");
    startObject->setActive(holds(currentClientSettings().favoriteCueBalls, cueBallId));
    showTag();
}

void CueBallEquipmentSelectItem::showTag() {
    // The null check comes first because slots without an offer get here too. A running sale is
    // enough for a tag even when the offer has none of its own.
    const bool hasTag = featured.offer && (featured.offer->featuredTagExists() || featured.offer->isSale());
    tagImage->object().setActive(hasTag);
    if (!hasTag) return;
    tagTitle->setText(featured.offer->getFeaturedTagName());
    tagImage->setColor(featured.offer->getFeaturedTagColor());
}

void CueBallEquipmentSelectItem::setInteractable(bool interactable) {
    getComponent<TavButton>()->SetInteractable(interactable);
}

void CueBallEquipmentSelectItem::onFrame() {
    const auto& item = featured.storeItem;
    // Checked in each frame, so an offer that runs out while the sheet is open can no longer be
    // pressed. Items without an expiry date are left alone.
    if (item && item->expirationDT && item->expirationDT->toInstant() <= TimeUtil::now()) setInteractable(false);
}

void CueBallEquipmentSelectItem::onPressed() {
    const std::string id = progressionItem()->cueBallId;
    // What a press does changes with the state. The first press on an owned ball picks it,
    // updateUI then makes its slot EQUIPPED, and a second press on the same slot opens the ball's
    // info.
    switch (type) {
        case Type::OWNED:
            return getComponentInParent<Self>()->setSelected(id);
        case Type::EQUIPPED:
            return openModal(TemplatePaths::CueBallInfoModal, CueBallInfoLoadData{id});
        case Type::FEATURED_FOR_SALE_BALL:
            // The offer is set in this case: updateUI gives the type to the ball that
            // FeaturedCueBall::find returned, and setData keeps the offer for this type.
            openModal(TemplatePaths::FeaturedOffersModal,
                      FeaturedOfferLoadData{featured.offer->id, featured.offer->storeItemIds, id});
            return;
        case Type::PURCHASABLE_CASH_BALL:
            return openModal(progressionItem()->refillType == RefillType::unlimited
                                 ? TemplatePaths::CueBallPurchaseModalStandard
                                 : TemplatePaths::CueBallPurchaseEquipModal,
                             CueBallPurchaseLoadData{.cueBall = progressionItem(), .autoEquipCueBallIdIfAcquired = id});
    }
}

// ---- the sheet ----

void EquipmentSelectModalController::describe(TypeDescription<Self>& type) {
    type.name("EquipmentSelectModalController")
        .base<UIScreen>()
        .field("cueBallEquipmentSelectItems", &Self::cueBallEquipmentSelectItems)
        .field("enterButton", &Self::enterButton, required)
        .operation("onEnter", &Self::onEnter)
        .operation("onShowAll", &Self::onShowAll);
}

void EquipmentSelectModalController::afterLoad() {
    UIScreen::afterLoad();
    // Must come before updateUI, which reads the ids that this puts in order.
    init();
    updateUI();
    subscribe<InventoryCueBallUpdatedEvent>([this](const auto&) { safelyUpdateUI(); });
    subscribe<InventoryCueBallSelectedEvent>([this](const auto&) {
        // Once a ball has been selected, the equipped bag decides which slot is marked. An old
        // pick would otherwise go on hiding it.
        selectedCueBallId.clear();
        safelyUpdateUI();
    });
    // A change of favourites redraws the stars without calling init, so the slots keep their
    // places while he looks at them.
    EventBusRef::instance()->eventBus().subscribe<FavoriteCueBallsChanged>(whileLoaded(),
                                                                           [this](const auto&) { updateUI(); });
}

void EquipmentSelectModalController::beginUnload(ViewPromise unloadPromise) {
    UIScreen::beginUnload(unloadPromise);
    // A pick is equipped even when the sheet is just closed. If onEnter has already sent it, the
    // guards in equipSelectedCueball make this call do nothing.
    equipSelectedCueball().done();
    const auto* const data = optionalLoadData<EquipmentSelectLoadData>();
    if (onCanceled && data && data->onCancel) data->onCancel();
}

std::vector<std::string> EquipmentSelectModalController::slotOrder(const std::string& featuredId) {
    const std::string equippedId = equippedBag().selectedCueBallId, boughtId = getMostRecentlyPurchasedCueBallId();
    std::vector<InventoryCueBall> balls;
    // Balls that have run out are dropped here unless they are in use or are one of the cash
    // balls, which can be bought again from their slot.
    for (const auto& [id, ball] : currentUser()->inventory->cueBalls)
        if (ball->quantity > 0 || id == equippedId || isCashBall(id)) balls.push_back(*ball);
    const auto addIfMissing = [&](std::string_view id) {
        // A ball without a record gets an entry that holds little more than its id. Those already
        // listed are left as they are, so no ball takes two slots.
        if (!firstWhere(balls, &InventoryCueBall::cueBallId, id)) balls.emplace_back().cueBallId = id;
    };
    if (!featuredId.empty()) addIfMissing(featuredId);
    std::ranges::for_each(cashBallIds, addIfMissing);
    // Tuples compare from left to right and false sorts before true, so each "differs from" test
    // moves its match to the front. The equipped ball starts with (false, ...), the featured one
    // with (true, false, ...) and a favourite that is none of these with (true, true, true, false,
    // ...). Being out of stock comes last and just breaks ties in recent use. An empty featured or
    // bought id matches no ball, and its test then changes nothing.
    std::ranges::stable_sort(balls, {}, [&](const InventoryCueBall& ball) {
        const std::string& id = ball.cueBallId;
        return std::tuple(id != equippedId, id != featuredId, id != boughtId,
                          !ball.isFavoriteCueBall(currentClientSettings()), recentUseRank(ball), ball.quantity < 1);
    });
    std::vector<std::string> ids;
    for (const InventoryCueBall& ball : balls) ids.push_back(ball.cueBallId);
    return ids;
}

// The slots don't move as long as the ball in use is among them.
void EquipmentSelectModalController::init() {
    if (holds(sortedCueBalls, equippedBag().selectedCueBallId)) return;
    sortedCueBalls = slotOrder(FeaturedCueBall::find().cueBallId);
    // The smaller number is taken because resize would otherwise fill up with empty ids: with 6
    // slots, 9 balls are cut to 6, while 4 balls stay 4 and updateUI hides the other two slots.
    sortedCueBalls.resize(std::min(sortedCueBalls.size(), cueBallEquipmentSelectItems.size()));
}

void EquipmentSelectModalController::updateUI() {
    using enum CueBallEquipmentSelectItemType;
    const FeaturedCueBall featured = FeaturedCueBall::find();
    // The pick goes before the equipped ball, so the mark moves at once, without waiting for the
    // server.
    const std::string& chosenId = selectedCueBallId.empty() ? equippedBag().selectedCueBallId : selectedCueBallId;
    for (std::size_t i = 0; i < cueBallEquipmentSelectItems.size(); ++i) {
        Slot& slot = *cueBallEquipmentSelectItems[i];
        slot.object().setActive(i < sortedCueBalls.size());
        if (i >= sortedCueBalls.size()) continue;
        const std::string& id = sortedCueBalls[i];
        // The order of the tests decides. A featured ball that is also the chosen one counts as
        // EQUIPPED, and a cash ball in a running offer leads to that offer and not to the plain
        // purchase.
        const auto type = id == chosenId                              ? EQUIPPED
                          : id == featured.cueBallId                  ? FEATURED_FOR_SALE_BALL
                          : isCashBall(id) && cueBallQuantity(id) < 1 ? PURCHASABLE_CASH_BALL
                                                                      : OWNED;
        slot.setData(id, type, featured);
    }
}

// What he has bought doesn't show before the modal that hands it over does.
void EquipmentSelectModalController::safelyUpdateUI() {
    const auto update = [this] {
        init();
        updateUI();
    };
    const UIView* const top = layerOf(LayerType::Popups).getCurrentView();
    // With no popup open, with this sheet on top or with the top popup already showing, there is
    // nothing to wait for.
    if (!top || top == this || top->isShowing) return update();
    delayedCall(whileLoaded(), 1, update);
}

void EquipmentSelectModalController::setSelected(std::string cueBallId) {
    // While a pick is being sent, a new one is ignored, but the slots are still redrawn. The
    // clearing call from equipSelectedCueball gets through because by then the promise is no
    // longer pending.
    if (!equipping.isPending()) selectedCueBallId = std::move(cueBallId);
    updateUI();
}

// It resolves however the server answers.
Promise<> EquipmentSelectModalController::equipSelectedCueball() {
    // With nothing to send, or with a request already running, the current promise is returned, so
    // callers can chain on the result in either case.
    if (equipping.isPending() || selectedCueBallId.empty() || selectedCueBallId == equippedBag().selectedCueBallId)
        return equipping;
    equipping = all(equipCueBall(selectedCueBallId, "EQUIPMENT_SELECT").toPromise());
    // Clearing the pick lets the mark fall back to the equipped bag. After a refusal that is the
    // old ball again.
    equipping.done(*this, [this] { setSelected(""); });
    return equipping;
}

void EquipmentSelectModalController::onEnter() {
    // Cleared before anything else, because the onEnter callback may lead to the sheet being
    // closed, and beginUnload would then report a cancel.
    onCanceled = false;
    setEnterButtonInteractable(false);
    equipSelectedCueball().done(whileLoaded(), [this] {
        const auto* const data = optionalLoadData<EquipmentSelectLoadData>();
        if (data && data->onEnter) data->onEnter();
    });
}

void EquipmentSelectModalController::onShowAll() {
    // The list opens after the pick has been dealt with, so it doesn't start from a ball that is
    // about to change.
    equipSelectedCueball().done(whileLoaded(), [] { openModal(TemplatePaths::CueBallEquipModal); });
}

void EquipmentSelectModalController::setEnterButtonInteractable(bool interactable) {
    enterButton->SetInteractable(interactable);
    // Once the button works again he is back to choosing, and closing the sheet counts as a cancel
    // again. This undoes what onEnter set.
    if (interactable) onCanceled = true;
}
