#include "game/features/analytics/api/CurrencyAnalytics.h"

#include "engine/base/Exception.h"
#include "engine/math/Numbers.h"
#include "engine/types/EnumName.h"
#include "game/core/text/NumberExtensions.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/TableItem.h"

namespace GameAnalyticsUtils {

namespace {

const char* amountNameOf(CurrencyType currency) {
    using enum CurrencyType;
    constexpr std::pair<CurrencyType, const char*> names[] = {{RealMoney, "REAL_MONEY"},
                                                              {Premium, "GEMS"},
                                                              {Virtual, "COINS"},
                                                              {Tickets, "TICKETS"},
                                                              {TicketsH2H, "H2H_TICKETS"},
                                                              {TicketsBattle, "BATTLE_TICKETS"},
                                                              {TicketsTournament, "TOURNAMENT_TICKETS"},
                                                              {CheckpointChallengeToken, "CHECKPOINT_CHALLENGE_TOKEN"}};
    for (const auto& [type, name] : names)
        if (type == currency) return name;
    return nullptr;
}

void fillCurrencyPrices(Parameters& data, const std::vector<CurrencyPrice>& prices, bool isCost) {
    for (const auto& [price, currency] : prices) {
        const char* const stem = amountNameOf(currency);
        if (!stem) continue;
        const std::string name = std::string(stem) + (currency == CurrencyType::RealMoney ? ""
                                                      : isCost                            ? "_OUT"
                                                                                          : "_IN");
        if (data.getDictionary().find(name)) throw Exception("Two prices in one currency");
        const auto amount = static_cast<std::int64_t>(roundToEven(price));
        const bool isLong = currency == CurrencyType::Premium || currency == CurrencyType::Virtual;
        data.addIfMissing(name, isLong ? AnalyticsValue(amount) : AnalyticsValue(static_cast<int>(amount)));
    }
}

void setOrAdd(Parameters& data, const std::string& key, std::int64_t count) {
    AnalyticsValue* const value = data.getDictionary().find(key);
    if (!value) return data.addIfMissing(key, count);
    if (auto* const sum = std::get_if<std::int64_t>(&value->content)) *sum += count;
}

std::string getTablePartShardKey(const std::string& table, TablePartType part) {
    return "TABLE_PART_SHARD_ITEM." + table + '.' + enumName(part);
}

void addTablePack(Parameters& data, const TablePack& pack) {
    if (pack.tablePartType) {
        if (!pack.table.empty()) setOrAdd(data, getTablePartShardKey(pack.table, *pack.tablePartType), pack.count);
    } else if (pack.tableBonusType) {
        setOrAdd(data,
                 "TABLE_BONUS_SHARD_ITEM." + enumName(*pack.tableBonusType) + '.' + std::to_string(pack.tablePartLevel),
                 pack.count);
    } else {
        setOrAdd(data, "TABLE_SHARD_ITEM." + pack.table, pack.count);
    }
}

void fillRewardedItems(Parameters& data, const RewardedItem& item) {
    for (const auto& [name, amount] : {std::pair("REWARD_VIRTUAL", item.virtualCoins),
                                       {"REWARD_PREMIUM", item.premium},
                                       {"REWARD_TICKETS", item.tickets},
                                       {"REWARD_TICKETS_H2H", item.ticketsH2H},
                                       {"REWARD_TICKETS_BATTLE", item.ticketsBattle},
                                       {"REWARD_TICKETS_TOURNAMENT", item.ticketsTournament},
                                       {"REWARD_SEASON_POINTS", item.rewardSeasonPoints}})
        if (amount > 0) setOrAdd(data, name, amount);
    for (const TablePack& pack : item.tablePacks) addTablePack(data, pack);
    for (const CueBallCardPack& pack : item.cueBallCardPacks)
        if (!pack.cueBall.empty()) setOrAdd(data, "CUEBALL_ITEM." + pack.cueBall, pack.count);
    for (const CueCardPack& pack : item.cueCardPacks)
        if (!pack.cue.empty()) setOrAdd(data, "CUE_ITEM." + pack.cue, pack.count);
}

void fillFlow(Parameters& data, const std::vector<CurrencyPrice>& prices, const std::string& source,
              const std::string& location, bool isCost) {
    data.addDictionary({{"SOURCE", source}, {"LOCATION_OPENED", location}, {"IS_FREE", !isCost}});
    fillCurrencyPrices(data, prices, isCost);
}

}  // namespace

void sendAnalyticsCurrencyFlow(const std::vector<CurrencyPrice>& prices, const std::string& source,
                               const std::string& location, bool isCost, const AnalyticsParameters& own) {
    report("currency-flow", [&](Parameters& data) {
        data.addDictionary(own);
        fillFlow(data, prices, source, location, isCost);
    });
}

void sendAnalyticsPurchaseInfo(const std::vector<CurrencyPrice>& prices, const std::vector<RewardedItem>& received,
                               const std::string& source, const std::string& location) {
    report("currency-flow", [&](Parameters& data) {
        fillFlow(data, prices, source, location, true);
        for (const RewardedItem& item : received) fillRewardedItems(data, item);
    });
}

void sendAnalyticsH2HMatchResultEvent(const std::string& result, std::int64_t coinsWon, int netCoins,
                                      std::int64_t currentCoins, TourType tourType) {
    report("match-result-rewards", [&](Parameters& data) {
        const double percentage = currentCoins < 1 ? 0 : std::abs(netCoins) * 100.0 / static_cast<double>(currentCoins);
        data.addDictionary({{"MATCH_RESULTS", result},
                            {"COINS_NET", netCoins},
                            {"TOTAL_COINS", currentCoins},
                            {"COINS_NET_PERCENTAGE", percentage},
                            {"MODE", getH2HGameMode(tourType)}});
        std::vector<CurrencyPrice> won;
        if (coinsWon > 0) won.push_back({static_cast<float>(coinsWon), CurrencyType::Virtual});
        fillFlow(data, won, "match-results", getLocationName("h2h-match"), false);
    });
}

void sendRewardedItemAnalyticsData(const std::string& eventName, const RewardedItem& received,
                                   const std::string& locationOpened, const std::string& source,
                                   std::optional<BagType> bagType) {
    report(eventName, [&](Parameters& data) {
        data.addDictionary({{"SOURCE", source}, {"LOCATION_OPENED", locationOpened}});
        if (bagType) data.addIfMissing("CHEST_TYPE", enumName(*bagType));
        fillRewardedItems(data, received);
    });
}

void sendAnalyticsTablePartPurchase(const std::string& tableId, TablePartType partType, int level) {
    report("purchase-table-part", [&](Parameters& data) {
        data.addDictionary({{"SOURCE", "table-screen"}, {"LOCATION_OPENED", getLocationName("table-screen")}});
        for (const auto& part : currentGameData()->tableParts) {
            if (part->tableId != tableId || part->tablePartType != partType || part->level != level) continue;
            if (const auto& cost = part->purchaseCost)
                data.addDictionary(
                    {{"PRICE", toCulturalInvariantString(cost->price)}, {"CURRENCY", enumName(cost->currency)}});
            break;
        }
        data.addIfMissing("WHAT", getTablePartShardKey(tableId, partType));
    });
}

void sendAnalyticsPurchaseConfirmAsk(const std::string& itemName, const std::string& itemType,
                                     const std::vector<CurrencyPrice>& costs) {
    report("purchase-confirm-ask", [&](Parameters& data) {
        data.addDictionary({{"ITEM_NAME", itemName},
                            {"ITEM_TYPE", itemType.empty() ? "unknown" : itemType},
                            {"ITEM_COST", costs.empty() ? "unknown" : toCulturalInvariantString(costs[0].price)},
                            {"CURRENCY_TYPE", costs.empty() ? "unknown" : enumName(costs[0].currency)}});
    });
    sendUniqueTimeBasedAnalyticsEventIfNecessary("purchase-confirm-ask-d1");
}

}  // namespace GameAnalyticsUtils
