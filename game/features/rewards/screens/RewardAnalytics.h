// What is reported of rewards as they are shown.
#pragma once
#include <string>

#include "game/features/rewards/api/CaseLoadData.h"

namespace RewardAnalytics {

// Reports the items that the case was opened with; those of its grants follow one by one.
void reportGivenItems(const OpenMysteryRewardsLoadData& opening);
void reportOpened(const OpenMysteryRewardsLoadData& opening, const RewardedItem& item);
void reportAwardedCueBall(const CueBallCardPack& pack, const std::string& locationAwarded,
                          const std::string& checkpointChallengeId);
void reportViewed(const std::string& itemName, const std::string& itemType);

}  // namespace RewardAnalytics
