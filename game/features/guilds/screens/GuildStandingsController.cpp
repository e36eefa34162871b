/*
 * Fills one scroll list with clubs, either those of the player's league or those of the season's
 * board, and puts rows between them where promotion or relegation begins. setData stores the
 * season and starts fillList, which empties the list and reports its progress through events;
 * refresh later replaces the rows without that. Both get their rows from currentRows, which
 * follows selectedOption. They share the counter newest: whoever begins a request makes earlier
 * ones stale, and stale work stops before it touches the list.
 */
#include "game/features/guilds/screens/GuildStandingsController.h"

#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/features/guilds/screens/GuildDivisionController.h"
#include "game/features/guilds/screens/GuildListItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

using namespace GuildUtils;
using enum GuildStandingsController::GuildStandingsListType;

namespace {

constexpr int bestDivision = GuildDivisionController::MAX_DIVISIONS, divisionByPoints = bestDivision - 1;

std::vector<GuildCutline> linesByRank(const GuildLeague& league, int division) {
    const int count = static_cast<int>(league.leaderboard.size());
    std::vector<GuildCutline> lines;
    for (int index = 0; index < count; ++index) {
        if (division < divisionByPoints) {
            // A promotion index names the last club that goes up, so the line stands below it:
            // index 4 gives position 5. The greatest leap is tested first, so that lines at the
            // same place come best first.
            if (index == league.maxPromotion3Index) lines.push_back({index + 1, division + 3});
            if (index == league.maxPromotion2Index) lines.push_back({index + 1, division + 2});
            if (index == league.maxPromotionIndex) lines.push_back({index + 1, division + 1});
        }
        // minRelegationIndex names the first club that goes down: 20 matches at index 19 and gives
        // position 20, right above it. The bounds keep this line from standing below the first
        // club alone or after the last.
        if (index > 0 && index < count - 1 && index + 1 == league.minRelegationIndex)
            lines.push_back({index + 1, division - 1});
    }
    return lines;
}

// The last club stands above the line whatever its points, and no club above it can go down.
std::vector<GuildCutline> linesByPoints(const GuildLeague& league, int threshold) {
    const auto& entries = league.leaderboard;
    const int count = static_cast<int>(entries.size());
    if (count == 0) return {};
    // Stops at the first club that does not exceed the threshold, or at the last. With 900, 700,
    // 400 and 100 points and a threshold of 500 it stops at index 2, which is below, so the line
    // has position 2. A threshold of 700 stops it at index 1, which counts as above, and again
    // gives 2.
    int index = 0;
    while (index < count - 1 && entries[index].guildPoints > threshold) ++index;
    const bool isBelow = entries[index].guildPoints != threshold && index < count - 1;
    std::vector<GuildCutline> lines{{isBelow ? index : index + 1, bestDivision}};
    // The club at index does not go down, nor do the first two. In the example with a threshold of
    // 500 and a minRelegationIndex of 3 this gives 2, so the line has position 3 and the last of
    // the four clubs goes down.
    const int lastToStay = std::max({index, 1, league.minRelegationIndex - 1});
    if (lastToStay < count - 1) lines.push_back({lastToStay + 1, divisionByPoints - 1});
    return lines;
}

std::shared_ptr<GuildListCutlineItemData> rowOf(const GuildCutline& line, int division, int threshold) {
    using enum GuildListCutlineItemData::Way;
    const auto row =
        std::make_shared<GuildListCutlineItemData>(line.division > division ? promotion : demotion, line.division);
    if (line.division > division && threshold > 0) row->title = "+" + localizedNumber(threshold) + " " + row->title;
    return row;
}

bool showsGuild(const SimpleBaseModel& row, const std::string& guildId) {
    // A row of another type gives null and matches no club. A club's row holds one of two entries,
    // set by cohortRows or by seasonRows.
    const auto* const data = dynamic_cast<const GuildListItemData*>(&row);
    return data &&
           (data->leaderboardEntry ? data->leaderboardEntry->guildId : data->guildLeaderboardEntry->guildId) == guildId;
}

}  // namespace

