/*
 * Loads the rows of the trophy boards and chooses which looks the tabs show. Each tab's fetchRows
 * starts its requests, turns a failed list into an empty one, and fills `rows` for the views. The
 * modal fetches nothing: it replays a move from the data it was opened with.
 */
#include "game/features/leaderboards/screens/TrophyStandings.h"

#include "engine/canvas/Looks.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/leaderboards/api/GameLeaderboardServiceApi.h"
#include "game/features/leaderboards/api/LeaderboardLoadData.h"

namespace {

using Entries = GameLeaderboardServiceApi::Entries<TrophyRowData>;

constexpr int topRanks = 10;

GameLeaderboardServiceApi& boards() { return service<GameLeaderboardServiceApi>(); }

LeaderboardList::Rows rowsOf(const Entries& entries) {
    LeaderboardList::Rows rows;
    for (const auto& entry : entries) rows.push_back(LeaderboardItemData::of(entry));
    return rows;
}

// The failure is swallowed only in the promise returned; the request passed in keeps its own
// state, which the friends' tab reads afterwards.
Promise<Entries> orNone(const Owner& owner, const Promise<Entries>& request) {
    return request.fail(owner, [] { return Entries(); });
}

bool hasFriendsOrNetwork() {
    const FriendServiceApi& friends = service<FriendServiceApi>();
    return !friends.getFriends().empty() || !friends.getEnabledSocialNetworks().empty();
}

}  // namespace

void GlobalStandingsController::describe(TypeDescription<GlobalStandingsController>& type) {
    type.name("GlobalStandingsController").base<StandingsTab>();
}

Task<> GlobalStandingsController::fetchRows() {
    const TrophyLeaderboardDefinition board;
    // Started before the first wait, so both requests are under way together.
    const Promise<Entries> local = orNone(*this, boards().getLocalLeaderboardEntries(board));
    Entries entries = co_await orNone(*this, boards().getLeaderboardEntriesRange(board, 1, topRanks));
    const Entries around = co_await local;
    if (!isAlive()) co_return;
    // The two lists can overlap. For a player at rank 30 the rows around him may begin at 1, and
    // those up to 10 are already there.
    for (const auto& entry : around)
        if (entry.rank > topRanks) entries.push_back(entry);
    rows = rowsOf(entries);
    getComponent<Looks>()->show("empty", rows.empty());
}

void FriendStandingsController::describe(TypeDescription<FriendStandingsController>& type) {
    type.name("FriendStandingsController")
        .base<StandingsTab>()
        .field("userRow", &FriendStandingsController::userRow, required);
}

Task<> FriendStandingsController::fetchRows() {
    // Started first and awaited last, so the friends' list doesn't wait for the player's own row.
    const Task<> own = showOwnEntry();
    bool hasFailed = false;
    if (hasFriendsOrNetwork()) {
        const Promise<Entries> request =
            boards().getFriendsLeaderboardEntries(TrophyLeaderboardDefinition(), "main_menu");
        rows = rowsOf(co_await orNone(*this, request));
        // Read from the request itself, since the promise from orNone turns a failure into an
        // empty list.
        hasFailed = request.state() == PromiseState::rejected;
    }
    if (!isAlive()) co_return;
    const bool hasFriends = !service<FriendServiceApi>().getFriends().empty();
    // Without friends, a single row still counts as empty.
    getComponent<Looks>()->show("empty", rows.size() < 2 && !hasFriends);
    // A failure without friends shows only the empty look, because no rows came.
    getComponent<Looks>()->show("failed", hasFailed && hasFriends);
    co_await own;
}

// Errors end here, so a failed request for this row doesn't disturb the list above it.
Task<> FriendStandingsController::showOwnEntry() try {
    const auto entry = co_await boards().getUserLeaderboardEntry(TrophyLeaderboardDefinition());
    if (!entry || !isAlive()) co_return;
    getComponent<Looks>()->add("ranked");
    userRow->Setup(LeaderboardItemData::of(*entry));
} catch (const Exception&) {
    // The friends are shown without it.
}

void FriendsModalController::describe(TypeDescription<FriendsModalController>& type) {
    type.name("FriendsModalController")
        .base<StandingsResultScreen>()
        .field("friendsList", &FriendsModalController::friendsList, required);
}

void FriendsModalController::afterLoad() {
    StandingsResultScreen::afterLoad();
    const auto& [entries, previousIndex, trophiesEarned] = loadData<FriendsModalLoadData>();
    // The index comes from outside, so it is checked against the list before use; -1 or one past
    // the end means there is no earlier place to replay from.
    const bool hasMoved = previousIndex >= 0 && previousIndex < std::ssize(entries);
    friendsList->replayMove(rowsOf(entries), hasMoved ? entries[previousIndex].rank : -1, trophiesEarned);
}
