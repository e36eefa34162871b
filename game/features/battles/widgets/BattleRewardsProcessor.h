// Hands out what ended battles have left for the player.
#pragma once
#include <memory>

#include "engine/async/Task.h"
#include "game/features/battles/api/BattleLoadData.h"

struct BattleRewardGrant;

namespace BattleRewardsProcessor {

// All that waits, the oldest first: its results unless he has seen them, then its prize.
Task<> processRewards();
// True when a prize waits, and the end of its battle opens in place of the lobby.
bool processRewardsForEventEndFlow();

BattleEventResultsLoadData resultsOf(const BattleRewardGrant& grant);
void noteResultsSeen(const BattleRewardGrant& grant);  // until it is claimed
// With the points that it brought his club. Fails when the claim does.
Task<> claimAndReveal(std::shared_ptr<BattleRewardGrant> grant);

}  // namespace BattleRewardsProcessor
