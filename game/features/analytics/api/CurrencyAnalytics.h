// What is paid and what is received. Items are counted under keys that name their kind: "CUE_ITEM.trainer".
#pragma once
#include "game/features/analytics/api/Reports.h"
#include "game/online/models/CurrencyPrice.h"

// A declaration is enough for the signatures below; whoever builds a list of these needs the full
// type from RewardedItem.h.
struct RewardedItem;

namespace GameAnalyticsUtils {

// `own` comes first among the parameters.
void sendAnalyticsCurrencyFlow(const std::vector<CurrencyPrice>& prices, const std::string& source,
                               const std::string& location, bool isCost = true, const AnalyticsParameters& own = {});
// `prices` may name each reported currency once; a repeated one costs the whole event.
void sendAnalyticsPurchaseInfo(const std::vector<CurrencyPrice>& prices, const std::vector<RewardedItem>& received,
                               const std::string& source, const std::string& location);
// `tourType` has to be one that getH2HGameMode knows, or the event is dropped.
void sendAnalyticsH2HMatchResultEvent(const std::string& result, std::int64_t coinsWon, int netCoins,
                                      std::int64_t currentCoins, TourType tourType);
// The caller names the event; a `bagType` is added as CHEST_TYPE when there is one.
void sendRewardedItemAnalyticsData(const std::string& eventName, const RewardedItem& received,
                                   const std::string& locationOpened, const std::string& source,
                                   std::optional<BagType> bagType = {});
void sendAnalyticsTablePartPurchase(const std::string& tableId, TablePartType partType, int level);
// `costs` may be empty, which is reported as unknown; of several, only the first counts.
void sendAnalyticsPurchaseConfirmAsk(const std::string& itemName, const std::string& itemType,
                                     const std::vector<CurrencyPrice>& costs);

}  // namespace GameAnalyticsUtils
