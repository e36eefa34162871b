/*
 * Shows the leaderboards with their three tabs, the player's own league among them, and the modal
 * with a league's standings. Tab presses and deep links take the same route, which checks the
 * friends' lock before a page is chosen. The league tab fetches its board, turns it into rows with
 * zone dividers and bags, and places the player on a meter; a periodic ping updates the remaining
 * time and fetches again once the league's end changes. The modal builds its rows the same way,
 * but needs its board before it has finished loading.
 */
#include "game/features/leagues/screens/LeagueStandings.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/leagues/api/LeagueLoadData.h"
#include "game/features/leagues/screens/Divisions.h"
#include "game/online/Current.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/lists/Tabs.h"

namespace {

struct TabNames {
    const char *inLinks, *inAnalytics;
};
// Indexed by the Tab enum, so the order here must match it.
constexpr TabNames tabNames[] = {{"myleague", "MY_LEAGUE"}, {"global", "GLOBAL"}, {"friends", "FRIENDS"}};

// Builds the list from top to bottom, putting dividers between the entries. With maxPromotionIndex
// 2 and minRelegationIndex 7, the promotion divider falls between ranks 3 and 4 and the demotion
// divider between ranks 7 and 8. A limit that is not set equals no index and so yields no divider.
LeaderboardList::Rows rowsOf(const LeagueLeaderboard& board) {
    const OrderedMap<int, BagType> bags = leagueService().getMysteryBagsForRanks(board.divisionId);
    LeaderboardList::Rows rows;
    for (int index = 0; const LeagueLeaderboardEntry& entry : board.entries) {
        if (board.minRelegationIndex == index)
            rows.push_back(LeaderboardItemData::divider("ui_pool_leaderboards_item_rank_demotion"));
        if (board.maxPromotionIndex == index - 1)
            rows.push_back(LeaderboardItemData::divider("ui_pool_leaderboards_item_rank_promotion"));
        // The divider checks above need the zero-based index, so it is advanced only here, where
        // it becomes the one-based rank that the bags are keyed by.
        const int rank = ++index;
        rows.push_back(LeaderboardItemData::of(rank, entry.userId, entry.coins, LeaderboardItemData::Unit::coins));
        if (const BagType* const bag = bags.find(rank)) rows.back()->bagTypeReward = *bag;
    }
    return rows;
}

}  // namespace

// ---- the leaderboards ----

void LeagueLeaderboardsController::describe(TypeDescription<LeagueLeaderboardsController>& type) {
    using C = LeagueLeaderboardsController;
    type.name("LeagueLeaderboardsController")
        .base<UIScreen>()
        .field("tabs", &C::tabs, required)
        .field("pages", &C::pages, required);
}

void LeagueLeaderboardsController::afterLoad() {
    UIScreen::afterLoad();
    getComponent<Looks>()->show("friendsLocked", !isFeatureUnlocked(CueSchoolUnlock::Friends));
    tabs->onTabSelected.add(whileLoaded(), [this](int tab, UISelectableBase&) { onTabPressed(tab); });
    showTab(myLeagueTab);
}

// A press on the locked friends tab leaves currentTab as it was. Once the explanation ends, in
// whichever way, the tab bar is set back to the page that is still showing.
void LeagueLeaderboardsController::onTabPressed(int tab) {
    if (tab != friendsTab || isFeatureUnlocked(CueSchoolUnlock::Friends)) return showTab(tab);
    explainLock(CueSchoolUnlock::Friends).finally(*this, [this] { tabs->setSelected(currentTab); }).done();
}

void LeagueLeaderboardsController::showTab(int tab) {
    tabs->setSelected(currentTab = tab);
    // Pages are matched to tabs by position, so they have to be listed in the template in the
    // order of the enum.
    for (int index = 0; const Ref<StandingsTab>& page : pages) page->setChosen(index++ == tab);
    postEnterMenu(AnalyticsWord::LEADERBOARDS, tabNames[tab].inAnalytics);
}

void LeagueLeaderboardsController::onFrame() {
    // A link is left waiting until the screen is visible and loaded, since handling it touches the
    // tabs and pages.
    if (isShowing && loadState() == LoadState::DONE_LOADING) processDeepLink();
}

void LeagueLeaderboardsController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("leaderboard");
    if (!link) return;
    // Just the first parameter counts, as in "friends". Going through onTabPressed keeps the lock
    // in force for links too.
    for (const int tab : {myLeagueTab, globalTab, friendsTab})
        if (!link->parameters.empty() && link->parameters.front() == tabNames[tab].inLinks) onTabPressed(tab);
    // Cleared even if no tab matched; otherwise the same link would be handled again on the next
    // frame.
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

// ---- his league ----

void MyStandingsMeterController::describe(TypeDescription<MyStandingsMeterController>& type) {
    using C = MyStandingsMeterController;
    type.name("MyStandingsMeterController")
        .base<Component>()
        .field("leftCap", &C::leftCap, required)
        .field("rightCap", &C::rightCap, required)
        .field("userIndicator", &C::userIndicator, required);
}

