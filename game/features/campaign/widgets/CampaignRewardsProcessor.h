// Claims the campaign's grants, all but those of completed levels, which the map hands out.
#pragma once
#include "engine/async/Task.h"
#include "game/features/campaign/api/CampaignLoadData.h"

namespace CampaignRewardsProcessor {

// Whatever waits, silently: for the start.
Task<> processRewards();
// Hands out the rewards of challenges.
Task<ProcessedCampaignRewards> processCampaignRewards();
// Hands out the rewards of new levels, each with its modal if the campaign is open to him.
Task<> processCampaignUnlocks();

}  // namespace CampaignRewardsProcessor
