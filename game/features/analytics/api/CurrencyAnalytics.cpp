/*
 * Turns prices, rewards and match results into the parameters of currency events. The public
 * functions hand a builder to `report`, and the builder fills one `Parameters` object through the
 * helpers of the unnamed namespace: fillFlow for source, location and prices, fillRewardedItems
 * for what was received. Repeats are treated differently: a second price in one currency throws
 * and the event is lost, while repeated rewards are summed under one key. The builders run before
 * `report` returns, so they can capture the arguments by reference.
 */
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

// What he pays, and what he gets.
const std::pair<const char*, const char*>* amountNamesOf(CurrencyType currency) {
    using enum CurrencyType;
    // Static because a pointer into the table is returned. A currency without a row gives null,
    // and fillCurrencyPrices then leaves its price out, so a new currency needs a row here to be
    // reported. Real money has the same name both ways.
    static constexpr std::pair<CurrencyType, std::pair<const char*, const char*>> names[] = {
        {RealMoney, {Key::REAL_MONEY, Key::REAL_MONEY}},
        {Premium, {Key::GEMS_OUT, Key::GEMS_IN}},
        {Virtual, {Key::COINS_OUT, Key::COINS_IN}},
        {Tickets, {Key::TICKETS_OUT, Key::TICKETS_IN}},
        {TicketsH2H, {Key::H2H_TICKETS_OUT, Key::H2H_TICKETS_IN}},
        {TicketsBattle, {Key::BATTLE_TICKETS_OUT, Key::BATTLE_TICKETS_IN}},
        {TicketsTournament, {Key::TOURNAMENT_TICKETS_OUT, Key::TOURNAMENT_TICKETS_IN}},
        {CheckpointChallengeToken, {Key::CHECKPOINT_CHALLENGE_TOKEN_OUT, Key::CHECKPOINT_CHALLENGE_TOKEN_IN}}};
    for (const auto& [type, pair] : names)
        if (type == currency) return &pair;
    return nullptr;
}

void fillCurrencyPrices(Parameters& data, const std::vector<CurrencyPrice>& prices, bool isCost) {
    for (const auto& [price, currency] : prices) {
        const auto* const names = amountNamesOf(currency);
        if (!names) continue;
        const char* const name = isCost ? names->first : names->second;
        // The lookup also finds names that were put in earlier, so `own` of
        // sendAnalyticsCurrencyFlow must not hold an amount key that a price will use.
        if (data.getDictionary().find(name)) throw Exception("Two prices in one currency");
        const auto amount = static_cast<std::int64_t>(roundToEven(price));
        const bool isLong = currency == CurrencyType::Premium || currency == CurrencyType::Virtual;
        data.addIfMissing(name, isLong ? AnalyticsValue(amount) : AnalyticsValue(static_cast<int>(amount)));
    }
}

// Rewards of one kind add up: 100 coins in one item and 50 in the next give a single 150. Only a
// 64-bit value is added to; if the key holds another type, it keeps its value and the count is not
// added.
void setOrAdd(Parameters& data, const std::string& key, std::int64_t count) {
    AnalyticsValue* const value = data.getDictionary().find(key);
    if (!value) return data.addIfMissing(key, count);
    if (auto* const sum = std::get_if<std::int64_t>(&value->content)) *sum += count;
}

std::string getTablePartShardKey(const std::string& table, TablePartType part) {
    return Key::TABLE_PART_SHARD_ITEM + ("." + table) + '.' + enumName(part);
}

// A part type wins over a bonus type, and a pack with neither counts for the table as a whole. A
// part pack without a table is skipped. Bonus packs are kept apart by level, so levels 1 and 2 of
// one bonus get two keys.
void addTablePack(Parameters& data, const TablePack& pack) {
    if (pack.tablePartType) {
        if (!pack.table.empty()) setOrAdd(data, getTablePartShardKey(pack.table, *pack.tablePartType), pack.count);
    } else if (pack.tableBonusType) {
        setOrAdd(data,
                 Key::TABLE_BONUS_SHARD_ITEM + ("." + enumName(*pack.tableBonusType)) + '.' +
                     std::to_string(pack.tablePartLevel),
                 pack.count);
    } else {
        setOrAdd(data, Key::TABLE_SHARD_ITEM + ("." + pack.table), pack.count);
    }
}

void fillRewardedItems(Parameters& data, const RewardedItem& item) {
    // The first pair is spelled out because the braced ones take their type from it. Amounts of
    // zero or less get no key.
    for (const auto& [name, amount] : {std::pair(Key::REWARD_VIRTUAL, item.virtualCoins),
                                       {Key::REWARD_PREMIUM, item.premium},
                                       {Key::REWARD_TICKETS, item.tickets},
                                       {Key::REWARD_TICKETS_H2H, item.ticketsH2H},
                                       {Key::REWARD_TICKETS_BATTLE, item.ticketsBattle},
                                       {Key::REWARD_TICKETS_TOURNAMENT, item.ticketsTournament},
                                       {Key::REWARD_SEASON_POINTS, item.rewardSeasonPoints}})
        if (amount > 0) setOrAdd(data, name, amount);
    for (const TablePack& pack : item.tablePacks) addTablePack(data, pack);
    for (const CueBallCardPack& pack : item.cueBallCardPacks)
        if (!pack.cueBall.empty()) setOrAdd(data, Key::CUEBALL_ITEM + ("." + pack.cueBall), pack.count);
    for (const CueCardPack& pack : item.cueCardPacks)
        if (!pack.cue.empty()) setOrAdd(data, Key::CUE_ITEM + ("." + pack.cue), pack.count);
}

