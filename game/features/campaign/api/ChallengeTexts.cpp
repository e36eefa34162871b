/*
 * Puts the rules of a challenge and the conditions for unlocking a level into words. For a
 * challenge the rule is parsed, the functions that it calls are collected, and a localization key
 * is put together from segments for the goal, the limits and the conditions, with the numbers
 * passed as parameters. Unlock conditions are matched against two known shapes instead. An
 * expression that can't be parsed is returned as its own text.
 */
#include "game/features/campaign/api/ChallengeTexts.h"

#include <map>

#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"
#include "game/core/text/Expression.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

namespace {

using Kind = Expression::Kind;

// Turns a parse failure into none, so that a faulty rule costs a readable text and not the screen;
// didMeetRequirement lets the same failure through.
std::optional<Expression> tryParse(const std::string& text) {
    try {
        return Expression::parse(text);
    } catch (const Exception&) {
        return std::nullopt;
    }
}

// The functions that a rule calls, each with the number that its last call gives it.
class Calls {
public:
    explicit Calls(const Expression& rule) { gather(rule); }
    bool has(const std::string& name) const { return arguments.contains(name); }
    // The fallback serves both for a function that isn't called and for one called without a
    // number; has tells the two apart.
    int value(const std::string& name, int otherwise = 0) const {
        return has(name) ? arguments.at(name).value_or(otherwise) : otherwise;
    }

private:
    // Walks down through the operators to the calls. It stops at a call, so a call inside
    // another's argument isn't collected. Of maxShots(3) and maxShots(5) in one rule the 5
    // remains.
    void gather(const Expression& node) {
        if (node.kind == Kind::call) {
            arguments[node.name] = node.firstArgument();
        } else {
            for (const Expression& operand : node.operands) gather(operand);
        }
    }
    std::map<std::string, std::optional<int>> arguments;
};

// What is to be cleared.
struct Goal {
    // Ends in '-' unless it is empty, so that the next segment can simply be appended.
    std::string segment;
    int targets = 0, exploding = 0;
};

// The order of the tests decides which goal names the text. Exploding balls come first because
// their segment can take the targets in as well: clearExplodingBalls(2) with clearTargets(5) gives
// "clear-x-exploding-balls-and-target-balls-", with 5 targets and 2 exploding.
Goal goalOfChallenge(const Calls& calls) {
    const int targets = calls.value("clearTargets");
    const std::string andTargets = calls.has("clearTargets")  ? "and-target-balls-"
                                   : calls.has("clearTarget") ? "and-target-ball-"
                                                              : "";
    if (calls.has("clearRedExplodingBalls"))
        return {"clear-red-exploding-balls-" + andTargets, targets, calls.value("clearRedExplodingBalls")};
    if (calls.has("clearExplodingBalls")) {
        const int exploding = calls.value("clearExplodingBalls");
        return {(exploding > 0 ? "clear-x-exploding-balls-" : "clear-exploding-balls-") + andTargets, targets,
                exploding};
    }
    // Stripes, like yellows below, hand over their count as targets, so it reaches the text as
    // target_balls.
    if (calls.has("clearStripes")) return {"clear-x-stripe-balls-", calls.value("clearStripes")};
    if (calls.has("clearTargets")) return {targets > 0 ? "clear-x-target-balls-" : "clear-target-balls-", targets};
    if (calls.has("clearTarget")) return {"clear-target-ball-"};
    const int yellows = calls.value("clearYellows");
    // One yellow ball, or no number, takes the singular key, so the plural starts above 1 here and
    // not above 0.
    if (calls.has("clearYellows")) return {yellows > 1 ? "clear-x-yellow-balls-" : "clear-yellow-ball-", yellows};
    // Also the goal of a rule that calls none of the functions above, such as clearTable() or
    // allTargetBallsCleared().
    return {"clear-table-"};
}

// A star names a goal only if it asks for a number of targets. Otherwise the segment is empty and
// the key consists of limits and conditions.
Goal goalOfStar(const Calls& calls) {
    const int targets = calls.value("clearTargets");
    return {targets > 0 ? "clear-x-target-balls-" : "", targets};
}

// The order here is the order in the key, whatever the order in the rule. Changing it changes the
// keys that are looked up.
constexpr std::pair<const char*, const char*> conditionSegments[] = {{"inDesignatedPockets", "designated-pockets-"},
                                                                     {"purpleAllowed", "purple-allowed-"},
                                                                     {"noExplodingBallsHit", "no-exploding-"},
                                                                     {"noObstaclesHit", "no-obstacles-"},
                                                                     {"noSolidsHit", "no-solids-"},
                                                                     {"avoidBlackExploding", "no-black-exploding-"}};

}  // namespace

