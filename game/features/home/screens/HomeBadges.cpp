/*
 * Turns service data into the numbers on the menus' badges. The gift, news and table badges
 * subscribe as they wake, build a list of string ids from what an event or the inventory holds,
 * and pass it with their own preference key to the base class. The ids let it tell seen items from
 * new ones, so their format must stay stable. The social badge keeps no ids: it adds up two
 * neighbours whenever one of them changes.
 */
#include "game/features/home/screens/HomeBadges.h"

#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"

namespace {

using Ids = std::vector<std::string>;

// Subscribes once for each event type listed, through a fold over the comma operator. The handler
// gets no event, so it must read the current state for itself.
template<class... Events>
void onAnyOf(const Owner& owner, const std::function<void()>& handler) {
    (EventHub::instance()->subscribe<Events>(owner, [handler](const Events&) { handler(); }), ...);
}

// Gives each purchasable level an id of its own, made of table, part type and level. Level 3 of a
// part thus counts as new even when level 2 has been seen.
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
        // The sender's id stands for the gift. A gift whose claim time is still ahead is left out.
        for (const GiftEntry& gift : event.giftUserData->pendingGifts)
            if (gift.claimTime <= TimeUtil::now()) senders.push_back(gift.senderUserId);
        setAmountIfNeeded(PLAYER_PREF_KEY, std::move(senders));
    });
    // The badge that was marked may be of another kind, hence the cast; any gift badge will do,
    // not just this one. The senders' ids were handed over above and not kept, so the new amount
    // comes from the unseen items.
    onMarkSeen().add(*this, [this](BadgeController& seen) {
        if (dynamic_cast<GiftBadgeController*>(&seen)) setAmount(static_cast<int>(getUnseenItems().size()));
    });
}

void NewsBadgeController::describe(TypeDescription<NewsBadgeController>& type) {
    type.name("NewsBadgeController").base<BadgeController>();
}

void NewsBadgeController::onWake() {
    BadgeController::onWake();
    EventHub::instance()->subscribe<MessagingUpdatedEvent>(*this, [this](const MessagingUpdatedEvent& event) {
        // Each event replaces its own list and leaves the other one alone, so news and personal
        // messages can arrive in either order. Messages of other types are not counted.
        currentNewsitemIds.clear();
        for (const auto& message : event.messages)
            if (message->as<NewsMessageItem>() || message->as<RewardMessageItem>())
                currentNewsitemIds.push_back(message->id);
        recount();
    });
    EventHub::instance()->subscribe<UserMessagingUpdatedEvent>(*this, [this](const UserMessagingUpdatedEvent& event) {
        currentUserItemIds.clear();
        for (const UserMessageItem& message : event.messages) currentUserItemIds.push_back(message.id);
        recount();
    });
    onAnyOf<GlobalRewardsToClaimUpdatedEvent>(*this, [this] { recount(); });
    onMarkSeen().add(*this, [this](BadgeController& seen) {
        if (dynamic_cast<NewsBadgeController*>(&seen)) recount();
    });
}

// Joins three sources into one list: news, rewards granted by an admin, and personal messages.
// Without a reward service the rewards are left out and the rest still counts.
void NewsBadgeController::recount() {
    Ids ids = currentNewsitemIds;
    if (const auto* const rewards = ServiceLocator::safeGetService<RewardServiceApi>())
        for (const auto& grant : rewards->getAdminRewards()) ids.push_back(std::to_string(grant->grantId));
    ids.insert(ids.end(), currentUserItemIds.begin(), currentUserItemIds.end());
    setAmountIfNeeded(PLAYER_PREF_KEY, std::move(ids));
}

void SocialBadgeController::describe(TypeDescription<SocialBadgeController>& type) {
    type.name("SocialBadgeController").base<BadgeController>();
}

void SocialBadgeController::onWake() {
    BadgeController::onWake();
    EventBusRef::instance()->eventBus().subscribe<BadgeAmountUpdatedEvent>(*this, [this](const auto& event) {
        // Both badges must sit on this same object, since a change of either one reads both. With
        // 2 gifts and 3 news items the amount is 5. Changes of other badges, this one included,
        // are ignored.
        const BadgeController *const gifts = getComponent<GiftBadgeController>(),
                                     *const news = getComponent<NewsBadgeController>();
        if (event.badgeController == gifts || event.badgeController == news)
            setAmount(gifts->getAmount() + news->getAmount());
    });
}

void TableBadgeController::describe(TypeDescription<TableBadgeController>& type) {
    type.name("TableBadgeController").base<BadgeController>();
}

void TableBadgeController::onWake() {
    BadgeController::onWake();
    onAnyOf<InventoryTableBonusesUpdatedEvent, InventoryTablesUpdatedEvent, CueSchoolUpdatedEvent>(
        *this, [this] { rebuild(); });
}

// Cases bring parts for tables before the cue school opens them.
void TableBadgeController::rebuild() {
    // While the tables are locked the badge shows zero and no ids are handed on.
    if (!isFeatureUnlocked(CueSchoolUnlock::Tables)) return setAmount(0);
    const Inventory& inventory = *currentUser()->inventory;
    Ids ids;
    // The level is part of the id, so the same bonus at another level is an item of its own.
    for (const auto& [type, bonus] : inventory.tableBonuses)
        if (InventoryServiceApi::isInventoryTableBonusUpgradeableAndAffordable(bonus))
            ids.push_back(formatText("{0}-{1}", enumName(type), bonus->level));
    // A table that can be bought counts once, as itself. Its parts are looked at only when it
    // can't be.
    for (const auto& [id, table] : inventory.tables) {
        if (table->canBePurchased())
            ids.push_back(table->tableId);
        else
            addPurchasableParts(*table, ids);
    }
    setAmountIfNeeded(PLAYER_PREF_KEY, std::move(ids));
}

// Runs both when a view has shown and when it hides, so items that turn up while the tables are
// open are marked as seen too.
void TableBadgeController::handleOnViewHide(UIView& view) {
    if (view.path == TemplatePaths::TablesScreen) markSeen();
}

void EquipmentBadgeUIWidget::describe(TypeDescription<EquipmentBadgeUIWidget>& type) {
    type.name("EquipmentBadgeUIWidget").base<BadgeController>();
}
