// The board of trophies: its two tabs of the leaderboards, and the player's move among his friends after a match.
#pragma once
#include "game/features/leaderboards/widgets/StandingsViews.h"

// The first ten, and then those around the player.
class GlobalStandingsController : public StandingsTab {
public:
    static void describe(TypeDescription<GlobalStandingsController>& type);

protected:
    Task<> fetchRows() override;
};

// Below the friends stands his place in the world.
class FriendStandingsController : public StandingsTab {
public:
    static void describe(TypeDescription<FriendStandingsController>& type);

protected:
    Task<> fetchRows() override;

private:
    Task<> showOwnEntry();

    Ref<LeaderboardRow> userRow;
};

class FriendsModalController : public StandingsResultScreen {
public:
    static void describe(TypeDescription<FriendsModalController>& type);
    void afterLoad() override;

private:
    Ref<LeaderboardList> friendsList;
};
