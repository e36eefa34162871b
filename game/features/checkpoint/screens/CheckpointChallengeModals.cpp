/*
 * Sells packs of lives for a stage, and shows a challenge's logo on its info screen. When the shop
 * loads, it deals the stage's store ids out to its slots. A tap on a slot goes up to the shop's
 * doPurchase(), which checks that the player can pay, checks out, tells the opener and closes.
 * Both screens get what they show as load data, and report to analytics that they were entered.
 */
#include "game/features/checkpoint/screens/CheckpointChallengeModals.h"

#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/ui/widgets/WebImage.h"

using Offer = CheckpointChallengePurchaseItem;
using Shop = CheckpointChallengePurchaseModalController;
using Info = CheckpointChallengeInfoModalController;

void CheckpointChallengePurchaseItem::describe(TypeDescription<CheckpointChallengePurchaseItem>& type) {
    type.name("CheckpointChallengePurchaseItem")
        .base<Component>()
        .field("quantityText", &Offer::quantityText, required)
        .field("buttonCostText", &Offer::buttonCostText, required)
        .operation("onPurchase", &Offer::onPurchase);
}

void CheckpointChallengePurchaseItem::setData(std::shared_ptr<StoreItemDefn> storeItemDefn) {
    // Stored even when null, so that a slot that is used again doesn't keep its old pack.
    storeItem = std::move(storeItemDefn);
    object().setActive(storeItem != nullptr);
    if (!storeItem) return;
    const auto& things = storeItem->metadata.items;
    // Only the first thing in the pack gives the number; a pack without any leaves the text blank.
    quantityText->setText(things.empty() ? "" : localizedNumber(things.front().quantity));
    buttonCostText->setText(StoreUIUtil::getStoreItemButtonText(*storeItem, true));
}

// The slot must sit below the shop in the scene, as it finds it through its parents.
void CheckpointChallengePurchaseItem::onPurchase() { getComponentInParent<Shop>()->doPurchase(storeItem).forget(); }

void CheckpointChallengePurchaseModalController::describe(
    TypeDescription<CheckpointChallengePurchaseModalController>& type) {
    type.name("CheckpointChallengePurchaseModalController")
        .base<UIScreen>()
        .field("purchaseItems", &Shop::purchaseItems);
}

void CheckpointChallengePurchaseModalController::afterLoad() {
    UIScreen::afterLoad();
    const LoadData& data = loadData<LoadData>();
    const std::vector<std::string>& ids = data.checkpointStage.purchaseLifeStoreIds;
    // Slots and ids are matched by position. With three slots and two ids the third gets null and
    // hides; ids beyond the last slot aren't shown.
    for (std::size_t i = 0; i < purchaseItems.size(); ++i)
        purchaseItems[i]->setData(i < ids.size() ? storeService().getItemDefn(ids[i]) : nullptr);
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::LOCATION, AnalyticsWord::CHECKPOINT_CHALLENGE_ENERGY},
                                              {AnalyticsKey::WHAT, enumName(data.eventTourType)}});
}

Task<> CheckpointChallengePurchaseModalController::doPurchase(std::shared_ptr<StoreItemDefn> storeItem) {
    // A second tap while a purchase runs ends here, as the exchange tests and sets the flag in one
    // step.
    if (std::exchange(isBuying, true)) co_return;
    // Copied before the first wait, because the load data may be gone with the screen when the
    // purchase ends.
    const auto onDone = loadData<LoadData>().onDonePurchaseAction;
    bool isBought = co_await canPayFor(storeItem) && isAlive();
    if (isBought) {
        // Held to the end of this block, so for the whole checkout, but not while canPayFor() is
        // awaited.
        const InputLock lock = lockInput(PURCHASE_LOCK, LockVisual::none);
        isBought = (co_await checkOut(storeItem, "side-event-energy", "side_event")).has_value();
    }
    // A purchase that fails lets him try again. After a success the flag stays set, so that no
    // second one starts while the screen closes.
    isBuying = isBought;
    // The opener is told even if the screen has gone meanwhile, since the lives are bought; only
    // dismiss() needs it alive.
    if (isBought && onDone) onDone();
    if (isBought && isAlive()) dismiss();
}

void CheckpointChallengeInfoModalController::describe(TypeDescription<CheckpointChallengeInfoModalController>& type) {
    type.name("CheckpointChallengeInfoModalController")
        .base<UIScreen>()
        .field("headerLogoImage", &Info::headerLogoImage, required);
}

void CheckpointChallengeInfoModalController::afterLoad() {
    UIScreen::afterLoad();
    const UserCheckpointChallenge& run = loadData<UserCheckpointChallenge>();
    // With no address, or when loading fails, the image is left as it is.
    if (!run.logoImageUrl().empty()) headerLogoImage->setImageUrl(run.logoImageUrl()).fail(*this, [] {});
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::LOCATION, AnalyticsWord::CHECKPOINT_CHALLENGE_INFO},
                                              {AnalyticsKey::WHAT, enumName(run.config->tourType)}});
}
