#include "game/features/home/screens/HomeBadges.h"

#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/store/api/PurchaseServiceApi.h"
#include "game/features/store/api/StoreLoadData.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/Store.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"

namespace {

using Ids = std::vector<std::string>;

template<class... Events>
void onAnyOf(const Owner& owner, const std::function<void()>& handler) {
    (EventHub::instance()->subscribe<Events>(owner, [handler](const Events&) { handler(); }), ...);
}

int unclaimedPurchases() {
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    return purchases ? purchases->getUnclaimedPurchaseCount() : 0;
}

bool isOfferedToAll(const StoreItemDefn& item, Instant now) {
    return item.storeItemType == "specialOffer" && !item.metadata.hidden &&
           (!item.expirationDT || item.expirationDT->toInstant() > now);
}

bool isOfferedToHim(const StoreItemDefn& item, Instant now) {
    const Store::OfferState* const state = currentUser()->store->offers.find(item.id);
    if (!state || !state->isActive()) return false;
    if (!state->durationInStore) return !item.metadata.origHidden;
    return item.metadata.origHidden && state->storeStartTime &&
           now < *state->storeStartTime + state->durationInStore->toDuration();
}

void addPurchasableParts(const InventoryTable& table, Ids& ids) {
    for (const auto& [type, part] : table.tableParts)
        for (const auto& level : part.levels)
            if (level.canBePurchased())
                ids.push_back(formatText("{0}-{1}-{2}", table.tableId, enumName(type), level.level));
}

}  // namespace

void GiftBadgeController::describe(TypeDescription<GiftBadgeController>& type) {
    type.name("GiftBadgeController").base<BadgeController>();
}

void GiftBadgeController::onWake() {
    BadgeController::onWake();
    EventHub::instance()->subscribe<UserGiftDataUpdatedEvent>(*this, [this](const auto& event) {
        Ids senders;
        for (const GiftEntry& gift : event.giftUserData->pendingGifts)
            if (gift.claimTime <= TimeUtil::now()) senders.push_back(gift.senderUserId);
        setAmountIfNeeded(PLAYER_PREF_KEY, std::move(senders));
    });
    onMarkSeen().add(*this, [this](BadgeController& seen) {
        if (dynamic_cast<GiftBadgeController*>(&seen)) setAmount(static_cast<int>(getUnseenItems().size()));
    });
}

void StoreBadgeController::describe(TypeDescription<StoreBadgeController>& type) {
    type.name("StoreBadgeController").base<BadgeController>();
}

void StoreBadgeController::onWake() {
    BadgeController::onWake();
    UIManager::instance()->storeBadgeController = this;
    EventHub::instance()->subscribe<StoreUserItemsUpdatedEvent>(*this, [this](const auto& event) {
        if (event.storeItems.empty()) return;
        storeItems = event.storeItems;
        rebuild();
    });
    onAnyOf<CueSchoolUpdatedEvent>(*this, [this] { rebuild(); });
    IUITimer::updateTimerPeriodically(*this, 1.5, lifeToken());
}

void StoreBadgeController::rebuild() {
    if (storeItems.empty()) return;
    const bool showsOffers = isFeatureUnlocked(CueSchoolUnlock::StoreSpecialOffers);
    const bool showsCues = isFeatureUnlocked(CueSchoolUnlock::StoreDailyCues);
    const Instant now = TimeUtil::now();
    Ids ids;
    for (const auto& item : storeItems) {
        const bool isOffer = isOfferedToAll(*item, now) || isOfferedToHim(*item, now);
        if ((showsOffers && isOffer) || (showsCues && item->storeItemType == "dailyCue")) ids.push_back(item->id);
    }
    const auto& season = currentUser()->rewardSeason->activeEntry;
    if (isFeatureUnlocked(CueSchoolUnlock::StoreKrellPass) && season && !season->boughtSeasonPass)
        ids.push_back(season->seasonId);
    setAmountIfNeeded(PLAYER_PREF_KEY, std::move(ids));
}

void StoreBadgeController::setAmount(int newAmount) {
    unClaimedPurchaseCount = unclaimedPurchases();
    BadgeController::setAmount(newAmount + unClaimedPurchaseCount);
}

void StoreBadgeController::onIntervalUpdate() {
    if (unclaimedPurchases() != unClaimedPurchaseCount) rebuild();
}

void StoreBadgeController::handleOnViewHide(UIView& view) {
    if (view.path == TemplatePaths::StoreScreen || view.path == TemplatePaths::StoreScreenModal ||
        view.path == TemplatePaths::FeaturedOffersModal)
        markSeen();
}

void TableBadgeController::describe(TypeDescription<TableBadgeController>& type) {
    type.name("TableBadgeController").base<BadgeController>();
}

void TableBadgeController::onWake() {
    BadgeController::onWake();
    onAnyOf<InventoryTableBonusesUpdatedEvent, InventoryTablesUpdatedEvent>(*this, [this] { rebuild(); });
}

void TableBadgeController::rebuild() {
    const Inventory& inventory = *currentUser()->inventory;
    Ids ids;
    for (const auto& [type, bonus] : inventory.tableBonuses)
        if (InventoryServiceApi::isInventoryTableBonusUpgradeableAndAffordable(bonus))
            ids.push_back(formatText("{0}-{1}", enumName(type), bonus->level));
    for (const auto& [id, table] : inventory.tables) {
        if (table->canBePurchased())
            ids.push_back(table->tableId);
        else
            addPurchasableParts(*table, ids);
    }
    setAmountIfNeeded(PLAYER_PREF_KEY, std::move(ids));
}

void TableBadgeController::handleOnViewHide(UIView& view) {
    if (view.path == TemplatePaths::TablesScreen) markSeen();
}

void EquipmentBadgeUIWidget::describe(TypeDescription<EquipmentBadgeUIWidget>& type) {
    type.name("EquipmentBadgeUIWidget").base<BadgeController>();
}

void EquipmentBadgeUIWidget::onWake() {
    BadgeController::onWake();
    onAnyOf<InventoryCuesUpdatedEvent>(*this, [this] { recount(); });
    EventBus& bus = EventBusRef::instance()->eventBus();
    bus.subscribe<InventoryCueViewedEvent>(*this, [this](const auto&) { recount(); });
    bus.subscribe<InventoryEquippedCueChanged>(*this, [this](const auto&) { recount(); });
}

void EquipmentBadgeUIWidget::recount() {
    int count = 0;
    for (const auto& [id, cue] : currentUser()->inventory->cues) count += cue->isNew(currentClientSettings());
    setAmount(count);
}
