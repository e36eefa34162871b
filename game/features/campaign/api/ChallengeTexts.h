// The formulas of challenges and levels as sentences. One that can't be read is shown as it stands.
#pragma once
#include <string>

#include "game/features/campaign/api/CampaignChallengeConfig.h"

struct User;

namespace ChallengeExpressionEvaluator {

// The text's key is `locStrKey` and a segment for each thing that the rule or the two limits ask for.
std::string getLocString(const std::string& locStrKey, const std::string& expressionStr, int maxShots, int maxSecs,
                         bool useFullDescription);
std::string getDescriptionLocString(const CampaignChallengeConfig::Rules& rules);
std::string getStarLocString(const CampaignChallengeConfig::Rules& rules, int star);

}  // namespace ChallengeExpressionEvaluator

namespace ExpressionFormatter {

// Knows the trophies of one tour, and of all.
std::string getCampaignUnlockDescription(const std::string& expression, const User& user);

}  // namespace ExpressionFormatter