// Turns places into shares of the bar's width. With 20 players, 5 to relegate and 4 to promote,
// the left cap ends at 0.25 and the right one starts at 0.8. The best player, index 0, stands at 1
// - 0.5 / 20 = 0.975; the half puts him in the middle of his place.
void MyStandingsMeterController::setData(int numRelegation, int numPromoted, float total, int userIndex) {
    // The lower bound of 1 avoids a division by zero on an empty board.
    const auto share = [total](float places) { return places / std::max(total, 1.f); };
    leftCap->setAnchorMax({share(static_cast<float>(numRelegation)), 1});
    rightCap->setAnchorMin({1 - share(static_cast<float>(numPromoted)), 0});
    const Vec2 place{1 - share(static_cast<float>(userIndex) + 0.5f), 0.5f};
    userIndicator->setAnchorMin(place);
    userIndicator->setAnchorMax(place);
}

void MyLeagueStandingsController::describe(TypeDescription<MyLeagueStandingsController>& type) {
    using C = MyLeagueStandingsController;
    type.name("MyLeagueStandingsController")
        .base<StandingsTab>()
        .field("division", &C::division, required)
        .field("leagueEndsLabel", &C::leagueEndsLabel, required)
        .field("meter", &C::meter, required)
        .operation("showDivisions", &C::showDivisions);
}

Task<> MyLeagueStandingsController::fetchRows() {
    // Read anew on each call, because the request can bring in a new league. Without a running
    // league, value() throws.
    const auto currentLeague = [] { return currentUser()->leagueUserData->currentLeague.value(); };
    const auto board = co_await leagueService().getLeagueLeaderboard(currentLeague().leagueId);
    // The tab may have gone during the wait, and everything below touches its members.
    if (!isAlive()) co_return;
    // Stored with the rows, so that the next ping does not take the same end for a new league and
    // fetch once more.
    leagueEndsIn = currentLeague().endTime;
    division->show(board->divisionId);
    rows = rowsOf(*board);
    updateMeter(*board);
}

void MyLeagueStandingsController::updateMeter(const LeagueLeaderboard& board) {
    const auto total = static_cast<int>(board.entries.size());
    const auto own = std::ranges::find(board.entries, currentUser()->id, &LeagueLeaderboardEntry::userId);
    // Converts indices into counts: of 20 entries, a minRelegationIndex of 15 leaves 5 to relegate
    // and a maxPromotionIndex of 3 means 4 to promote. The fallbacks make both counts 0 when a
    // limit is not set.
    meter->setData(total - board.minRelegationIndex.value_or(total), board.maxPromotionIndex.value_or(-1) + 1,
                   static_cast<float>(total), static_cast<int>(own - board.entries.begin()));
}

void MyLeagueStandingsController::afterLoad() {
    StandingsTab::afterLoad();
    subscribe<PeriodicPingEvent>([this](const auto&) { updateLeagueEnds(); });
    updateLeagueEnds();
}

void MyLeagueStandingsController::showDivisions() { openModal(DivisionStandingsController::templatePath); }

void MyLeagueStandingsController::updateLeagueEnds() {
    const Instant end = currentUser()->leagueUserData->currentLeague->endTime;
    // The exchange stores the new end at once, so a changed end starts one refresh and not another
    // with each ping until the rows arrive.
    if (std::exchange(leagueEndsIn, end) != end) refresh().forget();  // the next league has begun
    const std::string left = TimeUtilFormatter::timeRemainingFormat(leagueEndsIn - TimeUtil::now());
    leagueEndsLabel->setText(localized("leagues.ends-in", {{"time", left}}));
}

// ---- the results ----

void StandingsModalController::describe(TypeDescription<StandingsModalController>& type) {
    using C = StandingsModalController;
    type.name("StandingsModalController")
        .base<StandingsResultScreen>()
        .field("division", &C::division, required)
        .field("leagueResultsDateLabel", &C::leagueResultsDateLabel, required)
        .field("standingsList", &C::standingsList, required);
}

// After a match the board comes with the load data; at a league's end it is missing and gets
// fetched. The fetch is added as a load dependency before the base class begins loading, because
// afterLoad dereferences the board.
void StandingsModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const auto& given = loadData<StandingsModalLoadData>();
    leagueLeaderboard = given.leagueLeaderboard;
    if (!leagueLeaderboard) {
        addLoadDependency(
            leagueService()
                .getLeagueLeaderboard(given.leagueUserDataEntry.leagueId)
                .then(*this, [this](const std::shared_ptr<LeagueLeaderboard>& board) { leagueLeaderboard = board; }));
    }
    StandingsResultScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void StandingsModalController::afterLoad() {
    StandingsResultScreen::afterLoad();
    const auto& given = loadData<StandingsModalLoadData>();
    const auto& current = currentUser()->leagueUserData->currentLeague;
    // The same modal serves both occasions. If the league shown is still the running one, a match
    // has just been played; otherwise the title speaks of last week.
    const bool isRunning = current && current->leagueId == given.leagueUserDataEntry.leagueId;
    leagueResultsDateLabel->setTextKey(isRunning ? "leagues.results.match" : "leagues.results.last-week");
    division->show(given.leagueUserDataEntry.divisionId);
    standingsList->replayMove(rowsOf(*leagueLeaderboard), given.previousRank, given.coinsEarned);
}
