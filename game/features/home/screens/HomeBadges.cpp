#include "game/features/home/screens/HomeBadges.h"

#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/ui/framework/UIManager.h"

namespace {

using Ids = std::vector<std::string>;

template<class... Events>
void onAnyOf(const Owner& owner, const std::function<void()>& handler) {
    (EventHub::instance()->subscribe<Events>(owner, [handler](const Events&) { handler(); }), ...);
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
