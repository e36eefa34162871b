/*
 * Adds up the store's badge from two sources: ids of offers that are on sale to the player, and
 * purchases waiting to be claimed. The last item list received is kept, and every event that can
 * change what is on offer leads to rebuild(), which gathers the ids again and passes them to the
 * base class. Unclaimed purchases have no event here, so a timer polls their count. Leaving a
 * store screen marks the ids as seen.
 */
#include "game/features/store/widgets/StoreBadgeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"

namespace {

int unclaimedPurchases() {
    // The purchase service may be absent, which counts as none.
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    return purchases ? purchases->getUnclaimedPurchaseCount() : 0;
}

bool isOfferedToAll(const StoreItemDefn& item, Instant now) {
    // An item without an expiration date stays on offer, whereas shouldShowStoreItemDefn refuses
    // one.
    return item.storeItemType == "specialOffer" && !item.metadata.hidden &&
           (!item.expirationDT || item.expirationDT->toInstant() > now);
}

bool isOfferedToHim(const StoreItemDefn& item, Instant now) {
    const Store::OfferState* const state = currentUser()->store->offers.find(item.id);
    if (!state || !state->isActive()) return false;
    // Two kinds of personal offer: without a duration the item must not have been hidden
    // originally; with one it must have been, and its own clock decides. Started at 10:00 for 2
    // hours, it counts until just before 12:00.
    if (!state->durationInStore) return !item.metadata.origHidden;
    return item.metadata.origHidden && state->storeStartTime &&
           now < *state->storeStartTime + state->durationInStore->toDuration();
}

}  // namespace

void StoreBadgeController::describe(TypeDescription<StoreBadgeController>& type) {
    type.name("StoreBadgeController").base<BadgeController>();
}

bool StoreBadgeController::isUnseen(const std::string& id) {
    const UIManager* const ui = UIManager::instance();
    return ui && ui->storeBadgeController && ui->storeBadgeController->isItemUnseen(id);
}

void StoreBadgeController::onWake() {
    BadgeController::onWake();
    // isUnseen finds the badge through this pointer, and answers false until it is set.
    UIManager::instance()->storeBadgeController = this;
    EventHub::instance()->subscribe<StoreUserItemsUpdatedEvent>(*this, [this](const auto& event) {
        // An empty list is ignored and the earlier one kept, so the badge doesn't drop to nothing.
        if (event.storeItems.empty()) return;
        storeItems = event.storeItems;
        rebuild();
    });
    EventHub::instance()->subscribe<StoreUserDataUpdatedEvent>(*this, [this](const auto&) { rebuild(); });
    EventHub::instance()->subscribe<CueSchoolUpdatedEvent>(*this, [this](const auto&) { rebuild(); });
    EventHub::instance()->subscribe<UserRewardSeasonDataUpdatedEvent>(*this, [this](const auto&) { rebuild(); });
    IUITimer::updateTimerPeriodically(*this, 1.5, lifeToken());
}

void StoreBadgeController::rebuild() {
    // The other events can arrive before the first list of items; there is nothing to count until
    // then.
    if (storeItems.empty()) return;
    const bool showsOffers = isFeatureUnlocked(CueSchoolUnlock::StoreSpecialOffers);
    const bool showsCues = isFeatureUnlocked(CueSchoolUnlock::StoreDailyCues);
    const Instant now = TimeUtil::now();
    std::vector<std::string> ids;
    for (const auto& item : storeItems) {
        const bool isOffer = isOfferedToAll(*item, now) || isOfferedToHim(*item, now);
        if ((showsOffers && isOffer) || (showsCues && item->storeItemType == "dailyCue")) ids.push_back(item->id);
    }
    // The season's id joins the item ids, so the pass is counted like one more offer. The active
    // entry is read only after isSeasonPassForSale has agreed.
    if (isFeatureUnlocked(CueSchoolUnlock::StoreKrellPass) && isSeasonPassForSale())
        ids.push_back(currentUser()->rewardSeason->activeEntry->seasonId);
    setAmountIfNeeded(PLAYER_PREF_KEY, std::move(ids));
}

void StoreBadgeController::setAmount(int newAmount) {
    // Remembers the count that went into the badge, for onIntervalUpdate to compare with. Three
    // new offers and one unclaimed purchase show 4.
    unClaimedPurchaseCount = unclaimedPurchases();
    BadgeController::setAmount(newAmount + unClaimedPurchaseCount);
}

void StoreBadgeController::onIntervalUpdate() {
    if (unclaimedPurchases() != unClaimedPurchaseCount) rebuild();
}

void StoreBadgeController::handleOnViewHide(UIView& view) {
    // Done on hiding rather than on opening, so items can still be told apart as unseen while he
    // looks at them.
    if (view.path == TemplatePaths::StoreScreen || view.path == TemplatePaths::StoreScreenModal ||
        view.path == TemplatePaths::FeaturedOffersModal)
        markSeen();
}
