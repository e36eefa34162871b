#pragma once
#include <string>

class ChallengeContext;

// Star rules are formulas over what happened in a challenge so far.
namespace ChallengeExpressionEvaluator {

// Logs a rule that it can't answer, and fails.
bool didMeetRequirement(const std::string& expression, const ChallengeContext& context);

}  // namespace ChallengeExpressionEvaluator
