/*
 * Plays the screens that follow a match and a finished league, one at a time, each waiting for the
 * one before to close. After a match, the gains are subtracted from freshly fetched boards to find
 * the player's former place, and a screen opens if that differs from his present one. After a
 * league, the grants are claimed before anything is shown, then come the standings, the divisions
 * and the bag. The user's league data can be replaced during any wait, so both paths carry copies
 * of the league entry.
 */
#include "game/features/leagues/screens/LeaderboardProcessors.h"

#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/leaderboards/api/GameLeaderboardServiceApi.h"
#include "game/features/leaderboards/api/LeaderboardLoadData.h"
#include "game/features/leagues/api/LeaderboardTrackingInfo.h"
#include "game/features/leagues/api/LeagueLoadData.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/leagues/screens/Divisions.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

using League = LeagueUserData::Entry;

UIView* currentScreen() { return layerOf(LayerType::Screen).getCurrentView(); }

// Cancelled when the client has reloaded meanwhile.
Task<> passingOverFailure(Task<> step) {
    // Taken before the wait, because the check after it asks whether this same flow still exists,
    // not whether there is one now.
    const Ref<FlowManager> flow = FlowManager::instance();
    try {
        co_await step;
    } catch (const CancelledException&) {
        // Something else has taken its place.
    } catch (const Exception&) {
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
    // Stands outside the try block, so that this cancellation reaches the caller and stops the
    // remaining screens, while one thrown by the step itself is swallowed above.
    if (!flow) throw CancelledException();
}

// Ends when the screen closes, not when it opens, which is what keeps successive screens apart. If
// another screen is on top after loading, there is nothing to wait for and it returns at once. The
// path is taken by value because it is still needed after the first wait.
Task<> runScreen(std::string path, Box data) {
    co_await FlowManager::instance()->loadFrontEndScreen(path, std::move(data));
    if (const UIView* const screen = currentScreen(); screen && screen->path == path) co_await screen->closed();
}

Task<> show(std::string path, Box data) { return passingOverFailure(runScreen(std::move(path), std::move(data))); }

// ---- after a match ----

Task<> checkFriendLeaders(LeaderboardTrackingInfo gained) {
    GameLeaderboardServiceApi& boards = service<GameLeaderboardServiceApi>();
    const std::string userId = currentUser()->id;
    const auto entries = co_await boards.getFriendsLeaderboardEntries(TrophyLeaderboardDefinition(), "h2h");
    const auto own = std::ranges::find(entries, userId, &LeaderboardEntry<TrophyRowData>::userId);
    // A player who is missing from the friends' board has no place to compare, so nothing is
    // shown. The league check below treats the same case as an error.
    if (own == entries.end()) co_return;
    const int before =
        boards.calculatePreviousFriendsIndex(entries, userId, gained.trophies, gained.wins, gained.losses);
    // Both sides count from zero here, whereas the league's ranks count from one.
    if (before != own - entries.begin())
        co_await runScreen(TemplatePaths::FriendsModal, FriendsModalLoadData{entries, before, gained.trophies});
}

Task<> checkLeagueStandings(League league, std::shared_ptr<LeagueLeaderboard> board, LeaderboardTrackingInfo gained) {
    const std::string userId = currentUser()->id;
    const auto own = std::ranges::find(board->entries, userId, &LeagueLeaderboardEntry::userId);
    if (own == board->entries.end()) throw Exception("Could not find user entry in leaderboard. Is that OK?");
    // The new league knows nothing of the matches before a rollover.
    const auto coins = static_cast<int>(std::min<std::int64_t>(gained.coins, own->coins));
    // With 500 coins gained but 200 on the board, 200 count; with 0 on the board there is no move
    // to show.
    if (coins < 1) co_return;
    const int before = leagueService().calculatePreviousRank(*board, userId, coins, gained.numGames);
    // The index gets 1 added to match the one-based rank: index 3 is rank 4, so a former rank of 4
    // opens nothing.
    if (before != own - board->entries.begin() + 1)
        co_await show(TemplatePaths::StandingsModal, StandingsModalLoadData{league, board, before, coins});
}

// ---- after a league ----

struct LiftedLocks {
    // Bound to a scope, so that the stored locks come back even when an exception or a
    // cancellation leaves the coroutine early.
    LiftedLocks() { InputLockManager::storeLockAndUnlock(); }
    ~LiftedLocks() { InputLockManager::restoreStoredLocks(); }
};

// Searches the ended leagues first, then the running one, and returns a copy that stays valid when
// the server's next update replaces the league data.
std::optional<League> findLeague(const std::string& leagueId) {
    const LeagueUserData& leagues = *currentUser()->leagueUserData;
    if (const League* const past = firstWhere(leagues.previousLeagues, &League::leagueId, leagueId)) return *past;
    return leagues.currentLeague && leagues.currentLeague->leagueId == leagueId ? leagues.currentLeague : std::nullopt;
}

Task<> showEndOf(League league, LeagueProgression progression) {
    // Gives 1 for a promotion, -1 for a relegation and 0 otherwise. From division 3 a promotion
    // leads to 4; a relegation from division 1 would give 0 and is clamped back to 1, so the
    // screen for a changed division is left out.
    const int step = (progression == LeagueProgression::PROMOTE) - (progression == LeagueProgression::RELEGATE);
    const DivisionChangeLoadData change{league.divisionId,
                                        std::clamp(league.divisionId + step, 1, LeagueServiceApi::getMaxDivisions())};
    // No board is passed along, so the modal fetches the final standings itself while it loads.
    co_await show(TemplatePaths::StandingsModal, StandingsModalLoadData{league});
    if (change.newDivisionId != league.divisionId) co_await show(TemplatePaths::LeagueEndResultsModal, change);
    co_await show(TemplatePaths::DivisionsModal, change);
}

Task<> processMysteryBag(LeagueRewardDefn result, RewardedItem won) {
    // Without a reward id to derive the bag from, bronze is shown.
    const BagType bag =
        result.rewardIds.empty() ? BagType::bronze : RewardUtil::bagTypeFromRewardId(result.rewardIds.front());
    co_await runModal(
        TemplatePaths::OpenMysteryRewards,
        OpenMysteryRewardsLoadData{
            .mysteryBagType = bag, .rewardedItems = {won}, .locationOpened = "leaderboards", .rewardSource = "league"});
}

}  // namespace

