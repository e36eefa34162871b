/*
 * Turns stage prizes into cells, plays their award and hands out grants left unclaimed. Club
 * points are handled apart: they are dropped when the player's club is in no season, and playAward
 * reads them back from the cells. Leftovers go out in turns: handingOut holds the UI manager while
 * one turn runs, and whoever calls untilLeftoversAreOut waits until it is empty.
 */
#include "game/features/rewards/widgets/StageRewards.h"

#include "engine/async/Wait.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Template.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/online/Current.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

namespace StageRewards {

namespace {

// False without an active club, without a record for that club, or with a record that names no
// season.
bool playsClubSeason() {
    const GuildUserData& clubs = *currentUser()->guildUserData;
    const auto* const record = clubs.activeGuild ? clubs.guildRecords.find(*clubs.activeGuild) : nullptr;
    return record && !record->activeGuildLeagueSeasonId.empty();
}

// Doubles as a test for erase_if: an amount other than 0 counts as true, so club points go and
// other rewards stay.
int clubPointsOf(const std::shared_ptr<IReward>& reward) {
    const auto* const currency = dynamic_cast<const CurrencyReward*>(reward.get());
    return currency && currency->currencyType == CurrencyType::GuildPoints ? currency->amount : 0;
}

// Belongs to the UI, so that nobody waits for one that a reload has cut short.
PerRun<Ref<UIManager>> handingOut;

// Frees the turn in its destructor, so that each co_return or exception lets the next one in. A
// copy would free it too early, hence no copying.
struct Turn {
    Turn() { *handingOut = UIManager::instance(); }
    ~Turn() { *handingOut = {}; }
    Turn(const Turn&) = delete;
};

}  // namespace

DisplayRewards of(const std::optional<RewardInstance>& reward, const std::vector<std::string>& rewardIds) {
    DisplayRewards shown = reward ? RewardUtil::GetRewards(*reward) : DisplayRewards();
    if (!playsClubSeason()) std::erase_if(shown, clubPointsOf);
    for (const std::string& id : rewardIds)
        shown.push_back(std::make_shared<CaseReward>(id, RewardUtil::bagTypeFromRewardId(id)));
    return shown;
}

// Needs at least one cell to copy from. With 2 cells, 5 rewards and a `most` of 4, two copies are
// added; surplus cells aren't removed.
void show(PoolUIUtil::RewardImages& cells, const DisplayRewards& rewards, std::size_t most) {
    while (cells.size() < std::min(rewards.size(), most))
        cells.emplace_back(instantiate(*cells.front(), cells.front()->object().parent()));
    showRewards(cells, rewards);
}

Promise<> playAward(const PoolUIUtil::RewardImages& cells, const std::optional<RewardedItem>& item,
                    PoolUIUtil::AwardOptions options) {
    if (!item) return Promise<>::resolved();
    RewardedItem won = *item;
    // Hidden cells are skipped, so their points don't count. The larger value wins: 0 in the
    // answer and 50 in a cell give 50.
    for (const auto& cell : cells)
        if (cell->object().isActiveSelf())
            won.guildPoints = std::max(won.guildPoints, clubPointsOf(cell->getCurrentReward()));
    return PoolUIUtil::playAwardAnimations(cells, won, std::move(options));
}

Task<> untilLeftoversAreOut(CancellationToken token) {
    const auto areOut = [] { return !*handingOut; };
    if (!areOut()) co_await until(areOut, token);
}

Task<> handOutLeftovers(RewardGrants grants, std::string featureKey, std::string location) {
    if (grants.empty()) co_return;
    const CancellationToken running = UIManager::instance()->lifeToken();
    co_await untilLeftoversAreOut(running);
    // Taken only after the wait above; any sooner, the call would wait for itself.
    const Turn turn;
    const RewardGrants waiting = service<RewardServiceApi>().rewardsToClaim();
    std::erase_if(grants, [&](const auto& grant) { return !holds(waiting, grant); });  // the turn before took them
    if (grants.empty()) co_return;
    co_await untilPopupsAreClosed(running);
    co_await tellPlayer(localized("common.unclaimed-rewards", {{"feature", localized(featureKey)}}), "common.rewards");
    std::vector<std::int64_t> ids;
    for (const auto& grant : grants) ids.push_back(grant->grantId);
    OpenMysteryRewardsLoadData opening{
        .mysteryBagType = BagType::free, .locationOpened = location, .rewardSource = location};
    try {
        RewardServiceApi& rewards = service<RewardServiceApi>();
        // All grants go out in one request, under the reason of the first.
        for (const auto& claimed : co_await rewards.claimGlobalRewardGrants(ids, grants.front()->reason))
            opening.rewardedItems.push_back(claimed.rewardedItem);
    } catch (const Exception&) {
        co_return;  // they wait for the next start
    }
    if (opening.rewardedItems.empty()) co_return;
    // Popups may have opened while the request ran, so the wait is repeated.
    co_await untilPopupsAreClosed(running);
    co_await runModal(TemplatePaths::OpenMysteryRewards, opening);
}

}  // namespace StageRewards
