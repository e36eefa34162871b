/*
 * Maps the computer opponent's settings to JSON, answers its questions of chance and builds
 * settings from the ladder of strengths. The yes-or-no rules each compare a stored percentage with
 * a fresh number from the shared random source. The distance thresholds come from the current game
 * data, with fixed values in its place. On the ladder, a tier is checked and turned into an index
 * in one method, and the fast break settings are a changed copy of a tier's.
 */
#include "game/online/models/MatchBotConfig.h"

#include "engine/base/Random.h"
#include "engine/scene/Resources.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/online/Current.h"
#include "game/online/models/BotLadder.h"
#include "game/online/models/GlobalGameData.h"

using AIRules = MatchBotConfig::AIRulesConfig;

namespace {
// In metres, and used only while there is no current game data.
constexpr float longBankWithoutServer = 1.5f, longKickWithoutServer = 1;

// Draws start at 1, so that a chance of 0 can't succeed in a test of the form chance >= draw.
int drawPercent() { return sharedRandom().range(1, 100); }
}  // namespace

void MatchBotConfig::describe(TypeDescription<MatchBotConfig>& type) {
    type.field("aiRulesConfig", &MatchBotConfig::aiRulesConfig)
        .field("minimumScore", &MatchBotConfig::minimumScore)
        .field("distFromTarget", &MatchBotConfig::distFromTarget);
}

void MatchBotConfig::TieBreakTargetRange::describe(TypeDescription<TieBreakTargetRange>& type) {
    type.field("min", &TieBreakTargetRange::min).field("max", &TieBreakTargetRange::max);
}

void AIRules::KickShotConfig::describe(TypeDescription<KickShotConfig>& type) {
    type.field("missPctsWhenWithInDistanceThreshold", &KickShotConfig::missPctsWhenWithInDistanceThreshold)
        .field("missPctsWhenOverDistanceThreshold", &KickShotConfig::missPctsWhenOverDistanceThreshold);
}

// The four numbers are whole percentages or weights, while the length limit is a constant of the
// type and can't be set from JSON.
void AIRules::ComboConfig::describe(TypeDescription<ComboConfig>& type) {
    type.field("comboLineWeight", &ComboConfig::comboLineWeight)
        .field("netDistanceWeight", &ComboConfig::netDistanceWeight)
        .field("directionWeight", &ComboConfig::directionWeight)
        .field("missPctWhenBallsAreConnected", &ComboConfig::missPctWhenBallsAreConnected);
}

// The first name is also the JSON name, except for comboConfig, which is stored as
// comboMissConfig. dontConfirmCalculatedShots is left out, so reading can't set it.
void AIRules::describe(TypeDescription<AIRulesConfig>& type) {
    type.field("tier", &AIRules::tier)
        .field("straightMissPct", &AIRules::straightMissPct)
        .field("startingStraightMissPct", &AIRules::startingStraightMissPct)
        .field("ballsToSinkBeforeUsingStraightMissPct", &AIRules::ballsToSinkBeforeUsingStraightMissPct)
        .field("bankShotMissPcts", &AIRules::bankShotMissPcts)
        .field("cushionRuleBankShotMissPcts", &AIRules::cushionRuleBankShotMissPcts)
        .field("kickShotConfig", &AIRules::kickShotConfig)
        .field("cushionRuleKickShotConfig", &AIRules::cushionRuleKickShotConfig)
        .field("scratchPctWhenAvailable", &AIRules::scratchPctWhenAvailable)
        .field("mineMissPct", &AIRules::mineMissPct)
        .field("timerExpirationProbability", &AIRules::timerExpirationProbability)
        .field("comboConfig", &AIRules::comboConfig, jsonName("comboMissConfig"))
        .field("sensibleShotPct", &AIRules::sensibleShotPct);
}

// The starting percentage holds for the first balls only. With a limit of 3 it applies at 0, 1 and
// 2 balls sunk, and straightMissPct takes over at 3. A limit of 0 skips the start altogether.
int AIRules::getStraightMissPct(int ballsSunk) const {
    return ballsSunk < ballsToSinkBeforeUsingStraightMissPct ? startingStraightMissPct : straightMissPct;
}

// At 30 a draw of 30 passes and 31 fails. Asking twice can give two answers, so a caller that
// needs one decision must keep it.
bool AIRules::canScratch() const { return scratchPctWhenAvailable >= drawPercent(); }
// The test is turned round because the number is the chance to miss the mine: 100 never lands on
// it and 0 always does.
bool AIRules::canLandOnMine() const { return mineMissPct < drawPercent(); }
bool AIRules::takeSensibleShot() const { return sensibleShotPct >= drawPercent(); }

// Asks for the data at each call, so new game data takes effect at once.
float AIRules::bankShotTargetBallDistanceThreshold() {
    const auto data = currentGameData();
    return data ? data->botBankShotTargetBallDistThreshold() : longBankWithoutServer;
}
float AIRules::kickShotTargetBallDistanceThreshold() {
    const auto data = currentGameData();
    return data ? data->kickShotTargetBallDistThreshold() : longKickWithoutServer;
}

// ---- the ladder ----

void BotLadder::describe(TypeDescription<BotLadder>& type) { type.field("strengths", &BotLadder::strengths); }

void BotLadder::Strength::describe(TypeDescription<Strength>& type) {
    type.field("botConfig", &Strength::botConfig)
        .field("fastBreakExtraShots", &Strength::fastBreakExtraShots)
        .field("potPct", &Strength::potPct);
}

// Reads the file anew at each call and returns the ladder by value, so the caller owns it.
BotLadder BotLadder::load() {
    const auto file = resources().load<TextFile>("server/bots");
    if (!file) throw Exception("there is no server/bots.json");
    return fromJson<BotLadder>(file->text, JsonSettings::standard, "server/bots.json");
}

// Tiers count from 1, so tier 1 is strengths[0]. Tier 0 and anything above the strongest throw.
// The reference lasts only as long as this ladder and its list.
const BotLadder::Strength& BotLadder::strength(int tier) const {
    if (tier < 1 || tier > strongestTier())
        throw Exception("The computer's strengths go from 1 to " + std::to_string(strongestTier()) + ", not " +
                        std::to_string(tier));
    return strengths[static_cast<std::size_t>(tier - 1)];
}

MatchBotConfig BotLadder::fastBreakBotConfig(int tier, int targetBalls) const {
    // A copy, so the ladder keeps its own minimumScore for the next match.
    MatchBotConfig config = botConfig(tier);
    // With a target of 10 balls and 2 extra shots, the minimum score is 12.
    config.minimumScore = targetBalls + strength(tier).fastBreakExtraShots;
    return config;
}
