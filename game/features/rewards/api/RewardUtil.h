// How the ids of rewards and packs are read, how rewards are summed, and how they become what a cell shows.
// An id's last segment names a case ("reward.mysterybox.tier-3.gold"); a pack's id has what it holds in its second
// segment and how many in its last ("cueballpack.cueball_2.5").
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/features/rewards/api/IReward.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"

namespace RewardUtil {

std::optional<BagType> nullableBagTypeFromRewardId(std::string_view rewardId);
// Gold without an id, diamond where it names no case.
BagType bagTypeFromRewardId(std::string_view rewardId);
std::string getRewardIdentifier(std::string_view packId);  // throws when nothing follows it
std::int64_t getRewardQty(std::string_view packId);        // 0 when it is no number
CueBallCardPack getCueBallCardPackFromRewardId(std::string_view packId);

DisplayRewards GetRewards(const RewardInstance& rewardInstance);
DisplayRewards GetRewards(const RewardItem& rewardItem);
// The one that stands for all of it; null when there is none.
std::shared_ptr<IReward> GetReward(const RewardItem& rewardItem);

// Where a `RewardedItem` holds each currency, in the order in which a case gives them away.
struct CurrencyField {
    CurrencyType currency;
    int RewardedItem::* amount;
};
constexpr CurrencyField currencyFields[] = {
    {CurrencyType::Premium, &RewardedItem::premium},
    {CurrencyType::Virtual, &RewardedItem::virtualCoins},
    {CurrencyType::Tickets, &RewardedItem::tickets},
    {CurrencyType::TicketMax, &RewardedItem::ticketCapacity},
    {CurrencyType::TicketsH2H, &RewardedItem::ticketsH2H},
    {CurrencyType::TicketsBattle, &RewardedItem::ticketsBattle},
    {CurrencyType::TicketsTournament, &RewardedItem::ticketsTournament},
    {CurrencyType::GuildPoints, &RewardedItem::guildPoints},
    {CurrencyType::RewardSeasonPoints, &RewardedItem::rewardSeasonPoints},
    {CurrencyType::CheckpointChallengeToken, &RewardedItem::checkpointChallengeToken},
    {CurrencyType::LuckyShots, &RewardedItem::luckyShots}};

// Adds its amounts and cards to the sum.
void aggregateRewardedItem(RewardedItem& aggregate, const RewardedItem& item);
// The items whose id names a case; and all others as one.
std::vector<RewardedItem> getBagRewardItems(std::vector<RewardedItem> rewardedItems);
RewardedItem getAggregatedNonBagReward(const std::vector<RewardedItem>& rewardedItems);

}  // namespace RewardUtil
