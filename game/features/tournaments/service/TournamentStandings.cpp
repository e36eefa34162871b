// The standings of tournaments, and the prizes that wait to be claimed.
#include "game/core/collections/Collections.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/service/TournamentService.h"
#include "game/online/CommandResults.h"
#include "game/online/models/User.h"

// Fetches standings through two caches and finds the prizes that still wait. The loaders built
// here turn a key into a server command and its answer into a value, so the methods for boards and
// rows have little left to do but form the key. The global leaderboard goes past the caches.
// Prizes take another way: each lookup filters the grants that RewardServiceApi holds at that
// moment, and one that finds nothing gives null, an empty list or an empty optional.
void TournamentService::buildCaches() {
    using Board = std::shared_ptr<TournamentLeaderboard>;
    const auto loadBoard = [this](const BoardKey& key, Promise<Board> board) {
        // Undoes the value_or(-1) with which the key was formed: {id, 3} asks for stage 3, {id,
        // -1} for no stage at all.
        const std::optional<int> stage = key.second < 0 ? std::nullopt : std::optional(key.second);
        settle(board, runCommand(GetTournamentLeaderboardCommand({key.first, stage})),
               [key](const GetTournamentLeaderboardResult& answer) {
                   // A missing board is turned into an error here, so that no null board reaches
                   // the cache or whoever waits for it.
                   if (!answer.leaderboard) throw Exception("The server has no standings of " + key.first);
                   return answer.leaderboard;
               });
    };
    // Serves several rows with one command. The ids are captured by value below, since the answer
    // comes after this function has returned.
    const auto loadRows = [this](OrderedSet<std::string> ids, Promise<OrderedMap<std::string, Row>> rows) {
        settle(rows, ask(*this, GetLatestTournamentEntriesCommand({{ids.begin(), ids.end()}})),
               [ids](const GetLatestTournamentEntriesResult& answer) {
                   OrderedMap<std::string, Row> found;
                   // Goes through the ids that were asked for, not those in the answer: an id the
                   // server leaves out still gets a row, an empty one.
                   for (const std::string& id : ids) found.set(id, getOrDefault(answer.tournamentEntries, id));
                   return found;
               });
    };
    // Sets neither a size nor a lifetime, unlike the cache of rows; a board known to have changed
    // is dropped through invalidateLeaderboardCaches.
    tournamentLeaderboardCache = CacheBuilder<BoardKey, Board>().setValueLoader(loadBoard).build();
    // Keeps at most 64 rows, each for six minutes at the longest, so a rank on the screen may lag
    // behind by that much unless its row is invalidated.
    tournamentEntryCache = CacheBuilder<std::string, Row>()
                               .setMaxEntries(64)
                               .setMaxTimeToLive(Duration::fromMinutes(6))
                               .setBatchLoader(loadRows, 0.2f, 8)
                               .build();
}

Promise<std::shared_ptr<TournamentLeaderboard>> TournamentService::getTournamentLeaderboard(
    const std::string& tournamentId, std::optional<int> stageIndex) {
    // The entry is needed for its instance id, under which the boards are kept; the id of the
    // tournament alone wouldn't find one.
    const Entry entry = getUserTournamentEntry(tournamentId);
    if (!entry) return rejectedWith<std::shared_ptr<TournamentLeaderboard>>("User not entered in tournament");
    return tournamentLeaderboardCache->get({entry->tournamentInstanceId, stageIndex.value_or(-1)});
}

Promise<TournamentService::Row> TournamentService::getTournamentEntry(const std::string& tournamentInstanceId) {
    return tournamentEntryCache->get(tournamentInstanceId);
}

void TournamentService::invalidateLeaderboardCaches(const std::string& tournamentInstanceId,
                                                    std::optional<int> stageIndex) {
    // The key must be formed just as in getTournamentLeaderboard, or the stale board stays.
    tournamentLeaderboardCache->invalidate({tournamentInstanceId, stageIndex.value_or(-1)});
    tournamentEntryCache->invalidate(tournamentInstanceId);
}

Promise<TournamentLeaderboardResult> TournamentService::getLeaderboard(LeaderboardSpan leaderboardSpan) {
    return runCommand(GetGlobalTournamentLeaderboardCommand({leaderboardSpan}))
        .then(*this, [](const GetGlobalTournamentLeaderboardResult& answer) {
            return TournamentLeaderboardResult{answer.topPlayers, answer.userLocalPlayers};
        });
}

// ---- prizes ----

std::shared_ptr<TournamentRewardGrant> TournamentService::getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                                bool checkForBagType) const {
    for (const auto& grant :
         service<RewardServiceApi>().getGrants<TournamentRewardGrant>(GrantReason::tournamentComplete)) {
        const TournamentRewardDefn& prize = grant->tournamentRewardDefn;
        // The first grant with this id decides: if it fails the check for a bag, the answer is
        // null and later grants aren't looked at.
        if (prize.id == rewardDefnId) return !checkForBagType || prize.hasMysteryBagToClaim() ? grant : nullptr;
    }
    return nullptr;
}

std::shared_ptr<TournamentStageRewardGrant> TournamentService::getPendingStageRewardGrant() const {
    const auto grants = getPendingStageRewardGrants({});
    // Takes the last grant of the list; back() on an empty list would be undefined, hence the
    // check.
    return grants.empty() ? nullptr : grants.back();
}

std::vector<std::shared_ptr<TournamentStageRewardGrant>> TournamentService::getPendingStageRewardGrants(
    const std::string& tournamentId) const {
    auto grants =
        service<RewardServiceApi>().getGrants<TournamentStageRewardGrant>(GrantReason::tournamentStageComplete);
    // Works on the local list, so the filter leaves other callers' results alone.
    if (!tournamentId.empty())
        std::erase_if(grants, [&](const auto& grant) { return grant->tournamentId != tournamentId; });
    return grants;
}

std::vector<std::int64_t> TournamentService::getPendingStageRewardGrantIds(const std::string& tournamentId) const {
    std::vector<std::int64_t> ids;
    for (const auto& grant : getPendingStageRewardGrants(tournamentId)) ids.push_back(grant->grantId);
    return ids;
}

TournamentService::Entry TournamentService::getNextTournamentStandingsToDisplay() const {
    // The first completed entry whose prize still waits is next. A rewardDefnId of 0 is passed
    // over without a search, and once the prize is no longer among the grants, the entry isn't
    // offered again.
    for (auto& entry : currentUser()->tournamentUserData->completedEntries())
        if (entry.rewardDefnId != 0 && getPendingRewardGrant(entry.rewardDefnId, false)) return std::move(entry);
    return std::nullopt;
}

std::set<std::int64_t>& TournamentService::claimedTournamentGrants() { return claimedGrantIds; }
