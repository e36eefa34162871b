/*
 * Shows the standings of one tournament and, in a separate modal, the players who earned the most
 * coins. TournamentStandingsController loads a leaderboard when its stage is first viewed, keeps
 * it in allLeaderboards under the stage index or OVERALL, and draws whichever one stageViewing
 * names. rowsOf turns a board into list models with the cut line among them, and each row keeps a
 * copy of its model from which a click opens the score card. The leaders modal fetches both time
 * spans while it loads, so its tabs only switch between boards already held.
 */
#include "game/features/tournaments/screens/TournamentStandingsController.h"

#include <set>

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/screens/TournamentScorecardController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/UserInfoManager.h"

using Item = TournamentStandingsItem;
using Leaders = TournamentLeadersModalController;
using Standings = TournamentStandingsController;
using namespace TournamentUIUtil;

namespace {

// TournamentLeadersItem::setData casts its model back to this type by reference, so a list shown
// with that row must hold nothing else, or the cast throws.
struct LeaderModel : LazyGeneralItemModel {
    explicit LeaderModel(TournamentLeaderboardEntry leader)
        : LazyGeneralItemModel("Leader"), leader(std::move(leader)) {}
    TournamentLeaderboardEntry leader;
};

// The last rank that leads on to another tournament; 0 when there is none.
int qualifyingRankOf(const std::string& tournamentId) {
    int rank = 0;
    for (const auto& other : tournamentService().getUnFilteredScheduledTournaments()) {
        const auto* const rule = other->config->getTournamentFinishesRule();
        // The widest way on wins: if two tournaments admit finishers of this one up to rank 10 and
        // rank 25, the result is 25.
        if (rule && holds(rule->tournamentIds, tournamentId)) rank = std::max(rank, rule->maxFinalRank);
    }
    return rank;
}

}  // namespace

// ---- a row ----

void TournamentStandingsItem::describe(TypeDescription<TournamentStandingsItem>& type) {
    type.name("TournamentStandingsItem")
        .base<Component>()
        .field("player", &Item::player, required)
        .field("looks", &Item::looks, required)
        .field("statusLabel", &Item::statusLabel, required)
        .field("thruLabel", &Item::thruLabel, required)
        .field("scoreLabel", &Item::scoreLabel, required)
        .field("tbLabel", &Item::tbLabel, required)
        .operation("onClicked", &Item::onClicked);
}

// The model is copied into shown because onClicked needs it later, when the list may have moved on
// to other items. A model of another type makes the reference cast throw.
void TournamentStandingsItem::setData(LazyGeneralItemModel& model) {
    shown = dynamic_cast<TournamentStandingsModel&>(model);
    const TournamentLeaderboard::Entry& entry = shown.entry;
    player->show(entry.userId, entry.rank);
    looks->show("noTiebreaker", !shown.showTiebreakerPoints);
    thruLabel->setText(entry.roundFinal ? localized("tournaments.thru-final") : std::to_string(entry.thruChallenge));
    // With no table finished there is no score yet, so a dash stands where a 0 would look like a
    // result.
    scoreLabel->setText(entry.thruChallenge > 0 ? localizedNumber(entry.score) : "-");
    tbLabel->setText(entry.thruChallenge > 0 ? localizedNumber(entry.tiebreaker) : "-");
    // A round that isn't final still counts as over once the player is eliminated or the
    // tournament has ended. His own row then shows no status at all, and the rows of others never
    // show one.
    const bool isUnderWay =
        !entry.roundFinal && !entry.eliminatedStageIndex && !shown.config->hasEnded(TimeUtil::now());
    statusLabel->setText(entry.userId != currentUser()->id ? ""
                         : isUnderWay                      ? localized("tournaments.round-in-progress")
                         : entry.roundFinal                ? localized("tournaments.best-round")
                                                           : "");
    // Follows the same condition as the check in onClicked: no score card, nothing to open.
    getComponent<TavButton>()->setInteractable(entry.scorecard.has_value());
}

void TournamentStandingsItem::onClicked() {
    const TournamentLeaderboard::Entry& entry = shown.entry;
    if (!entry.scorecard) return;
    // thruChallenge counts tables and LoadData wants the last index: 5 tables through give 4, so a
    // sixth row shows dashes.
    openModal(TemplatePaths::TournamentScorecardModal,
              TournamentScorecardController::LoadData{entry.userId, shown.config, shown.divisionConfig,
                                                      shown.stageIndex, *entry.scorecard, entry.thruChallenge - 1});
}

