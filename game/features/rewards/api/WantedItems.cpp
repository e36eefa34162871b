/*
 * Works out what a player still lacks by setting the catalogue in GlobalGameData against his
 * Inventory, changing neither. Tables come out as a list of packs, cues and bonuses as a number of
 * pieces.
 */
#include "game/features/rewards/api/WantedItems.h"

#include <algorithm>

#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"

static bool hasEnough(const InventoryTable& table, const TablePartsItem& part) {
    const InventoryTablePart* const owned = table.tableParts.find(part.tablePartType);
    const InventoryTablePart::LevelInfo* const level = owned ? owned->getLevelInfo(part.level) : nullptr;
    // Without an entry for the part or for this level he has none of it, so it counts as lacking.
    return level && (level->purchased || level->tablePartShards >= part.instances);
}

std::vector<TablePack> wantedShards(const GlobalGameData& global, const Inventory& inventory, int tour, int count) {
    std::vector<TablePack> wanted;
    for (const auto& [id, table] : global.tables) {
        if (!table->configurable || table->metadata.foundInTour > tour) continue;
        const auto* const owned = inventory.tables.find(id);
        // The table itself comes first: its parts are looked at only once it is bought or its
        // shards reach shardsToUnlock.
        if (!owned || (!(*owned)->purchased && (*owned)->tableShards < table->shardsToUnlock)) {
            wanted.push_back({id, std::nullopt, std::nullopt, 1, count});
            continue;
        }
        for (const auto& part : global.tableParts) {
            if (part->tableId == id && !hasEnough(**owned, *part))
                wanted.push_back({id, part->tablePartType, std::nullopt, part->level, count});
        }
    }
    return wanted;
}

// Owned is null as long as he has none of it.
template<class Row, class Item>
static int wantedPieces(const std::vector<std::shared_ptr<Row>>& ladder, const std::shared_ptr<Item>* owned) {
    // What he holds starts as a debt against the levels above his own. At level 2 with 30 points,
    // and 50 and 100 needed for levels 3 and 4, that is 120; at the top level it would be -30,
    // which becomes 0.
    int wanted = owned ? -(*owned)->upgradePoints : 0;
    for (const auto& row : ladder)
        if (row->level > (owned ? (*owned)->level : 0)) wanted += row->instances;
    return std::max(wanted, 0);
}

int wantedCards(const GlobalGameData& global, const Inventory& inventory, const std::string& cueId) {
    return wantedPieces(global.cueProgressionConfig.at(cueId), inventory.cues.find(cueId));
}

int wantedPoints(const GlobalGameData& global, const Inventory& inventory, TableBonusType bonus) {
    return wantedPieces(global.tableBonusProgressionConfig.at(bonus), inventory.tableBonuses.find(bonus));
}
