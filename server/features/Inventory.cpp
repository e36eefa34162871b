// What a player takes to his matches, and how he improves it. Asking for what he has already changes nothing and costs
// nothing: a second device, or a second screen, may be a moment behind.
#include "game/online/models/Inventory.h"

#include <cmath>

#include "game/features/battles/api/BattleUserData.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

// A reference into the user himself: what the commands change through it needs no writing back.
Inventory& inventoryOf(Transaction& tx) { return *tx.user().inventory; }

// Takes pieces and money together. The pieces are checked before the charge and taken after it, so
// too few pieces cost no money.
void spend(Transaction& tx, int& pieces, int needed, const CurrencyPrice& price) {
    require(pieces >= needed, "NOT_ENOUGH_PIECES");
    // The price is a float, so it is rounded to the nearest whole amount: 99.9999 charges 100,
    // where a cast would charge 99.
    charge(tx.user(), price.currency, std::llround(price.price));
    pieces -= needed;
}

template<class Row>
const Row& nextLevel(const std::vector<std::shared_ptr<Row>>& ladder, int level, int askedLevel) {
    // Levels can't be skipped: from level 3 only 4 may be asked for. At the top of the ladder the
    // row is missing, which is refused with the same code.
    require(askedLevel == level + 1, "WRONG_LEVEL");
    return need(firstWhere(ladder, &Row::level, askedLevel), "WRONG_LEVEL");
}

// ---- cues and cue balls ----

UpdatedBagResult selectCue(Transaction& tx, const SelectCueParams& asked) {
    Inventory& inventory = inventoryOf(tx);
    // A cue that he doesn't own has a record too, with a lower level, so finding it isn't enough.
    require(need(inventory.cues, asked.cueId).level >= InventoryCue::DEFAULT_LEVEL, "NOT_OWNED");
    inventory.selectedBag().selectedCueId = asked.cueId;
    return {inventory.selectedBag()};
}

// The step from level 0 unlocks it.
UpdatedCueResult upgradeCue(Transaction& tx, const UpgradeCueParams& asked) {
    InventoryCue& cue = need(inventoryOf(tx).cues, asked.cueId);
    // When a request is repeated after it has succeeded, the levels are equal, and the cue is
    // returned without a second payment.
    if (asked.level != cue.level) {
        const auto& ladder = need(tx.catalogue().global().cueProgressionConfig.find(cue.cueId));
        const CueProgressionItem& next = nextLevel(ladder, cue.level, asked.level);
        spend(tx, cue.upgradePoints, next.instances, {static_cast<float>(next.cost), CurrencyType::Virtual});
        cue.level = next.level;
    }
    // The result gets a copy of the cue, not a pointer to the one in the inventory.
    return {std::make_shared<InventoryCue>(cue)};
}

// The last one of its kind is his until he leaves the table that has been charged for it. Only a head-to-head match
// plays with what his bag holds, so no other table's ball gets into it.
bool isCharged(const User& user, const std::string& cueBallId) {
    // Takes a pointer to any kind of table. Null means that he isn't at one.
    const auto isOf = [&](const auto& table) { return table && table->consumedCueBallId == cueBallId; };
    const auto isOfAny = [&](const auto& entries) {
        return std::ranges::any_of(entries, [&](const auto& entry) { return isOf(entry.second.activeMatch); });
    };
    // While a head-to-head match is on, it alone decides. If it has used ball A and his tournament
    // ball B, and none of either is left, he may select A but not B.
    if (const auto& match = user.h2hUserData->activeMatch) return isOf(match);
    return isOf(user.campaignUserData->activeChallenge) || isOfAny(user.tournamentUserData->activeEntries) ||
           isOfAny(user.battleUserData->activeEntries);
}

// An honest client may ask for one that has just been used up: his bag then stays as it is.
UpdatedBagResult selectCueBall(Transaction& tx, const SelectCueBallParams& asked) {
    Inventory& inventory = inventoryOf(tx);
    // The quantity is looked at first, and the tables matter only when none is left. A cue ball id
    // that the inventory doesn't know is still refused by need.
    if (need(inventory.cueBalls, asked.cueBallId).quantity >= 1 || isCharged(tx.user(), asked.cueBallId))
        inventory.selectedBag().selectedCueBallId = asked.cueBallId;
    return {inventory.selectedBag()};
}

// ---- tables ----

UpdatedBagResult selectTable(Transaction& tx, const TableIdParams& asked) {
    Inventory& inventory = inventoryOf(tx);
    require(need(inventory.tables, asked.tableId).purchased, "NOT_OWNED");
    inventory.selectedBag().selectedTableId = asked.tableId;
    return {inventory.selectedBag()};
}

