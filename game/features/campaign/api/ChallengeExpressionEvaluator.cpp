/*
 * Decides whether a star rule is met by the state of a challenge. The rule is parsed into an
 * expression, and each function that it calls is looked up by name in a table of requirements,
 * which read the ChallengeContext and get the call's first argument. The evaluated expression has
 * to come out as true or false; a failure is logged together with the rule and passed on to the
 * caller.
 */
#include "game/features/campaign/api/ChallengeExpressionEvaluator.h"

#include <map>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "game/core/text/Expression.h"
#include "game/table/rules/challenge/ChallengeContext.h"

namespace {

using Requirement = bool (*)(const ChallengeContext& context, int argument);

constexpr Requirement isCleared = [](const ChallengeContext& context, int) {
    return context.targetBallsRemaining() == 0;
};
constexpr Requirement areExplodingBallsCleared = [](const ChallengeContext& context, int) {
    return context.explodingBallsRemaining() == 0;
};
constexpr Requirement isNoObstacleHit = [](const ChallengeContext& context, int) {
    return context.obstaclesHit() == 0;
};
// Always met, so that names which matter only for the wording in ChallengeTexts.cpp can stand in a
// rule without being unknown here.
constexpr Requirement onlyShapesTheText = [](const ChallengeContext&, int) { return true; };

// A function used in star rules needs an entry here, even if it has no condition of its own.
const std::map<std::string, Requirement, std::less<>> requirements{
    {"clearTargets",
     [](const ChallengeContext& context, int count) {
         const int remaining = context.targetBallsRemaining();
         // A count of 0 asks for all targets, any other for at least that many. With 8 targets and
         // 3 remaining, 5 are cleared: clearTargets(5) is met, clearTargets(6) and clearTargets()
         // are not.
         return count == 0 ? remaining == 0 : context.numTargetBalls - remaining >= count;
     }},
    {"clearTarget", isCleared},
    {"clearTable", isCleared},
    {"allTargetBallsCleared", isCleared},
    {"clearExplodingBalls", areExplodingBallsCleared},
    {"clearRedExplodingBalls", areExplodingBallsCleared},
    {"maxShots", [](const ChallengeContext& context, int shots) { return context.shotsTaken() <= shots; }},
    {"maxSecs", [](const ChallengeContext& context,
                   int seconds) { return context.elapsedTimeTaken <= static_cast<float>(seconds); }},
    {"noExplodingBallsHit", [](const ChallengeContext& context, int) { return context.explodingBallsHit() == 0; }},
    {"noObstaclesHit", isNoObstacleHit},
    {"noSolidsHit", isNoObstacleHit},
    {"hideTime", onlyShapesTheText},
    {"inOrder", onlyShapesTheText},
    {"inDesignatedPockets", onlyShapesTheText},
    {"purpleAllowed", onlyShapesTheText},
    {"avoidBlackExploding", onlyShapesTheText},
    {"clearStripes", onlyShapesTheText},
    {"clearYellows", onlyShapesTheText},
};

}  // namespace

bool ChallengeExpressionEvaluator::didMeetRequirement(const std::string& expression, const ChallengeContext& context) {
    try {
        const auto answer = [&](const Expression& asked) -> std::optional<Expression::Value> {
            const auto requirement = requirements.find(asked.name);
            // Only calls of listed functions get an answer; parameters and unknown names give
            // none.
            if (asked.kind != Expression::Kind::call || requirement == requirements.end()) return {};
            // A call without an argument passes 0, which is how clearTargets() comes to mean all
            // of them.
            return requirement->second(context, asked.firstArgument().value_or(0));
        };
        const Expression::Value value = Expression::parse(expression).evaluate(answer);
        if (const bool* const isMet = std::get_if<bool>(&value)) return *isMet;
        // Thrown inside the try so that a rule with a numeric result is logged below like one that
        // can't be parsed.
        throw Exception("a star rule is met or not; this one gives a number");
    } catch (const Exception&) {
        logError("Error evaluating " + expression);
        throw;
    }
}
