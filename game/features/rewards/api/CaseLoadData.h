// What the screen that opens a case is opened with. The modal that unlocks one takes its slot's index, an `int`.
#pragma once
#include <string>

#include "game/features/rewards/api/RewardServiceApi.h"

struct OpenMysteryRewardsLoadData {
    BagType mysteryBagType{};
    RewardGrants rewardGrants;
    bool immediatelyEarnedBag = false;
    std::string locationOpened, rewardSource;
};