std::string ChallengeExpressionEvaluator::getLocString(const std::string& locStrKey, const std::string& expressionStr,
                                                       int maxShots, int maxSecs, bool useFullDescription) {
    const std::optional<Expression> rule = tryParse(expressionStr);
    if (!rule) return expressionStr;
    const Calls calls(*rule);
    const Goal goal = useFullDescription ? goalOfChallenge(calls) : goalOfStar(calls);
    // A number in the rule goes before the limit of the challenge, so a star can ask for fewer
    // shots than are allowed. Negative seconds are raised to 0, as the division below would give
    // negative parts.
    const int shots = calls.value("maxShots", maxShots), seconds = std::max(0, calls.value("maxSecs", maxSecs));

    std::string key = locStrKey + goal.segment;
    if (useFullDescription && calls.has("inOrder")) key += "in-order-";
    // The limit of the challenge decides whether shots are mentioned at all, the number from the
    // rule only between singular and plural. With a limit of 5, a star with maxShots(1) gets
    // "shot-".
    if (maxShots > 0) key += shots == 1 ? "shot-" : "shots-";
    // hideTime works for the stars alone; the full description names the time even so.
    if (maxSecs > 0 && (useFullDescription || !calls.has("hideTime"))) key += "time-";
    for (const auto& [name, segment] : conditionSegments)
        if (calls.has(name)) key += segment;
    // Takes off the separator that the last segment left: "campaign.sp-desc-clear-table-shots-"
    // becomes "campaign.sp-desc-clear-table-shots". With no segments at all it is the one at the
    // end of locStrKey.
    if (key.ends_with('-')) key.pop_back();

    // A count of 0 becomes an empty text, since it means that no number was given.
    const auto countText = [](int count) { return count > 0 ? std::to_string(count) : ""; };
    // All parameters are passed whichever key was built. 65 seconds are split into 1 and 5 and
    // shown as 1:05.
    return localized(key, {{"target_balls", countText(goal.targets)},
                           {"exploding_balls", countText(goal.exploding)},
                           {"shots", std::to_string(shots)},
                           {"time", formatText("{0:0}:{1:00}", seconds / 60, seconds % 60)}});
}

std::string ChallengeExpressionEvaluator::getDescriptionLocString(const CampaignChallengeConfig::Rules& rules) {
    return getLocString("campaign.sp-desc-", rules.descriptionRule, rules.maxShots, rules.timeLimit, true);
}

std::string ChallengeExpressionEvaluator::getStarLocString(const CampaignChallengeConfig::Rules& rules, int star) {
    // Any number but 1 and 2 gets the rule of the third star.
    const std::string& rule = star == 1 ? rules.star1Rule : star == 2 ? rules.star2Rule : rules.star3Rule;
    return getLocString("campaign.sp-starRule-", rule, rules.maxShots, rules.timeLimit, false);
}

std::string CampaignChallengeConfig::getDescription() const {
    return ChallengeExpressionEvaluator::getDescriptionLocString(rules);
}

std::string CampaignChallengeConfig::getStarDescription(int star) const {
    return ChallengeExpressionEvaluator::getStarLocString(rules, star);
}

// Knows two shapes, both with a plain number on the right: totalTrophies, and tourTrophies with
// the number of a tour. Anything else comes back as the expression itself.
std::string ExpressionFormatter::getCampaignUnlockDescription(const std::string& expression, const User& user) {
    const std::optional<Expression> rule = tryParse(expression);
    // The kind is checked first because only a binary node is sure to have the two operands read
    // next.
    if (!rule || rule->kind != Kind::binary) return expression;
    const Expression &counted = rule->operands[0], &limit = rule->operands[1];
    // A literal may hold something other than a number; get_if then gives null, and the expression
    // is returned unchanged.
    const double* const required = limit.kind == Kind::literal ? std::get_if<double>(&limit.value) : nullptr;
    if (!required) return expression;
    if (counted.kind == Kind::parameter && counted.name == "totalTrophies")
        return localized("campaign.level-unlockDesc2", {{"requiredTrophies", toText(*required)}});
    if (counted.kind != Kind::call || counted.name != "tourTrophies" || !counted.firstArgument()) return expression;
    const int tour = *counted.firstArgument();
    // The player's trophies are needed for this shape alone. A tour without an entry gives null
    // and is shown as 0 trophies.
    const TourEntry* const entry = std::as_const(*user.h2hUserData).getTour(TourType::eightball).entries.find(tour);
    return localized("campaign.level-unlockDesc", {{"currTrophies", std::to_string(entry ? entry->trophies : 0)},
                                                   {"requiredTrophies", toText(*required)},
                                                   {"tour", std::to_string(tour)}});
}