void fillFlow(Parameters& data, const std::vector<CurrencyPrice>& prices, const std::string& source,
              const std::string& location, bool isCost) {
    // IS_FREE is the opposite of `isCost`, whatever the prices hold: an empty price list with
    // `isCost` set is still reported as not free.
    data.addDictionary({{Key::SOURCE, source}, {Key::LOCATION_OPENED, location}, {Key::IS_FREE, !isCost}});
    fillCurrencyPrices(data, prices, isCost);
}

}  // namespace

void sendAnalyticsCurrencyFlow(const std::vector<CurrencyPrice>& prices, const std::string& source,
                               const std::string& location, bool isCost, const AnalyticsParameters& own) {
    report(Name::CURRENCY_FLOW, [&](Parameters& data) {
        data.addDictionary(own);
        fillFlow(data, prices, source, location, isCost);
    });
}

void sendAnalyticsPurchaseInfo(const std::vector<CurrencyPrice>& prices, const std::vector<RewardedItem>& received,
                               const std::string& source, const std::string& location) {
    report(Name::CURRENCY_FLOW, [&](Parameters& data) {
        fillFlow(data, prices, source, location, true);
        // Rewards join the same event as the price, so one CURRENCY_FLOW shows both sides of the
        // purchase.
        for (const RewardedItem& item : received) fillRewardedItems(data, item);
    });
}

void sendAnalyticsH2HMatchResultEvent(const std::string& result, std::int64_t coinsWon, int netCoins,
                                      std::int64_t currentCoins, TourType tourType) {
    report(Name::MATCH_RESULT_REWARDS, [&](Parameters& data) {
        // The share has no sign, which COINS_NET carries: a net of -50 with 200 coins gives 25.
        // Below one coin it is 0, which avoids dividing by zero.
        const double percentage = currentCoins < 1 ? 0 : std::abs(netCoins) * 100.0 / static_cast<double>(currentCoins);
        data.addDictionary({{Key::MATCH_RESULTS, result},
                            {Key::COINS_NET, netCoins},
                            {Key::TOTAL_COINS, currentCoins},
                            {Key::COINS_NET_PERCENTAGE, percentage},
                            {Key::MODE, getH2HGameMode(tourType)}});
        // A match without winnings leaves the list empty, so the event goes out without a coin
        // amount.
        std::vector<CurrencyPrice> won;
        if (coinsWon > 0) won.push_back({static_cast<float>(coinsWon), CurrencyType::Virtual});
        fillFlow(data, won, Word::MATCH_RESULTS, getLocationName(Word::H2H_MATCH), false);
    });
}

void sendRewardedItemAnalyticsData(const std::string& eventName, const RewardedItem& received,
                                   const std::string& locationOpened, const std::string& source,
                                   std::optional<BagType> bagType) {
    report(eventName, [&](Parameters& data) {
        data.addDictionary({{Key::SOURCE, source}, {Key::LOCATION_OPENED, locationOpened}});
        if (bagType) data.addIfMissing(Key::CHEST_TYPE, enumName(*bagType));
        fillRewardedItems(data, received);
    });
}

void sendAnalyticsTablePartPurchase(const std::string& tableId, TablePartType partType, int level) {
    report(Name::PURCHASE_TABLE_PART, [&](Parameters& data) {
        data.addDictionary(
            {{Key::SOURCE, Word::TABLE_SCREEN}, {Key::LOCATION_OPENED, getLocationName(Word::TABLE_SCREEN)}});
        for (const auto& part : currentGameData()->tableParts) {
            // The level only picks the price and is not reported itself. Without a matching part
            // or a cost, the event goes out with no PRICE and CURRENCY.
            if (part->tableId != tableId || part->tablePartType != partType || part->level != level) continue;
            if (const auto& cost = part->purchaseCost)
                data.addDictionary(
                    {{Key::PRICE, toCulturalInvariantString(cost->price)}, {Key::CURRENCY, enumName(cost->currency)}});
            break;
        }
        data.addIfMissing(Key::WHAT, getTablePartShardKey(tableId, partType));
    });
}

void sendAnalyticsPurchaseConfirmAsk(const std::string& itemName, const std::string& itemType,
                                     const std::vector<CurrencyPrice>& costs) {
    report(Name::PURCHASE_CONFIRM_ASK, [&](Parameters& data) {
        data.addDictionary({{Key::ITEM_NAME, itemName},
                            {Key::ITEM_TYPE, itemType.empty() ? Word::UNKNOWN : itemType},
                            {Key::ITEM_COST, costs.empty() ? Word::UNKNOWN : toCulturalInvariantString(costs[0].price)},
                            {Key::CURRENCY_TYPE, costs.empty() ? Word::UNKNOWN : enumName(costs[0].currency)}});
    });
    // Stands outside the builder, so it is tried even if the event above was dropped.
    sendUniqueTimeBasedAnalyticsEventIfNecessary(Name::PURCHASE_CONFIRM_ASK_D1);
}

}  // namespace GameAnalyticsUtils