// ---- the standings ----

void TournamentStandingsController::describe(TypeDescription<TournamentStandingsController>& type) {
    type.name("TournamentStandingsController")
        .base<Component>()
        .field("looks", &Standings::looks, required)
        .field("adapter", &Standings::adapter, required)
        .field("myBestScore", &Standings::myBestScore, required)
        .field("standingsTitleLabel", &Standings::standingsTitleLabel, required)
        .field("stageTitleLabel", &Standings::stageTitleLabel, required)
        .operation("gotoNextStage", &Standings::gotoNextStage)
        .operation("gotoPreviousStage", &Standings::gotoPreviousStage);
}

// Works from its arguments alone. The entries are taken in the board's order, so the cut line
// falls in the right place only if the board is sorted by rank.
TournamentStandingsController::Rows TournamentStandingsController::rowsOf(const TournamentLeaderboard& board,
                                                                          const TournamentStandingsModel& pattern,
                                                                          int cutLine, const std::string& ownId) {
    Rows rows;
    bool isUnderWay = false;
    std::set<std::string> players;  // a replay under way stands beside the best round, and takes no place
    for (const TournamentLeaderboard::Entry& entry : board.entries) {
        const bool isAnother = players.insert(entry.userId).second;
        // The line goes in just before the first new player beyond the cut. With cutLine 2 and
        // entries A, B, B, C, the set grows 1, 2, 2, 3, and the line lands before C. Without
        // isAnother, a second entry of A after C would find the size still at 3 and add another
        // line.
        if (cutLine > 0 && isAnother && std::ssize(players) == cutLine + 1)
            rows.models.push_back(std::make_shared<BasicModel>("ui_pool_leaderboards_item_rank_cutline"));
        const auto model = std::make_shared<TournamentStandingsModel>(pattern);
        model->entry = entry;
        if (entry.userId == ownId) {
            if (entry.roundFinal) rows.bestRound = model;
            // A round under way beats the best round in either order. Best at 3 and replay at 7
            // gives 3, then 7; replay at 3 and best at 7 stays at 3, as isUnderWay is set by then.
            // The index is read before the push and counts the cut line too.
            if (!entry.roundFinal || !isUnderWay) rows.scrollToIndex = static_cast<int>(rows.models.size());
            isUnderWay |= !entry.roundFinal;
        }
        rows.models.push_back(model);
    }
    // With no round under way, the best round is simply his row in the list and needs no second
    // place above it.
    if (!isUnderWay) rows.bestRound.reset();
    return rows;
}

// The try spans the whole body, so a missing entry and a failed request end alike: the view turns
// to "failed" and the exception goes on to the caller.
Task<> TournamentStandingsController::setData(std::shared_ptr<TournamentConfigItem> tournament,
                                              std::optional<int> stageIndex) try {
    tournamentConfig = std::move(tournament);
    tournamentEntry = tournamentService().getUserTournamentEntry(tournamentConfig->id);
    divisionConfig = tournamentEntry ? divisionOf(*tournamentConfig, tournamentEntry->division) : nullptr;
    // The keys are stage numbers only, so boards left from another tournament would pass for this
    // one's.
    allLeaderboards.clear();
    looks->setLook("loading");
    // Has to come before currentActiveStageIndex and getLeaderboard, which both use
    // tournamentEntry without a check.
    if (!divisionConfig) throw Exception("TournamentScorecardController: null tournamentEntry not allowed.");
    stageViewing = stageIndex.value_or(currentActiveStageIndex());
    standingsTitleLabel->setText(
        localized("tournaments.division-standings", {{"division", divisionConfig->getName()}}));
    co_await getLeaderboard(stageViewing);
    if (isAlive()) updateLeaderboardUI();
} catch (const Exception&) {
    if (isAlive()) looks->setLook("failed");
    throw;
}

