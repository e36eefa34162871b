/*
 * Turns requests about cups into server commands and keeps the user's own cup data current.
 * Updates that arrive as sideband data replace what the user object holds and are then announced
 * as an event. Reward summaries go through a cache, while standings, trophies and rewards are
 * requested anew on each call. Pending prizes are found by matching a cup's reward ids with the
 * grants of the reward service.
 */
#include "game/features/cup/service/CorvaneCupService.h"

#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

// The answer names the players of each list by id and keeps their figures in one shared list of
// entries. Each id is looked up there, the order of the ids is kept, and an id without an entry is
// skipped.
CorvaneCupLeaderboard leaderboardOf(const GetCorvaneCupLeaderboardResult& answer) {
    const auto rows = [&](const std::vector<std::string>& userIds) {
        std::vector<CorvaneCupLeaderboard::Entry> found;
        for (const std::string& userId : userIds)
            if (const auto* const row = firstWhere(answer.entries, &CorvaneCupLeaderboard::Entry::userId, userId))
                found.push_back(*row);
        return found;
    };
    // Filled by position: overall, tournament, battle, each with the leaders before the local
    // players. All six have the same type, so a swapped pair would still compile.
    return {rows(answer.topCorvaneCupPlayers), rows(answer.userLocalCorvaneCupPlayers),
            rows(answer.topTournamentPlayers), rows(answer.userLocalTournamentPlayers),
            rows(answer.topBattlePlayers),     rows(answer.userLocalBattlePlayers)};
}

}  // namespace

CorvaneCupService::CorvaneCupService() {
    // Called by the cache for an id it doesn't hold; settle passes the outcome of the command on
    // to the cache's promise.
    const auto loadSummary = [this](const std::string& id, Promise<CorvaneCupRewardSummary> summary) {
        settle(summary, runCommand(GetCorvaneCupRewardSummaryCommand({id})),
               [](const GetCorvaneCupRewardSummaryResult& answer) { return answer.rewardSummary; });
    };
    rewardSummaryCache = CacheBuilder<std::string, CorvaneCupRewardSummary>()
                             .setMaxTimeToLive(Duration::fromMinutes(60))
                             .setValueLoader(loadSummary)
                             .build();
    publishesOfUser<UserCorvaneCupUpdatedEvent>(
        [](User& user) { return UserCorvaneCupUpdatedEvent{{}, user.corvaneCupUserData}; });
    onSideband(&SidebandData::corvaneCupUserData, [this](User& user, const auto& cups) {
        // The new data must be stored first, because the event that is republished next is built
        // from this field.
        user.corvaneCupUserData = cups;
        republish<UserCorvaneCupUpdatedEvent>();
    });
}

Promise<CorvaneCupLeaderboard> CorvaneCupService::getCorvaneCupLeaderboard(const std::string& corvaneCupInstanceId,
                                                                           const std::string& userId) {
    // The command takes the cup first and the user second. The two trophy methods below receive
    // them the other way round and swap them; both are strings, so a mix-up would go unnoticed by
    // the compiler.
    return runCommand(GetCorvaneCupLeaderboardCommand({corvaneCupInstanceId, userId})).then(*this, leaderboardOf);
}

Promise<GetCorvaneCupTournamentTrophiesResult> CorvaneCupService::getCorvaneCupTournamentTrophies(
    const std::string& userId, const std::string& corvaneCupInstanceId) {
    return runCommand(GetCorvaneCupTournamentTrophiesCommand({corvaneCupInstanceId, userId}));
}

Promise<GetCorvaneCupBattleTrophiesResult> CorvaneCupService::getCorvaneCupBattleTrophies(
    const std::string& userId, const std::string& corvaneCupInstanceId) {
    return runCommand(GetCorvaneCupBattleTrophiesCommand({corvaneCupInstanceId, userId}));
}

Promise<GetCorvaneCupRewardsResult> CorvaneCupService::getCorvaneCupRewards(const std::string& corvaneCupId,
                                                                            CorvaneCupBracket bracket) {
    return runCommand(GetCorvaneCupRewardsCommand({corvaneCupId, bracket}));
}

Promise<CorvaneCupRewardSummary> CorvaneCupService::getCorvaneCupRewardSummary(const std::string& corvaneCupId) {
    return rewardSummaryCache->get(corvaneCupId);
}

void CorvaneCupService::invalidateCorvaneCupRewardSummaryCache(const std::string& corvaneCupId) {
    rewardSummaryCache->invalidate(corvaneCupId);
}

std::optional<CorvaneCupEntry> CorvaneCupService::getNextCorvaneCupEntryToDisplay() const {
    std::optional<CorvaneCupEntry> latest;
    if (const auto user = currentUser())
        for (const CorvaneCupEntry& entry : user->corvaneCupUserData->completedEntries)
            if (getPendingRewardGrant(entry.rewardDefnIds, false)) latest = entry;
    return latest;
}

std::shared_ptr<CorvaneCupRewardGrant> CorvaneCupService::getPendingRewardGrant(
    const std::vector<std::int64_t>& rewardDefnIds, bool checkForBagType) const {
    for (const auto& grant :
         service<RewardServiceApi>().getGrants<CorvaneCupRewardGrant>(GrantReason::corvaneCupComplete)) {
        const CorvaneCupRewardDefn& prize = grant->corvaneCupRewardDefn;
        // The first grant that matches decides. If a bag is asked for and that grant has none to
        // claim, the answer is null even if a later grant would also match.
        if (holds(rewardDefnIds, prize.id)) return !checkForBagType || prize.hasMysteryBagToClaim() ? grant : nullptr;
    }
    return nullptr;
}
