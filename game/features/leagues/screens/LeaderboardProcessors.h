// The two steps of the screen flow in which the boards speak up. A modal that fails to open is passed over.
#pragma once
#include "engine/async/Task.h"

namespace LeaderboardMatchEndProcessor {

// Shows how the matches since the last call have moved the player among his friends, and then in his league.
Task<> processEndMatchResults();

}  // namespace LeaderboardMatchEndProcessor

namespace LeaderboardRewardsProcessor {

// Claims what ended leagues have brought, and shows the last of them: standings, promotion, divisions and case.
Task<> processRewards();

}  // namespace LeaderboardRewardsProcessor