Task<> LeaderboardMatchEndProcessor::processEndMatchResults() {
    const LeaderboardTrackingInfo gained = service<H2HServiceApi>().getLeaderboardTrackingInfo();
    // Reset before the first wait and before the early return, so that the same matches are not
    // counted again by a later call, even if there is no league or a request fails.
    service<H2HServiceApi>().resetLeaderboardTrackingInfo();
    const std::optional<League> league = currentUser()->leagueUserData->currentLeague;
    if (!league) co_return;
    const auto board = co_await leagueService().getLeagueLeaderboard(league->leagueId);
    const League current = findLeague(board->leagueId).value_or(*league);  // another one may have begun
    // Wrapped as a whole, so that trouble with the friends' board does not keep the league
    // standings from being shown.
    co_await passingOverFailure(checkFriendLeaders(gained));
    co_await checkLeagueStandings(current, board, gained);
}

Task<> LeaderboardRewardsProcessor::processRewards() {
    RewardServiceApi& rewards = service<RewardServiceApi>();
    const auto grants = rewards.getGrants<LeagueRewardGrant>(GrantReason::leagueComplete);
    if (grants.empty()) co_return;
    // Remembered now, because loading the background below replaces the current screen; the last
    // line returns to it.
    const std::string exitingViewPath = currentScreen() ? currentScreen()->path : "";
    const LeagueRewardDefn result = grants.back()->leagueRewardDefn;
    const std::optional<League> league = findLeague(result.leagueId);
    std::vector<std::int64_t> ids;
    for (const auto& grant : grants) ids.push_back(grant->grantId);

    // All grants are claimed together, but just the last is shown: with ids 41 and 42 both are
    // claimed, and the screens tell of 42.
    const auto claimed = co_await rewards.claimGlobalRewardGrants(ids, GrantReason::leagueComplete);
    const ClaimedRewardGrant* const shown = firstWhere(claimed, &ClaimedRewardGrant::grantId, ids.back());
    const bool hasPrize = shown && shown->rewardedItem.getNumberOfRewards() > 0;
    // The claim is already done here; without a known league or a prize there is simply nothing to
    // show.
    if (!league && !hasPrize) co_return;

    co_await FlowManager::instance()->loadFrontEndBackground();
    // Lives until the end of the function, so the locks stay lifted for all the screens and for
    // the way back.
    const LiftedLocks lifted;
    co_await seconds(1, TimeKind::unscaled, FlowManager::instance()->lifeToken());
    if (league) co_await showEndOf(*league, result.progression);
    if (hasPrize) co_await passingOverFailure(processMysteryBag(result, shown->rewardedItem));
    if (!exitingViewPath.empty()) co_await FlowManager::instance()->loadFrontEndScreen(exitingViewPath);
}