std::vector<GuildCutline> guildCutlinesOf(const GuildLeague& league, int division, int threshold) {
    return division == divisionByPoints ? linesByPoints(league, threshold) : linesByRank(league, division);
}

void GuildStandingsController::describe(TypeDescription<GuildStandingsController>& type) {
    using C = GuildStandingsController;
    type.name("GuildStandingsController")
        .base<Component>()
        .field("adapter", &C::adapter, required)
        .field("cohortToggle", &C::cohortToggle, required)
        .field("listToggle", &C::listToggle, required)
        .field("disableRankChange", &C::disableRankChange)
        .field("onLoadingList", &C::onLoadingList)
        .field("onNotLoadingList", &C::onNotLoadingList)
        .field("onFailed", &C::onFailed)
        .field("onNoData", &C::onNoData)
        .operation("retry", &C::retry);
}

void GuildStandingsController::onWake() {
    listToggle->onValueChanged.add(*this, [this](bool isOn) {
        // setData sets selectedOption before it moves the toggle, so a change that it causes here
        // finds nothing new and starts no second fill.
        if (const auto option = isOn ? SEASON : STANDINGS; option != selectedOption) updateList(option);
    });
    EventHub::instance()->subscribe<UserGuildUpdatedEvent>(*this, [this](const auto&) {
        // While a fill is under way isFilled is false. A refresh would then take over as the
        // newest request, and the fill would stop without reporting the end of loading.
        if (isFilled) refresh().toPromise().fail(*this, [] {}).done();  // what is on display just stays
    });
}

Task<> GuildStandingsController::setData(std::string guildLeagueSeasonId, bool withCutlines) {
    // Begun before the wait for the club, so that this call, if its answer comes late, does not
    // overwrite a later setData.
    const int request = newest.begin();
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    newest.require(*this, request);
    co_await setData(*info, guildLeagueSeasonId, withCutlines);
}

Task<> GuildStandingsController::setData(const GuildInfo& guildInfo, const std::string& guildLeagueSeasonId,
                                         bool withCutlines) {
    // This overload is no coroutine: it reads its references before it returns, and the task works
    // on the fields, so the arguments need not outlive the call.
    guildLeagueInstance = seasonOf(guildInfo, guildLeagueSeasonId);
    localLeaderboardEntry.reset();
    showCutlines = withCutlines;
    selectedOption = STANDINGS;
    cohortToggle->setIsOn(true);
    return fillList();
}

void GuildStandingsController::cleanup() {
    GuildScreenStateController::cleanup();
    isFilled = false;
    // There is an entry to save if cohortRows found the player's club. Taking it out means that a
    // second cleanup saves nothing.
    if (const auto own = std::exchange(localLeaderboardEntry, {}))
        guildService().saveGuildLeaderboardEntrySnapshot(guildLeagueInstance.guildLeagueId, &*own);
}

void GuildStandingsController::updateList(GuildStandingsListType option) {
    selectedOption = option;
    fillList().toPromise().fail(*this, [] {}).done();  // the list itself shows that it has failed
}

Task<> GuildStandingsController::fillList() {
    const int request = newest.begin();
    isFilled = false;
    adapter->data.Clear();
    onLoadingList.raise();
    Rows rows;
    try {
        rows = co_await currentRows(request);
    } catch (const Exception&) {
        // A fill that has been overtaken must not report failure over the newer one. The exception
        // still goes on to whoever awaits the fill.
        if (isAlive() && newest.is(request)) onFailed.raise();
        throw;
    }
    // Needs no check of its own, as cohortRows and seasonRows both call require after their last
    // wait.
    adapter->data.ResetItems(rows);
    isFilled = true;
    onNotLoadingList.raise();
    onNoData.raise(rows.empty());
    scrollToOwnRow();
}

