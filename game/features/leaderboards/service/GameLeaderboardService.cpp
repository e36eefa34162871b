/*
 * Wraps requests for board entries in their server commands, and works out locally where the
 * player stood among his friends before his latest games. The constructor subscribes to
 * configuration updates and keeps the set of disabled channels from them; fetchFriends consults
 * that set before it asks the server.
 */
#include "game/features/leaderboards/service/GameLeaderboardService.h"

#include <algorithm>

#include "game/features/friends/api/FriendServiceApi.h"
#include "game/online/config/VantelServiceApi.h"

GameLeaderboardService::GameLeaderboardService() {
    subscribe<VantelUpdatedEvent>([this](const VantelUpdatedEvent& configs) {
        using Channels = OrderedSet<std::string>;
        // Each update replaces the whole set. A value that can't be parsed gives an empty set, so
        // no channel is disabled then.
        friendLBsDisabledChannels =
            tryFromJson<Channels>(configs["friendLBsDisabledChannels"].stringVal).value_or(Channels());
    });
}

// Takes the gains off the player's entry in the by-value board, then counts who would be ahead of
// him. The board must hold the player himself, else this throws.
int GameLeaderboardService::calculatePreviousFriendsIndex(Entries<TrophyRowData> friendsLeaderboard,
                                                          const std::string& userId, int trophies, int wins,
                                                          int losses) const {
    const auto own = std::ranges::find(friendsLeaderboard, userId, &LeaderboardEntry<TrophyRowData>::userId);
    if (own == friendsLeaderboard.end()) throw Exception("userId not found in friends leaderboard");
    own->rowData.trophies -= trophies;
    own->rowData.wins -= wins;
    own->rowData.losses -= losses;
    const LeaderboardEntryComparer<TrophyRowData> isAhead{TrophyLeaderboardDefinition().descendingComparer};
    // The result counts from 0: with two entries ahead of the reduced one it is 2, which is the
    // third place.
    return static_cast<int>(
        std::ranges::count_if(friendsLeaderboard, [&](const auto& other) { return isAhead(other, *own); }));
}

Promise<GetUserLeaderboardEntryResult> GameLeaderboardService::fetchOwn(GetUserLeaderboardEntryParams params) {
    return runCommand(GetUserLeaderboardEntryCommand(std::move(params)));
}

Promise<LeaderboardEntriesResult> GameLeaderboardService::fetchRange(GetLeaderboardEntriesRangeParams params) {
    return runCommand(GetLeaderboardEntriesRangeCommand(std::move(params)));
}

Promise<LeaderboardEntriesResult> GameLeaderboardService::fetchLocal(GetLocalLeaderboardEntriesParams params) {
    return runCommand(GetLocalLeaderboardEntriesCommand(std::move(params)));
}

Promise<LeaderboardEntriesResult> GameLeaderboardService::fetchFriends(const std::string& leaderboardId,
                                                                       const std::string& channel) {
    // A disabled channel gets an empty result at once, and no command is sent.
    if (friendLBsDisabledChannels.contains(channel)) return Promise<LeaderboardEntriesResult>::resolved({});
    GetFriendsLeaderboardEntriesParams params{leaderboardId, {}};
    for (const std::string& id : service<FriendServiceApi>().getFriendUserIds()) params.uids.insert(id);
    return runCommand(GetFriendsLeaderboardEntriesCommand(std::move(params)));
}
