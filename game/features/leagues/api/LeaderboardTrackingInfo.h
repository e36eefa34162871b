// What the player has gained since he last looked at the standings.
#pragma once

struct LeaderboardTrackingInfo {
    int coins = 0, numGames = 0, wins = 0, losses = 0, trophies = 0;

    void reset() { *this = {}; }
    LeaderboardTrackingInfo clone() const { return *this; }
};
