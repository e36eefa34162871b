// The tables of the catalogue, and the parts with which some of them can be fitted.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"

struct TableItem {
    static void describe(TypeDescription<TableItem>& type);
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        int orderId = 0, foundInTour = 0;
        bool hidden = false;
    };

    std::string id, asset;
    std::optional<CurrencyPrice> purchaseCost;  // none: everybody owns it
    int shardsToUnlock = 0;
    bool configurable = false;
    MetaData metadata;

    std::string getName() const;
};

struct TablePartsItem {
    static void describe(TypeDescription<TablePartsItem>& type);
    std::string tableId;
    TablePartType tablePartType{};
    int level = 0;
    int instances = 0;  // the shards that it takes
    std::optional<CurrencyPrice> purchaseCost;
    bool unlockedByPrevious = false;

    std::string getName() const { return getName(tableId, tablePartType, level); }
    static std::string getName(const std::string& tableId, TablePartType tablePartType, int level);
};
