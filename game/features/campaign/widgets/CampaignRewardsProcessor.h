// Claims the campaign's grants, all but those of completed levels, which the map hands out.
#pragma once
#include "engine/async/Task.h"
#include "game/features/campaign/api/CampaignLoadData.h"

namespace CampaignRewardsProcessor {

// Whatever waits, silently: for the start.
Task<> processRewards();
// Those of challenges.
Task<ProcessedCampaignRewards> processCampaignRewards();
// Those of new levels, each with its modal if the campaign is open to him.
Task<> processCampaignUnlocks();

}  // namespace CampaignRewardsProcessor
