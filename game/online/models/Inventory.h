// The cues, cue balls, tables and table bonuses that a player owns. Each item's `config` is its row of the catalogue:
// null as it is read, and linked by the inventory service.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"

struct ClientSettings;

// What he takes to a match.
struct InventoryBag {
    static void describe(TypeDescription<InventoryBag>& type);
    std::string selectedCueId, selectedCueBallId, selectedTableId;
};

struct InventoryCue {
    static void describe(TypeDescription<InventoryCue>& type);
    static constexpr int DEFAULT_LEVEL = 1;

    std::string cueId;
    int level = 0, upgradePoints = 0;
    std::shared_ptr<CueProgressionItem> config;  // not in JSON; of its level

    bool isUpgradeableType() const { return config && config->cardType != CardType::beginner; }
    bool isLocked() const { return config && config->nextLevelCueProgressionItem && level < 1; }
    bool isUpgradeAvailable() const;
    bool hasSeenCue(const ClientSettings& settings) const;
    bool hasSeenCueUpgrade(const ClientSettings& settings) const;
    // He hasn't seen it, or an upgrade that he could make.
    bool isNew(const ClientSettings& settings) const;
};

struct InventoryCueBall {
    static void describe(TypeDescription<InventoryCueBall>& type);
    static constexpr const char* DEFAULT_CUEBALLID = "cueball_1";

    std::string cueBallId;
    int quantity = 0;
    std::optional<int> lastUsedIndex;
    std::shared_ptr<CueBallProgressionItem> config;  // not in JSON

    bool isFavoriteCueBall(const ClientSettings& settings) const;
};

struct InventoryTablePart {
    static void describe(TypeDescription<InventoryTablePart>& type);

    struct LevelInfo {
        static void describe(TypeDescription<LevelInfo>& type);
        int level = 0, tablePartShards = 0;
        bool purchased = false;

        // Not in JSON.
        std::shared_ptr<TablePartsItem> config;
        std::shared_ptr<TableItem> tableConfig;  // of the table that it belongs to

        bool isValid() const { return tableConfig && tableConfig->configurable; }
        bool isLocked() const { return !isValid() || !purchased; }
        bool canBeEquipped() const { return isValid() && (purchased || (config && !config->purchaseCost)); }
        bool canBePurchased() const;
    };

    std::vector<LevelInfo> levels;  // from level 1
    int selectedLevel = 0;

    const LevelInfo* getLevelInfo(int level) const;  // null when there is no such level
};

struct InventoryTable {
    static void describe(TypeDescription<InventoryTable>& type);
    std::string tableId;
    int tableShards = 0;
    bool purchased = false;
    OrderedMap<TablePartType, InventoryTablePart> tableParts;
    std::shared_ptr<TableItem> config;  // not in JSON

    bool canBeEquipped() const { return purchased || (config && !config->purchaseCost); }
    bool canBePurchased() const;
    // Its shards are all that it costs.
    bool canAutoUnlock() const { return canBePurchased() && config->purchaseCost->price <= 0; }
};

struct InventoryTableBonus {
    static void describe(TypeDescription<InventoryTableBonus>& type);
    static constexpr int DEFAULT_LEVEL = 1;

    TableBonusType tableBonusType{};
    int level = 0, upgradePoints = 0;
    bool disabled = false;
    std::shared_ptr<TableBonusProgressionItem> config;  // not in JSON; of its level

    bool canBeUpgraded() const;
};

struct Inventory {
    static void describe(TypeDescription<Inventory>& type);
    OrderedMap<std::string, std::shared_ptr<InventoryCue>> cues;
    OrderedMap<std::string, std::shared_ptr<InventoryCueBall>> cueBalls;
    OrderedMap<std::string, std::shared_ptr<InventoryTable>> tables;
    OrderedMap<TableBonusType, std::shared_ptr<InventoryTableBonus>> tableBonuses;
    std::vector<InventoryBag> bags;
    int selectedBagIndex = 0;

    // Throws when there is no bag of that index.
    InventoryBag& selectedBag();
    const InventoryBag& selectedBag() const { return const_cast<Inventory*>(this)->selectedBag(); }
    // Shares no item with this one, and keeps the links to the catalogue.
    std::shared_ptr<Inventory> clone() const;

private:
    void afterRead();
};