UpdatedBagResult purchaseTable(Transaction& tx, const TableIdParams& asked) {
    InventoryTable& table = need(inventoryOf(tx).tables, asked.tableId);
    const TableItem& item = need(tx.catalogue().global().tables, asked.tableId);
    // std::exchange sets the flag and returns the old value, so a table that was already his skips
    // the payment.
    if (!std::exchange(table.purchased, true))
        spend(tx, table.tableShards, item.shardsToUnlock, need(item.purchaseCost, "NOT_FOR_SALE"));
    return {inventoryOf(tx).selectedBag()};
}

// Refuses a table or a part that the inventory doesn't have, so callers can use the reference at
// once.
InventoryTablePart& partOf(Transaction& tx, const TablePartParams& asked) {
    return need(need(inventoryOf(tx).tables, asked.tableId).tableParts.find(asked.tablePartType));
}

// Level 0 comes with the table.
bool ownsLevel(const InventoryTablePart& part, int level) {
    // Level 0 is answered before the lookup, as it has no LevelInfo. Any other level without one
    // is refused rather than reported as not owned.
    return level == 0 || need(part.getLevelInfo(level), "WRONG_LEVEL").purchased;
}

UpdatedBagResult selectTablePart(Transaction& tx, const TablePartParams& asked) {
    InventoryTablePart& part = partOf(tx, asked);
    // Any owned level will do, so he can go back to a lower one.
    require(ownsLevel(part, asked.level), "NOT_OWNED");
    part.selectedLevel = asked.level;
    return {inventoryOf(tx).selectedBag()};
}

UpdatedBagResult purchaseTablePart(Transaction& tx, const TablePartParams& asked) {
    InventoryTablePart& part = partOf(tx, asked);
    if (!ownsLevel(part, asked.level)) {
        const auto isAsked = [&](const std::shared_ptr<TablePartsItem>& row) {
            return row->tableId == asked.tableId && row->tablePartType == asked.tablePartType &&
                   row->level == asked.level;
        };
        // firstWhere compares what isAsked returns with its last argument, hence the true.
        const TablePartsItem& item = need(firstWhere(tx.catalogue().global().tableParts, isAsked, true));
        // For level 1 the previous one is level 0, which is always owned. Rows without the flag
        // can be bought in any order.
        require(!item.unlockedByPrevious || ownsLevel(part, asked.level - 1), "WRONG_LEVEL");
        // Level 1 is at index 0, so level 3 is at index 2. ownsLevel has already refused a level
        // without info, and level 0 never gets here.
        InventoryTablePart::LevelInfo& level = part.levels[asked.level - 1];
        // The shards belong to this one level of the part, and those of other levels don't help to
        // pay for it.
        spend(tx, level.tablePartShards, item.instances, need(item.purchaseCost, "NOT_FOR_SALE"));
        level.purchased = true;
    }
    return {inventoryOf(tx).selectedBag()};
}

// ---- table bonuses ----

UpdatedTableBonusResult upgradeTableBonus(Transaction& tx, const UpgradeTableBonusParams& asked) {
    InventoryTableBonus& bonus = need(inventoryOf(tx).tableBonuses, asked.tableBonusType);
    // Works as in upgradeCue, except that a row may lack a price, and is then refused before any
    // pieces are taken.
    if (asked.level != bonus.level) {
        const auto& ladder = need(tx.catalogue().global().tableBonusProgressionConfig.find(asked.tableBonusType));
        const TableBonusProgressionItem& next = nextLevel(ladder, bonus.level, asked.level);
        spend(tx, bonus.upgradePoints, next.instances, need(next.purchaseCost, "NOT_FOR_SALE"));
        bonus.level = next.level;
    }
    return {std::make_shared<InventoryTableBonus>(bonus)};
}

UpdatedTableBonusResult setTableBonusState(Transaction& tx, const SetTableBonusStateParams& asked) {
    InventoryTableBonus& bonus = need(inventoryOf(tx).tableBonuses, asked.tableBonusType);
    // Sets the state that was asked for instead of toggling it, so a repeated request does no
    // harm. The level stays as it is.
    bonus.disabled = asked.disabled;
    return {std::make_shared<InventoryTableBonus>(bonus)};
}

}  // namespace

void addInventory(Routes& routes) {
    routes.command<SelectCueCommand>(selectCue);
    routes.command<UpgradeCueCommand>(upgradeCue);
    routes.command<SelectCueBallCommand>(selectCueBall);
    routes.command<SelectTableCommand>(selectTable);
    routes.command<PurchaseTableCommand>(purchaseTable);
    routes.command<SelectTablePartCommand>(selectTablePart);
    routes.command<PurchaseTablePartCommand>(purchaseTablePart);
    routes.command<UpgradeTableBonusCommand>(upgradeTableBonus);
    routes.command<SetTableBonusStateCommand>(setTableBonusState);
}

}  // namespace server