// While the player looks on, his club and its rivals earn points and change places. The list stays where it is, unless
// his club has left the view.
Task<> GuildStandingsController::refresh() {
    const int request = newest.begin();
    const Rows rows = co_await currentRows(request);
    co_await guildService().getGuildSummary(guildLeagueInstance.guildId);  // so that its row needs no placeholders
    newest.require(*this, request);
    const auto isOwnInView = [this] { return adapter->GetItemViewsHolderIfVisible(ownRow()) != nullptr; };
    const bool wasInView = isOwnInView();
    adapter->data.ResetItems(rows);
    if (wasInView && !isOwnInView()) scrollToOwnRow();
}

int GuildStandingsController::ownRow() const {
    const auto& rows = adapter->data.List();
    const auto own =
        std::ranges::find_if(rows, [&](const auto& row) { return showsGuild(*row, guildLeagueInstance.guildId); });
    return own == rows.end() ? -1 : static_cast<int>(own - rows.begin());
}

void GuildStandingsController::scrollToOwnRow() { adapter->ScrollTo(std::max(ownRow(), 0), false, true).done(); }

auto GuildStandingsController::currentRows(int request) -> Task<Rows> {
    return selectedOption == SEASON ? seasonRows(request) : cohortRows(request);
}

std::shared_ptr<GuildListItemData> GuildStandingsController::newRow() const {
    const auto row = std::make_shared<GuildListItemData>();
    row->guildLeagueId = guildLeagueInstance.guildLeagueId;
    row->guildLeagueSeasonId = guildLeagueInstance.guildLeagueSeasonId;
    row->disableRankChange = disableRankChange;
    return row;
}

auto GuildStandingsController::cohortRows(int request) -> Task<Rows> {
    const int division = guildLeagueInstance.division;
    const std::shared_ptr<GuildLeague> fetched =
        co_await guildService().getGuildLeague(guildLeagueInstance.guildLeagueId);
    newest.require(*this, request);
    if (!fetched) throw Exception("The server has sent no league");
    int threshold = 0;
    if (division == divisionByPoints)
        threshold =
            co_await guildService().getTourProThreePromotionPointThreshold(guildLeagueInstance.guildLeagueSeasonId);
    newest.require(*this, request);

    // Sorts a copy, since others may hold the fetched league too. guildCutlinesOf needs this
    // order, and clubs of equal rank keep the order in which they came.
    GuildLeague league = *fetched;
    std::ranges::stable_sort(league.leaderboard, {}, &GuildLeague::LeaderboardEntry::rankIndex);
    Rows rows;
    for (const GuildLeague::LeaderboardEntry& entry : league.leaderboard) {
        const auto row = newRow();
        row->leaderboardEntry = entry;
        rows.push_back(row);
        if (entry.guildId == guildLeagueInstance.guildId) localLeaderboardEntry = entry;
    }
    if (!showCutlines) co_return rows;
    // Positions count clubs, while each line put in shifts the rows below it by one, which above
    // makes up for: positions 5 and 20 go in at 5 and 21. This works because the lines come from
    // the top.
    for (int above = 0; const GuildCutline& line : guildCutlinesOf(league, division, threshold))
        rows.insert(rows.begin() + line.position + above++, rowOf(line, division, threshold));
    co_return rows;
}

auto GuildStandingsController::seasonRows(int request) -> Task<Rows> {
    const std::string guildId = guildLeagueInstance.guildId;
    guildService().invalidateGuildLeague(guildLeagueInstance.guildLeagueId);
    GuildLeaderboardResult board = co_await guildService().getGuildLeagueLeaderboard(
        LeaderboardScope::SEASON, guildLeagueInstance.guildLeagueSeasonId, guildId);
    newest.require(*this, request);
    // If the player's club is among the top, just userLocalEntries are listed, so that it cannot
    // appear from both lists. Otherwise the top comes first and userLocalEntries follow.
    if (firstWhere(board.topEntries, &GuildLeaderboardEntry::guildId, guildId)) board.topEntries.clear();
    Rows rows;
    for (const auto* const entries : {&board.topEntries, &board.userLocalEntries}) {
        for (const GuildLeaderboardEntry& entry : *entries) {
            const auto row = newRow();
            row->guildLeaderboardEntry = entry;
            rows.push_back(row);
        }
    }
    co_return rows;
}
