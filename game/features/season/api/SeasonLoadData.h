// What the season's screen is opened with. The modal that sells the pass takes the player's `RewardSeasonUserData`.
#pragma once

struct SeasonPassLoadData {
    static constexpr int missionsTab = 0, rewardsTab = 1;
    int tabIndex = missionsTab;
};
