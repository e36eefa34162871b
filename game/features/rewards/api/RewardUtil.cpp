/*
 * Reads the ids of rewards and packs and turns whole rewards into what can be shown or summed. The
 * small readers at the top cut an id at its dots; GetRewards and GetReward build on them, taking
 * currencies from plain numbers and cases and cards from the packs. The last functions work on
 * items already received: they split cases from the rest by the item's id and add up the rest. No
 * state is kept between calls, but a pack's id without a second dot throws from the depth of these
 * calls.
 */
#include "game/features/rewards/api/RewardUtil.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "game/online/models/BagTypeUtil.h"

namespace RewardUtil {
namespace {

// The id of a case that is shown for a table pack; the case's type is read from the pack's id
// instead.
constexpr const char* tablePackCaseId = "tablepack.mysterybox.tier--1.silver";

// Without a dot rfind gives npos, and adding 1 wraps it to 0, so the whole id is its own last
// segment.
std::string_view lastSegment(std::string_view id) { return id.substr(id.rfind('.') + 1); }

std::string trimmed(std::string text) {
    constexpr const char* blanks = " \t\r\n";
    // For a text of nothing but blanks the search gives npos, which wraps to 0, so everything is
    // erased; the second erase then has nothing to do.
    text.erase(text.find_last_not_of(blanks) + 1);
    return text.erase(0, text.find_first_not_of(blanks));
}

bool beginsWith(std::string_view text, std::string_view word) {
    // A text shorter than the word is cut to its own length and so fails to match, without reading
    // past its end.
    return equalIgnoringCase(text.substr(0, word.size()), word);
}

// Serves RewardInstance and RewardItem alike, which name these amounts the same. The order of the
// table is the order shown, and GetReward takes its pick by it; amounts of 0 or less give no
// entry.
template<class Reward>
DisplayRewards currenciesOf(const Reward& reward) {
    using enum CurrencyType;
    const std::pair<int, CurrencyType> amounts[] = {{reward.premium, Premium},
                                                    {reward.virtualCoins, Virtual},
                                                    {reward.tickets, Tickets},
                                                    {reward.ticketsH2H, TicketsH2H},
                                                    {reward.ticketsTournament, TicketsTournament},
                                                    {reward.guildPoints, GuildPoints},
                                                    {reward.rewardSeasonPoints, RewardSeasonPoints},
                                                    {reward.checkpointChallengeToken, CheckpointChallengeToken},
                                                    {reward.luckyShots, LuckyShots}};
    DisplayRewards shown;
    for (const auto& [amount, currency] : amounts)
        if (amount > 0) shown.push_back(std::make_shared<CurrencyReward>(reward.id, amount, currency));
    return shown;
}

// The list must not be empty, as front() is taken unchecked; both callers look first. Only the
// first pack decides the type of the case.
std::shared_ptr<IReward> caseOfFirst(const RewardItem& item, const std::vector<std::string>& packIds) {
    return std::make_shared<CaseReward>(item.id, bagTypeFromRewardId(packIds.front()));
}

std::shared_ptr<IReward> getCaseOrCueBallItemReward(const std::string& rewardItemId, const std::string& packId) {
    const CueBallCardPack pack = getCueBallCardPackFromRewardId(packId);
    const std::optional<BagType> bagType = nullableBagTypeFromRewardId(rewardItemId);
    // Both ids must agree: the item's has to name a case and the pack's second segment has to
    // begin with "mysterybox". Otherwise it counts as cards, so "cueballpack.cueball_2.5" is 5 of
    // cueball_2.
    if (bagType && beginsWith(pack.cueBall, "mysterybox")) return std::make_shared<CaseReward>(rewardItemId, *bagType);
    return std::make_shared<CueBallItemReward>(rewardItemId, pack);
}

std::shared_ptr<IReward> getTablePackReward(const std::string& packId) {
    const std::string identifier = getRewardIdentifier(packId);
    // The pack is for the table as a whole, so it names no part and no bonus and has level 1.
    if (beginsWith(identifier, "table"))
        return std::make_shared<TableItemReward>(packId, TablePack{identifier, {}, {}, 1, getRewardQty(packId)});
    if (beginsWith(identifier, "mysterybox"))
        return std::make_shared<CaseReward>(tablePackCaseId,
                                            nullableBagTypeFromRewardId(packId).value_or(BagType::bronze));
    logError("Cannot display reward for " + packId);
    // GetRewards leaves out a null, so one strange pack is logged and the others are still shown.
    return nullptr;
}

template<class Pack, class Key>
void addPacks(std::vector<Pack>& sum, const std::vector<Pack>& packs, Key key) {
    for (const Pack& pack : packs) {
        // The key may be a member pointer or a lambda, hence std::invoke. Adding {A: 3, B: 0} to
        // {A: 2} gives {A: 5}: a known pack grows, and a new one enters only with a count above 0.
        const auto known = std::ranges::find(sum, std::invoke(key, pack), key);
        if (known != sum.end()) {
            known->addCount(pack.count);
        } else if (pack.count > 0) {
            sum.push_back(pack);
        }
    }
}

}  // namespace

std::optional<BagType> nullableBagTypeFromRewardId(std::string_view rewardId) {
    BagType bagType{};
    return BagTypeUtil::tryGetBagType(lastSegment(rewardId), bagType) ? std::optional(bagType) : std::nullopt;
}

BagType bagTypeFromRewardId(std::string_view rewardId) {
    return rewardId.empty() ? BagType::gold : nullableBagTypeFromRewardId(rewardId).value_or(BagType::diamond);
}

std::string getRewardIdentifier(std::string_view packId) {
    // In "cueballpack.cueball_2.5" start is 12 and end is 21, which leaves "cueball_2". With no
    // dot at all start wraps to 0 and end is npos, so that throws like an id with a single dot.
    const std::size_t start = packId.find('.') + 1, end = packId.find('.', start);
    if (end == std::string_view::npos) throw Exception('"' + std::string(packId) + "\" is no id of a pack");
    return std::string(packId.substr(start, end - start));
}

std::int64_t getRewardQty(std::string_view packId) {
    std::int64_t quantity = 0;
    return parseNumber(lastSegment(packId), quantity) ? quantity : 0;
}

CueBallCardPack getCueBallCardPackFromRewardId(std::string_view packId) {
    return {trimmed(getRewardIdentifier(packId)), getRewardQty(packId)};
}

DisplayRewards GetRewards(const RewardInstance& rewardInstance) {
    const std::string& id = rewardInstance.id;
    DisplayRewards shown = currenciesOf(rewardInstance);
    // The currencies are there already, so the case is put in front of them; cards and tables
    // follow behind.
    if (const auto bagType = rewardInstance.attributes.bagType)
        shown.insert(shown.begin(), std::make_shared<CaseReward>(id, *bagType));
    for (const auto& pack : rewardInstance.cueBallCardPacks)
        shown.push_back(std::make_shared<CueBallItemReward>(id, pack));
    for (const auto& pack : rewardInstance.cueCardPacks) shown.push_back(std::make_shared<CueItemReward>(id, pack));
    for (const auto& pack : rewardInstance.tablePacks) shown.push_back(std::make_shared<TableItemReward>(id, pack));
    return shown;
}

DisplayRewards GetRewards(const RewardItem& rewardItem) {
    DisplayRewards shown = currenciesOf(rewardItem);
    for (const std::string& packId : rewardItem.cueBallPackIds)
        shown.push_back(getCaseOrCueBallItemReward(rewardItem.id, packId));
    // However many cue packs there are, they show as a single case, whereas each of the other
    // packs has an entry of its own.
    if (!rewardItem.cuePackIds.empty()) shown.push_back(caseOfFirst(rewardItem, rewardItem.cuePackIds));
    for (const std::string& packId : rewardItem.tablePackIds)
        if (auto reward = getTablePackReward(packId)) shown.push_back(std::move(reward));
    return shown;
}

std::shared_ptr<IReward> GetReward(const RewardItem& rewardItem) {
    for (const auto& currency : currenciesOf(rewardItem))
        if (static_cast<const CurrencyReward&>(*currency).currencyType != CurrencyType::GuildPoints) return currency;
    if (!rewardItem.cuePackIds.empty()) return caseOfFirst(rewardItem, rewardItem.cuePackIds);
    if (!rewardItem.tablePackIds.empty()) return caseOfFirst(rewardItem, rewardItem.tablePackIds);
    if (rewardItem.cueBallPackIds.empty()) return nullptr;
    return std::make_shared<CueBallItemReward>(rewardItem.id,
                                               getCueBallCardPackFromRewardId(rewardItem.cueBallPackIds.front()));
}

void aggregateRewardedItem(RewardedItem& aggregate, const RewardedItem& item) {
    // Goes by the table in the header, so a currency that is added there is summed too. The id of
    // the sum is left alone.
    for (const auto& [currency, amount] : currencyFields) aggregate.*amount += item.*amount;
    addPacks(aggregate.cueCardPacks, item.cueCardPacks, &CueCardPack::cue);
    addPacks(aggregate.cueBallCardPacks, item.cueBallCardPacks, &CueBallCardPack::cueBall);
    // Packs merge only when all four agree; the same part at levels 2 and 3 stays two entries.
    addPacks(aggregate.tablePacks, item.tablePacks, [](const TablePack& pack) {
        return std::tie(pack.table, pack.tablePartType, pack.tableBonusType, pack.tablePartLevel);
    });
}

std::vector<RewardedItem> getBagRewardItems(std::vector<RewardedItem> rewardedItems) {
    // Works on the copy taken as the parameter, so the caller's list stays whole.
    // getAggregatedNonBagReward makes the opposite test, so an item lands in just one of the two.
    std::erase_if(rewardedItems, [](const RewardedItem& item) { return !nullableBagTypeFromRewardId(item.id); });
    return rewardedItems;
}

RewardedItem getAggregatedNonBagReward(const std::vector<RewardedItem>& rewardedItems) {
    RewardedItem sum;
    for (const RewardedItem& item : rewardedItems)
        if (!nullableBagTypeFromRewardId(item.id)) aggregateRewardedItem(sum, item);
    return sum;
}

}  // namespace RewardUtil