// A stage that has ended stays in view until the server has ranked it.
int TournamentStandingsController::currentActiveStageIndex() const {
    const Instant now = TimeUtil::now();
    const int active = tournamentConfig->getActiveStageIndex(now);
    const int ended = tournamentConfig->hasStageEnded(active, now) ? active : active - 1;
    // While stage 2 runs and stage 1 still waits for the server, this gives 1. Stage 0 has none
    // before it, and the check on active keeps the result from becoming -1, which means OVERALL.
    return active > 0 && tournamentEntry->isWaitingForStageToProcess(ended) ? active - 1 : active;
}

// A single-stage tournament takes its line from the tournaments it leads on to, a multi-stage one
// from the stage itself. Of three stages, index 1 has its own cutLine, while index 2 is the last
// and gives 0, so rowsOf draws no line. The overall view uses the stage now active.
int TournamentStandingsController::cutLine() const {
    if (!tournamentConfig->isMultiStage()) return qualifyingRankOf(tournamentConfig->id);
    const int stage = stageViewing == OVERALL ? currentActiveStageIndex() : stageViewing;
    return stage + 1 < std::ssize(divisionConfig->stages) ? divisionConfig->stages[stage]->cutLine : 0;
}

Task<> TournamentStandingsController::getLeaderboard(int stage) {
    const std::optional<int> option = stage == OVERALL ? std::nullopt : std::optional(stage);
    // Comes before the request, so that the standings aren't answered from an older cached copy.
    tournamentService().invalidateLeaderboardCaches(tournamentEntry->tournamentInstanceId, option);
    const auto board = co_await tournamentService().getTournamentLeaderboard(tournamentConfig->id, option);
    std::vector<std::string> players;
    for (const TournamentLeaderboard::Entry& entry : board->entries) players.push_back(entry.userId);
    co_await UserInfoManager::fetchNames(std::move(players));
    // Stored last, after the names have come: if either request fails, the stage stays out of the
    // map and the next visit tries again.
    if (isAlive()) allLeaderboards[stage] = board;
}

// Together the two steps form a ring that relies on OVERALL being -1. With stage 2 active, next
// goes 0, 1, 2, OVERALL and then -1 + 1 = 0 again; previous goes from OVERALL to 2, 1, 0 and then
// 0 - 1 = OVERALL.
void TournamentStandingsController::gotoNextStage() {
    gotoStage(stageViewing < currentActiveStageIndex() ? stageViewing + 1 : OVERALL).forget();
}

void TournamentStandingsController::gotoPreviousStage() {
    gotoStage(stageViewing == OVERALL ? currentActiveStageIndex() : stageViewing - 1).forget();
}

// Title and list change together; where the standings don't come, both stay.
Task<> TournamentStandingsController::gotoStage(int stage) {
    // Set before the wait, so a second tap steps on from the stage already asked for and not from
    // the one still drawn.
    const int before = std::exchange(stageViewing, stage);
    try {
        if (!allLeaderboards.contains(stage)) co_await getLeaderboard(stage);
    } catch (const Exception&) {
        // Goes back only if no later tap has chosen another stage in the meantime.
        if (stageViewing == stage) stageViewing = before;
        co_return;
    }
    // An answer for a stage the player has since left isn't drawn, but it stays in allLeaderboards
    // for his return.
    if (isAlive() && stageViewing == stage) updateLeaderboardUI();
}

// The board for stageViewing must already be in the map, as at() throws when it isn't.
void TournamentStandingsController::updateLeaderboardUI() {
    TournamentStandingsModel pattern;
    pattern.config = tournamentConfig;
    pattern.divisionConfig = divisionConfig;
    // The overall view is -1, which can't index a stage, so its score cards open on stage 0.
    pattern.stageIndex = std::max(stageViewing, 0);
    pattern.showTiebreakerPoints = divisionConfig->areAnyStageChallengesStandardConfiguration();
    const Rows rows = rowsOf(*allLeaderboards.at(stageViewing), pattern, cutLine(), currentUser()->id);

    looks->setLook(rows.models.empty() ? "empty" : "");
    looks->show("multiStage", tournamentConfig->isMultiStage());
    looks->show("noTiebreaker", !pattern.showTiebreakerPoints);
    stageTitleLabel->setText(stageViewing == OVERALL
                                 ? localized("tournaments.overall")
                                 : localized("tournaments.round-label", {{"index", std::to_string(stageViewing + 1)}}));
    myBestScore->object().setActive(rows.bestRound != nullptr);
    if (rows.bestRound) myBestScore->setData(*rows.bestRound);
    // The list is replaced before the scroll, since scrollToIndex counts in the new rows.
    adapter->data.ResetItems(rows.models);
    scrollToRow(*adapter, rows.scrollToIndex);
}

