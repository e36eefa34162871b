// What analytics are told of the campaign.
#pragma once
#include "game/features/analytics/api/Reports.h"

struct CampaignActiveChallenge;
struct CampaignChallengeConfig;
struct ShotSimResults;

namespace GameAnalyticsUtils {

using CampaignLevel = std::shared_ptr<const CampaignProgressionItem>;

void sendAnalyticsCampaignLevelEvent(bool isEntering, const CampaignLevel& selectedLevel);
// Entering is told when the server has counted the attempt. Without an active challenge it takes the service's.
void sendAnalyticsChallengeEvent(bool isEntering, const CampaignChallengeConfig& config,
                                 const std::string& resultString,
                                 std::shared_ptr<const CampaignActiveChallenge> activeChallenge = {});
void sendAnalyticsCampaignEndOfShotData(const ShotSimResults& results);

}  // namespace GameAnalyticsUtils
