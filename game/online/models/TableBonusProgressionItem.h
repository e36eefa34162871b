// A table bonus at one level: how often it pays, and what.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"

struct TableBonusProgressionItem {
    static void describe(TypeDescription<TableBonusProgressionItem>& type);

    struct RewardWeightInfo {
        static void describe(TypeDescription<RewardWeightInfo>& type);
        CurrencyType currencyType{};
        int min = 0, max = 0, weight = 0;
    };

    TableBonusType tableBonusType{};
    int level = 0;
    int instances = 0;  // the upgrade points that this level takes
    std::optional<CurrencyPrice> purchaseCost;
    int frequency = 0;
    std::vector<RewardWeightInfo> rewardWeights;
    std::shared_ptr<TableBonusProgressionItem> nextLevelTableBonusProgressionItem;  // not in JSON

    const TableBonusProgressionItem* highestLevelTableBonusProgressionItem() const;
    static std::string getTableBonusName(TableBonusType type);
    std::string getTableBonusTypeName() const { return getTableBonusName(tableBonusType); }
};