void TournamentStandingsScreenController::describe(TypeDescription<TournamentStandingsScreenController>& type) {
    using C = TournamentStandingsScreenController;
    type.name("TournamentStandingsScreenController")
        .base<UIScreen>()
        .field("tournamentStandingsController", &C::tournamentStandingsController, required);
}

void TournamentStandingsScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(
        allSettled<void>({tournamentStandingsController->setData(loadData<std::shared_ptr<TournamentConfigItem>>())}));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// ---- the leaders ----

void TournamentLeadersItem::describe(TypeDescription<TournamentLeadersItem>& type) {
    type.name("TournamentLeadersItem")
        .base<Component>()
        .field("player", &TournamentLeadersItem::player, required)
        .field("coinsLabel", &TournamentLeadersItem::coinsLabel, required);
}

void TournamentLeadersItem::setData(LazyGeneralItemModel& model) {
    const TournamentLeaderboardEntry& leader = dynamic_cast<LeaderModel&>(model).leader;
    player->show(leader.userId, leader.rank);
    coinsLabel->setText(localizedNumber(leader.coinsEarned));
}

void TournamentLeadersModalController::describe(TypeDescription<TournamentLeadersModalController>& type) {
    type.name("TournamentLeadersModalController")
        .base<UIScreen>()
        .field("looks", &Leaders::looks, required)
        .field("adapter", &Leaders::adapter, required)
        .operation("selectAllTimeTab", &Leaders::selectAllTimeTab)
        .operation("selectWeeklyTab", &Leaders::selectWeeklyTab);
}

void TournamentLeadersModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Both spans start at once. One that fails leaves its own board with hasCome false and doesn't
    // touch the other.
    addLoadDependency(allSettled<void>({fetch(LeaderboardSpan::ALL_TIME), fetch(LeaderboardSpan::WEEKLY)}));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void TournamentLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    // Calls selectTab and not chooseTab, so the first tab is shown without posting a menu event.
    selectTab(LeaderboardSpan::ALL_TIME);
}

// The top, and below it those around him who aren't in it.
Task<> TournamentLeadersModalController::fetch(LeaderboardSpan span) {
    const TournamentLeaderboardResult result = co_await tournamentService().getLeaderboard(span);
    std::vector<TournamentLeaderboardEntry> leaders = result.topEntries;
    // Takes the highest rank and not the last element, so the order of topEntries doesn't matter.
    // If the top ends at rank 50 and the local entries are 49 to 52, only 51 and 52 are added.
    const int lastTopRank = leaders.empty() ? 0 : std::ranges::max(leaders, {}, &TournamentLeaderboardEntry::rank).rank;
    std::ranges::copy_if(result.userLocalEntries, std::back_inserter(leaders),
                         [&](const auto& near) { return near.rank > lastTopRank; });
    Board& board = boards.at(static_cast<std::size_t>(span));
    // Set even when no leaders came, which lets selectTab tell an empty board from one that
    // failed. The rows below are appended, so fetch must run just once for each span.
    board.hasCome = true;
    for (const TournamentLeaderboardEntry& leader : leaders) {
        // The size before the push is the row's own index. If he isn't listed, ownRow stays 0 and
        // the list opens at the top.
        if (leader.userId == currentUser()->id) board.ownRow = static_cast<int>(board.rows.size());
        board.rows.push_back(std::make_shared<LeaderModel>(leader));
    }
}

void TournamentLeadersModalController::chooseTab(LeaderboardSpan span) {
    postEnterMenu(AnalyticsWord::TOURNAMENT_LEADERS, enumName(span));
    selectTab(span);
}

// A board that hasn't come has no rows, so the reset also clears away the other tab's list under
// the "failed" look.
void TournamentLeadersModalController::selectTab(LeaderboardSpan span) {
    const Board& board = boards.at(static_cast<std::size_t>(span));
    looks->show("failed", !board.hasCome);
    looks->show("empty", board.hasCome && board.rows.empty());
    adapter->data.ResetItems(board.rows);
    scrollToRow(*adapter, board.ownRow);
}
