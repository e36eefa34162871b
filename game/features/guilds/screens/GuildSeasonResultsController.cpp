/*
 * Shows how the guild's season ended and lets the player claim its reward. afterLoad fills in what
 * the load data alone can tell, then showResults waits for the guild info and the standings before
 * it raises the result events. The button runs claim, which plays the awards it was given. Both a
 * finished claim and a failed showResults lead to claimAllUnclaimedRewardsAndExit, which sends for
 * the grants still listed and calls onExit.
 */
#include "game/features/guilds/screens/GuildSeasonResultsController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/guilds/screens/GuildDivisionController.h"
#include "game/features/guilds/screens/GuildStandingsController.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/ui/framework/Dialogs.h"

using namespace GuildUtils;

namespace {

// Used for the button's claim as well as for the sweep on exit, so both deal with the same kind of
// grant.
constexpr GrantReason reason = GrantReason::guildSeasonComplete;

RewardServiceApi& rewards() { return service<RewardServiceApi>(); }

}  // namespace

void GuildSeasonResultsController::describe(TypeDescription<GuildSeasonResultsController>& type) {
    using C = GuildSeasonResultsController;
    type.name("GuildSeasonResultsController")
        .base<UIView>()
        .field("title", &C::title, required)
        .field("finishedPlacement", &C::finishedPlacement, required)
        .field("guildDivisionItem", &C::guildDivisionItem, required)
        .field("guildStandingsController", &C::guildStandingsController, required)
        .field("onClaimButtonEnabled", &C::onClaimButtonEnabled)
        .field("onLoading", &C::onLoading)
        .field("onShowResults", &C::onShowResults)
        .field("onShowResultsNoRewards", &C::onShowResultsNoRewards)
        .field("onShowRewards", &C::onShowRewards)
        .field("onPromoted", &C::onPromoted)
        .field("onRelegated", &C::onRelegated)
        .operation("onClaimRewards", &C::onClaimRewards);
}

// Either source is enough: a reward object that holds at least one reward, or a reward id without
// any such object.
bool GuildSeasonResultsController::hasRewards(const GuildSeasonRewardDefn& prize) {
    return (prize.reward && prize.reward->getNumberOfRewards() > 0) || !prize.rewardId.empty();
}

void GuildSeasonResultsController::afterLoad() {
    UIView::afterLoad();
    GuildDivisionItemData row;
    row.guildSeasonRewardDefn = loadData<LoadData>().guildSeasonRewardGrant->guildSeasonRewardDefn;
    row.highlight = true;
    onLoading.raise();
    onClaimButtonEnabled.raise(true);
    finishedPlacement->setText(
        localized("guilds.finished-in-place", {{"placement", toOrdinal(row.guildSeasonRewardDefn.place)}}));
    guildDivisionItem->updateUI(row);
    showResults().toPromise().fail(whileLoaded(), [this] { claimAllUnclaimedRewardsAndExit(); }).done();
}

Task<> GuildSeasonResultsController::showResults() {
    // A copy, so the waits below don't depend on the load data staying as it is.
    const GuildSeasonRewardDefn prize = loadData<LoadData>().guildSeasonRewardGrant->guildSeasonRewardDefn;
    // Held until the coroutine ends, by whichever path, so it spans the standings' loading too.
    const InputLock lock = lockInput(LOADING_GUILD_RESULTS, LockVisual::none);
    co_await closePopups(*this);
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    // The view may have gone during the waits above, and then the title must not be touched.
    if (!isAlive()) co_return;
    const GuildInfo::GuildLeagueInstance season = seasonOf(*info, prize.guildLeagueSeasonId);
    title->setText(season.localizedSeasonTitle());
    guildService().invalidateGuildLeague(season.guildLeagueId);  // what was seen before the end isn't final
    co_await guildStandingsController->setData(*info, prize.guildLeagueSeasonId, false);
    (hasRewards(prize) ? onShowResults : onShowResultsNoRewards).raise();
    // Any other progression raises neither event.
    if (season.progression == LeagueProgression::PROMOTE) onPromoted.raise();
    if (season.progression == LeagueProgression::RELEGATE) onRelegated.raise();
}

Task<> GuildSeasonResultsController::claim() {
    // Kept as a local so that it can be asked after each wait without going through the view,
    // which may be gone by then.
    const CancellationToken loaded = whileLoaded().lifeToken();
    const std::int64_t grantId = loadData<LoadData>().guildSeasonRewardGrant->grantId;
    // Nothing in claim raises true again, since success and failure both end in leaving the
    // screen.
    onClaimButtonEnabled.raise(false);
    try {
        // Lives to the end of the try block, so it covers the request and the award animations,
        // and is over before a problem is shown.
        const CurrencyBarPause pause;
        std::vector<RewardedItem> items;
        // Grants that turn out empty are dropped: results with 2, 0 and 1 rewards leave two items
        // to play.
        for (const ClaimedRewardGrant& claimed : co_await rewards().claimGlobalRewardGrants({grantId}, reason))
            if (claimed.rewardedItem.getNumberOfRewards() > 0) items.push_back(claimed.rewardedItem);
        if (!items.empty() && !loaded.isCancelled()) co_await playAwards(items);
    } catch (const Exception& failure) {
        if (!loaded.isCancelled()) showProblem(failure).done();
    }
    if (!loaded.isCancelled()) claimAllUnclaimedRewardsAndExit();
}

// Takes the items by value, as the coroutine needs them across its waits.
Task<> GuildSeasonResultsController::playAwards(std::vector<RewardedItem> items) {
    const CancellationToken loaded = whileLoaded().lifeToken();
    onShowRewards.raise();
    InputLock lock = lockInput(LOADING_GUILD_RESULTS, LockVisual::none);
    co_await seconds(1, TimeKind::unscaled, loaded);
    // Released by hand, or the lock would last until the final animation is over.
    lock.release();
    for (const RewardedItem& item : items)
        if (!loaded.isCancelled()) co_await guildDivisionItem->playAwardAnimation(item);
}

// A grant whose claim fails stays on the server, and is offered again at the next visit.
void GuildSeasonResultsController::claimAllUnclaimedRewardsAndExit() {
    std::vector<std::int64_t> grantIds;
    for (const auto& grant : rewards().getRewardsByGrantReason(reason)) grantIds.push_back(grant->grantId);
    // Not waited for: onExit follows at once, whatever becomes of the request.
    if (!grantIds.empty()) rewards().claimGlobalRewardGrants(grantIds, reason).fail(*this, [] {}).done();
    // The callback is copied out first, so it stays alive even if calling it tears down the load
    // data. It may be empty, and calling an empty std::function would throw.
    if (const auto onExit = loadData<LoadData>().onExit) onExit();
}
