// From a request that opens one of the player's cases to the stage on which its rewards come out.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "game/features/rewards/api/MysteryBoxServiceApi.h"

namespace CaseOpening {

// True when the stage has loaded. False when nothing was opened; the player has been told of a failure.
Task<bool> reveal(Promise<RewardGrants> request, BagType bagType, std::string rewardSource);

std::optional<Instant> freeCaseTime();  // from when it can be opened
bool isFreeCaseReady();
// Input is locked meanwhile, and a second call does nothing.
Task<bool> openFreeCase();

}  // namespace CaseOpening
