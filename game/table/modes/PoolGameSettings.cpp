/*
 * Works out which table a match loads, with which part levels, and how fast shots are played back.
 * The factories find a catalogue item through findTable and pair it with levels from an inventory,
 * with the best levels, or with none. The playback speed starts at its default and is replaced by
 * the first server update that carries data.
 */
#include "game/table/modes/PoolGameSettings.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "game/core/events/EventHub.h"
#include "game/online/Current.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"

namespace {

constexpr int bestPartLevel = 4;

// The pointer to member lets one search serve both ids and asset names.
std::shared_ptr<const TableItem> findTable(std::string TableItem::* field, const std::string& wanted) {
    if (const auto catalogue = currentGameData())
        for (const auto& [id, table] : catalogue->tables)
            if (table && (*table).*field == wanted) return table;
    // Reached when no catalogue is loaded as well as when no entry matches.
    throw Exception("The catalogue has no table " + wanted);
}

}  // namespace

TableSceneLoaderInfo TableSceneLoaderInfo::createFromInventoryTable(const InventoryTable& inventoryTable) {
    OrderedMap<TablePartType, int> levels;
    for (const auto& [type, part] : inventoryTable.tableParts) levels.set(type, part.selectedLevel);
    return {inventoryTable.config, levels};
}

TableSceneLoaderInfo TableSceneLoaderInfo::createFromInventory(const Inventory& inventory, const std::string& tableId) {
    const auto table = findTable(&TableItem::id, tableId);
    const auto* const owned = inventory.tables.find(tableId);
    // The catalogue is searched before ownership is looked at, so an unknown id throws even for a
    // table that the player doesn't own.
    if (!table->configurable || !owned) return {table};
    return {table, createFromInventoryTable(**owned).tablePartTypeLevelIndexMap};
}

TableSceneLoaderInfo TableSceneLoaderInfo::createFromUsersSelectedTable() {
    const Inventory& inventory = *currentUser()->inventory;
    return createFromInventory(inventory, inventory.selectedBag().selectedTableId);
}

TableSceneLoaderInfo TableSceneLoaderInfo::createFromDefaultTable() { return {findTable(&TableItem::asset, "Arena")}; }

TableSceneLoaderInfo TableSceneLoaderInfo::createFromTableId(const std::string& tableId) {
    using enum TablePartType;
    OrderedMap<TablePartType, int> levels;
    for (const TablePartType type : {cornerPocket, sidePocket, felt, bumper, frame}) levels.set(type, bestPartLevel);
    return {findTable(&TableItem::id, tableId), levels};
}

TableSceneLoaderInfo TableSceneLoaderInfo::createForFTUE() {
    return createFromTableId(PoolGameSettings::FTUE_TABLE_ID);
}

// The server's speed is taken once a run.
void PoolGameSettings::onFirstFrame() {
    using Update = GlobalDataServiceApi::DataUpdatedEvent;
    if (EventHub::instanceInvalid()) return;
    EventHub::instance()->subscribe<Update>(*this, [this](const Update& update) {
        if (!update.data) return;
        setSimPlaybackSpeedScale(update.data->simPlaybackSpeed());
        // An update without data returns earlier and keeps the subscription, so a later one can
        // still set the speed.
        EventHub::instance()->unsubscribe(*this);
    });
}

// A scale of 0.5 becomes 1 and 3 becomes 2.
void PoolGameSettings::setSimPlaybackSpeedScale(float scale) { playbackSpeed = std::clamp(scale, 1.0f, 2.0f); }

// Size 7 gives an empty suffix, 9 gives "9Foot".
std::string PoolGameSettings::getTableFolderSuffix(int size) {
    return size == MIN_TABLE_SIZE ? "" : std::to_string(size) + "Foot";
}
