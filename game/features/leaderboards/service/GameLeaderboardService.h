// Asks the server for the entries of its boards.
#pragma once
#include "game/features/leaderboards/api/GameLeaderboardServiceApi.h"
#include "game/online/FeatureService.h"

// Implements the leaderboard interface with the commands of the feature service. The fetching
// overrides are private, so callers reach them through the interface, while
// calculatePreviousFriendsIndex can be called on the class itself and sends nothing.
class GameLeaderboardService : public FeatureService, public GameLeaderboardServiceApi {
public:
    GameLeaderboardService();

    int calculatePreviousFriendsIndex(Entries<TrophyRowData> friendsLeaderboard, const std::string& userId,
                                      int trophies, int wins, int losses) const override;

private:
    const Owner& asOwner() const override { return *this; }
    Promise<GetUserLeaderboardEntryResult> fetchOwn(GetUserLeaderboardEntryParams params) override;
    Promise<LeaderboardEntriesResult> fetchRange(GetLeaderboardEntriesRangeParams params) override;
    Promise<LeaderboardEntriesResult> fetchLocal(GetLocalLeaderboardEntriesParams params) override;
    Promise<LeaderboardEntriesResult> fetchFriends(const std::string& leaderboardId,
                                                   const std::string& channel) override;

    // Empty until the first configuration update, so up to then fetchFriends holds no channel
    // back.
    OrderedSet<std::string> friendLBsDisabledChannels;
};
