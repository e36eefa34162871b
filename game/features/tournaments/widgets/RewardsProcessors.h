// Handing out what tournaments and the cup have left for the player. Each screen waits for him. Whatever fails, a pass
// ends, and also when he leaves the menu; what it didn't reach waits for the next. There is one pass at a time.
#pragma once
#include <memory>

#include "engine/async/Task.h"

struct TournamentConfigItem;
struct TournamentRewardGrant;

namespace TournamentRewardsProcessor {

// Ended tournaments, then ended stages, each with its standings; at last once the cup points of them all.
Promise<> processAllTournamentRewards(CancellationToken visit);
// Claims and reveals, unless that has been done.
Task<> processTournamentReward(std::shared_ptr<TournamentRewardGrant> grant,
                               std::shared_ptr<TournamentConfigItem> config);

}  // namespace TournamentRewardsProcessor

namespace CorvaneCupRewardsProcessor {

// The standings of battles, of tournaments and of both. Fails when a claim does.
Promise<> processAllCorvaneCupRewards(CancellationToken visit);

}  // namespace CorvaneCupRewardsProcessor
