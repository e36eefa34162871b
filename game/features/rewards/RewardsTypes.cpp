#include "engine/types/TypeDescription.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"

void registerRewardsTypes() { registerType<ClaimGlobalRewardGrantsCommand>(); }
