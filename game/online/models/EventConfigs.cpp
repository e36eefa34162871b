// Tours, tournaments, battles and club seasons as the server describes them.
#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Rules.h"
#include "game/online/models/TournamentConfigItem.h"

void Rules::describe(TypeDescription<Rules>& type) {
    type.field("call8Ball", &Rules::call8Ball)
        .field("call9Ball", &Rules::call9Ball)
        .field("callAllShots", &Rules::callAllShots)
        .field("cushionShot8Ball", &Rules::cushionShot8Ball)
        .field("cushionShot9Ball", &Rules::cushionShot9Ball)
        .field("cushionShotAll", &Rules::cushionShotAll)
        .field("continueOnPocket8BallAndScratch", &Rules::continueOnPocket8BallAndScratch)
        .field("continueOnPocket8BallAndFoul", &Rules::continueOnPocket8BallAndFoul);
}

// tour is the number that the text methods below put into their keys or values, and tourType picks
// the family of texts that they use.
void H2HConfigItem::describe(TypeDescription<H2HConfigItem>& type) {
    type.field("tour", &H2HConfigItem::tour)
        .field("tourType", &H2HConfigItem::tourType)
        .field("maxTrophies", &H2HConfigItem::maxTrophies)
        .field("matchConfigId", &H2HConfigItem::matchConfigId)
        .field("trophiesRequiredToUnlock", &H2HConfigItem::trophiesRequiredToUnlock)
        .field("coinCost", &H2HConfigItem::coinCost)
        .field("friendChallengeCoinCost", &H2HConfigItem::friendChallengeCoinCost)
        .field("tokenCost", &H2HConfigItem::tokenCost)
        .field("trophiesEarned", &H2HConfigItem::trophiesEarned)
        .field("trophiesLost", &H2HConfigItem::trophiesLost)
        .field("rules", &H2HConfigItem::rules)
        .field("friendChallengeEnabled", &H2HConfigItem::friendChallengeEnabled)
        .field("metadata", &H2HConfigItem::metadata);
}

// The color stays as the text that was read; GetColor() converts it at each call, so there is no
// second copy to keep in step.
void H2HConfigItem::MetaData::describe(TypeDescription<MetaData>& type) { type.field("color", &MetaData::color); }

Color H2HConfigItem::GetColor() const { return htmlColor(metadata.color); }

// The placeholder here is "val", while numberText() fills "value". Each name has to match the one
// that its translations use.
std::string H2HConfigItem::getTourNumber() const { return localized("common.tour", {{"val", std::to_string(tour)}}); }

// Nine-ball and fast break have texts of their own, and whatever other type comes in falls through
// to the 8-ball ones. A new TourType would therefore show as 8-ball until it gets a branch both
// here and in getTourTitle().
std::string H2HConfigItem::getDistinctTourNumber() const {
    if (tourType == TourType::nineball) return getNineBallTourNumber();
    return tourType == TourType::fastbreak ? getFastBreakTourNumber() : get8BallTourNumber();
}

std::string H2HConfigItem::getTourTitle() const {
    if (tourType == TourType::nineball) return getNineBallTourTitle();
    return tourType == TourType::fastbreak ? getFastBreakTourTitle() : get8BallTourTitle();
}

// One translation serves all tours, since the number goes in as a value and the key stays the
// same. Key "a" with tour 3 asks for "tour-select.a" with value 3.
std::string H2HConfigItem::numberText(const std::string& key) const {
    return localized("tour-select." + key, {{"value", std::to_string(tour)}});
}

// Here the number is part of the key, so each tour needs a translation of its own. Section "a",
// keyStart "b-" and tour 3 give "a.b-3"; keyStart has to bring its own dash, as only the dot is
// added.
std::string H2HConfigItem::ownText(const std::string& section, const std::string& keyStart) const {
    return localized(section + '.' + keyStart + std::to_string(tour));
}

void describe(EnumDescription<TournamentChallengeStyle>& type) {
    using enum TournamentChallengeStyle;
    type.value("standard", standard)
        .value("blockerBalls", blockerBalls)
        .value("deadPockets", deadPockets)
        .value("mineFields", mineFields)
        .value("eliminator", eliminator)
        .value("explodingBalls", explodingBalls);
}

// twoBallsSameShot is a flat amount, but threePlusBallsSameShot gets multiplied; see
// pointsForPocketingMultipleBalls().
void TiebreakerPoints::describe(TypeDescription<TiebreakerPoints>& type) {
    using Record = TiebreakerPoints;
    type.field("targetBall", &Record::targetBall)
        .field("twoBallsSameShot", &Record::twoBallsSameShot)
        .field("threePlusBallsSameShot", &Record::threePlusBallsSameShot)
        .field("kickShot", &Record::kickShot)
        .field("bankShot", &Record::bankShot)
        .field("comboShot", &Record::comboShot)
        .field("caromShot", &Record::caromShot);
}

// The hook at the end of the chain fills in what isn't among the fields: the parent of each
// division, and the index, division and tiebreaker points of each challenge. A tournament that is
// built in code rather than read has to get these links some other way.
void TournamentConfigItem::describe(TypeDescription<TournamentConfigItem>& type) {
    using Record = TournamentConfigItem;
    type.field("name", &Record::name)
        .field("openDuration", &Record::openDuration)
        .field("closeDuration", &Record::closeDuration)
        .field("displayName", &Record::displayName)
        .field("crvcPointsEnabled", &Record::crvcPointsEnabled)
        .field("guildPointsEnabled", &Record::guildPointsEnabled)
        .field("guildBonusEnabled", &Record::guildBonusEnabled)
        .field("guildBonusMultiplier", &Record::guildBonusMultiplier)
        .field("divisions", &Record::divisions)
        .field("rules", &Record::rules)
        .field("imageUrl", &Record::imageUrl)
        .field("tiebreakerPoints", &Record::tiebreakerPoints)
        .field("rewardTableHash", &Record::rewardTableHash)
        .field("stages", &Record::stages)
        .field("resetStageScores", &Record::resetStageScores)
        .field("lockedCueId", &Record::lockedCueId)
        .field("requiredCueId", &Record::requiredCueId)
        .field("cueLevel", &Record::cueLevel)
        .field("lockedCueBallId", &Record::lockedCueBallId)
        .field("lockedTableId", &Record::lockedTableId)
        .field("requiredTableId", &Record::requiredTableId)
        .field("useAccuracyMeter", &Record::useAccuracyMeter)
        .field("metadata", &Record::metadata)
        .field("entryRequirements", &Record::entryRequirements)
        .afterRead(&Record::afterRead);
}

// timesOf() also fills this struct by position with the times of the whole tournament, start first
// and end second.
void TournamentConfigItem::BaseStageConfig::describe(TypeDescription<BaseStageConfig>& type) {
    type.field("startTime", &BaseStageConfig::startTime).field("endTime", &BaseStageConfig::endTime);
}

// A rewardTableTournamentId that isn't empty is enough to make isDaisyChained() true, whatever the
// entry requirements are.
void TournamentConfigItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("ignoreToaster", &MetaData::ignoreToaster)
        .field("featured", &MetaData::featured)
        .field("rewardTableTournamentId", &MetaData::rewardTableTournamentId)
        .field("displayWhenIneligible", &MetaData::displayWhenIneligible);
}

// The base has no keys of its own. Each kind of rule registers under it with variantOf() and a
// name, and code that needs a certain kind finds it with dynamic_cast.
void TournamentConfigItem::EntryRequirement::describe(TypeDescription<EntryRequirement>&) {}

// No fields follow, so what is read for this rule is its kind and nothing else. The same goes for
// the purchase, promo code and expression rules below.
void TournamentConfigItem::UserListRule::describe(TypeDescription<UserListRule>& type) {
    type.variantOf<EntryRequirement>("UserListRule");
}

void TournamentConfigItem::CorvanePassRule::describe(TypeDescription<CorvanePassRule>& type) {
    type.variantOf<EntryRequirement>("CorvanePassRule").field("rewardSeasonIds", &CorvanePassRule::rewardSeasonIds);
}

// tournamentIds may be empty. isDaisyChained() then passes over the rule, while
// getTournamentFinishesRule() still returns it.
void TournamentConfigItem::TournamentFinishesRule::describe(TypeDescription<TournamentFinishesRule>& type) {
    using Record = TournamentFinishesRule;
    type.variantOf<EntryRequirement>("TournamentFinishesRule")
        .field("quantity", &Record::quantity)
        .field("maxFinalRank", &Record::maxFinalRank)
        .field("startTime", &Record::startTime)
        .field("endTime", &Record::endTime)
        .field("tournamentIds", &Record::tournamentIds);
}

void TournamentConfigItem::CorvaneCupFinishesRule::describe(TypeDescription<CorvaneCupFinishesRule>& type) {
    type.variantOf<EntryRequirement>("CorvaneCupFinishesRule")
        .field("quantity", &CorvaneCupFinishesRule::quantity)
        .field("maxFinalRank", &CorvaneCupFinishesRule::maxFinalRank)
        .field("corvaneCupIds", &CorvaneCupFinishesRule::corvaneCupIds);
}

void TournamentConfigItem::RealMoneyPurchaseRule::describe(TypeDescription<RealMoneyPurchaseRule>& type) {
    type.variantOf<EntryRequirement>("RealMoneyPurchaseRule");
}

void TournamentConfigItem::PromoCodeRule::describe(TypeDescription<PromoCodeRule>& type) {
    type.variantOf<EntryRequirement>("PromoCodeRule");
}

void TournamentConfigItem::ExpressionRule::describe(TypeDescription<ExpressionRule>& type) {
    type.variantOf<EntryRequirement>("ExpressionRule");
}

void TournamentConfigItem::RewardTierConfig::describe(TypeDescription<RewardTierConfig>& type) {
    using Record = RewardTierConfig;
    type.field("minTier", &Record::minTier)
        .field("virtualRewardPercentAdjust", &Record::virtualRewardPercentAdjust)
        .field("ballRewardPercentAdjusts", &Record::ballRewardPercentAdjusts)
        .field("guildPointsPercentAdjust", &Record::guildPointsPercentAdjust);
}

void TournamentConfigItem::DivisionStageConfig::describe(TypeDescription<DivisionStageConfig>& type) {
    type.field("cutLine", &DivisionStageConfig::cutLine)
        .field("challengeInfo", &DivisionStageConfig::challengeInfo)
        .field("rebuyPrice", &DivisionStageConfig::rebuyPrice);
}

// cost, unqualifiedCost and jumpInCost are alternatives, of which getEntryCost() picks one by the
// player's qualification.
void TournamentConfigItem::DivisionConfig::describe(TypeDescription<DivisionConfig>& type) {
    type.field("divisionType", &DivisionConfig::divisionType)
        .field("maxParticipants", &DivisionConfig::maxParticipants)
        .field("sponsorshipCost", &DivisionConfig::sponsorshipCost)
        .field("cost", &DivisionConfig::cost)
        .field("unqualifiedCost", &DivisionConfig::unqualifiedCost)
        .field("jumpInCost", &DivisionConfig::jumpInCost)
        .field("replayCost", &DivisionConfig::replayCost)
        .field("maxReplays", &DivisionConfig::maxReplays)
        .field("rewardPreview", &DivisionConfig::rewardPreview)
        .field("rewardTiers", &DivisionConfig::rewardTiers)
        .field("maxDivisionsOver", &DivisionConfig::maxDivisionsOver)
        .field("stages", &DivisionConfig::stages)
        .field("useAccuracyMeter", &DivisionConfig::useAccuracyMeter)
        .field("tableSize", &DivisionConfig::tableSize);
}

void TournamentChallengeConfig::describe(TypeDescription<TournamentChallengeConfig>& type) {
    using Record = TournamentChallengeConfig;
    type.field("layoutId", &Record::layoutId)
        .field("styles", &Record::styles)
        .field("pointsLostForScratch", &Record::pointsLostForScratch)
        .field("pointsLostForHittingCueballOutOfTable", &Record::pointsLostForHittingCueballOutOfTable)
        .field("pointsLostForExplosion", &Record::pointsLostForExplosion)
        .field("meterSpeed", &Record::meterSpeed)
        .field("pointsLostForSinkingInDeadPocket", &Record::pointsLostForSinkingInDeadPocket)
        .field("pointsLostForHittingObstacleBall", &Record::pointsLostForHittingObstacleBall);
}

void TournamentChallengeStandardConfig::describe(TypeDescription<TournamentChallengeStandardConfig>& type) {
    type.variantOf<TournamentChallengeConfig>("TournamentChallengeStandardConfig");
}

void TournamentChallengePocketPointsConfig::describe(TypeDescription<TournamentChallengePocketPointsConfig>& type) {
    type.variantOf<TournamentChallengeConfig>("TournamentChallengePocketPointsConfig")
        .field("lostPointsForMissedShot", &TournamentChallengePocketPointsConfig::lostPointsForMissedShot);
    // Adds the streak fields to this same description, so they sit beside lostPointsForMissedShot
    // and not in a nested object. SixBallManiaStageConfig uses the same helper, so a key changed
    // there changes for both.
    StreakPoints::describeFields(type);
}

// Two balls give the flat twoBallsSameShot. From three on, that amount drops out and each ball
// beyond the second counts: with threePlusBallsSameShot at 10, three balls give 10 and five give
// 30. One ball or none gives 0.
int TiebreakerPoints::pointsForPocketingMultipleBalls(int numBallsPocketed) const {
    if (numBallsPocketed > 2) return (numBallsPocketed - 2) * threePlusBallsSameShot;
    return numBallsPocketed == 2 ? twoBallsSameShot : 0;
}

// The header just declares the destructor, and the destructors of the derived rules call it, so it
// needs a definition here.
TournamentConfigItem::EntryRequirement::~EntryRequirement() = default;

// Empty has to be ruled out first, because front() needs an element. If all challenges have equal
// styles, the first speaks for them all; its own name can still be the mixed one, when that
// challenge combines several styles.
std::string TournamentConfigItem::DivisionStageConfig::getChallengeStyleName() const {
    if (challengeInfo.empty()) return localized("base.none");
    return areChallengeStylesDifferent() ? localized("gameplay.type-mixed") : challengeInfo.front()->getStyleName();
}

// Compares whole style lists with the first challenge's, so a challenge with two styles doesn't
// make the stage mixed if the others have the same two. With no challenges the lambda doesn't run,
// front() isn't reached and the result is false.
bool TournamentConfigItem::DivisionStageConfig::areChallengeStylesDifferent() const {
    return std::ranges::any_of(
        challengeInfo, [&](const auto& challenge) { return challenge->styles != challengeInfo.front()->styles; });
}

// Calls the method through each pointer without a null check, relying on the dropNulls() in
// afterRead(). An empty stage gives false.
bool TournamentConfigItem::DivisionStageConfig::areAnyChallengesStandardConfiguration() const {
    return std::ranges::any_of(challengeInfo, &TournamentChallengeConfig::isStandardConfig);
}

std::string TournamentConfigItem::DivisionConfig::getName() const {
    return localized("leagues." + enumName(divisionType));
}

// There is no fallback between the prices: if the chosen one isn't set, the result is an empty
// optional even when cost has a value. The reference points into this division and must not
// outlive it.
const std::optional<CurrencyPrice>& TournamentConfigItem::DivisionConfig::getEntryCost(
    TournamentQualification qualification) const {
    if (qualification == TournamentQualification::DID_NOT_PARTICIPATE) return jumpInCost;
    return qualification == TournamentQualification::UNQUALIFIED_RANK ? unqualifiedCost : cost;
}

// Finds the highest minTier that the cohort reaches, in whatever order the tiers are listed. With
// minimums 1, 3 and 5, cohort tier 4 gets the entry for 3. Of two equal minimums the later entry
// wins, because of the >=. The result is null if no minimum is low enough, and otherwise points
// into rewardTiers.
const TournamentConfigItem::RewardTierConfig* TournamentConfigItem::DivisionConfig::getRewardForCohortTier(
    int cohortTier) const {
    const RewardTierConfig* best = nullptr;
    for (const RewardTierConfig& tier : rewardTiers)
        if (tier.minTier <= cohortTier && (!best || tier.minTier >= best->minTier)) best = &tier;
    return best;
}

// Starts at 1 for a single challenge and grows by 1 / TOURNAMENT_CHALLENGE_SCALING_INCREMENT for
// each further one.
float TournamentConfigItem::DivisionConfig::getGuildMultiplier(
    const std::vector<std::shared_ptr<DivisionStageConfig>>& stages) {
    // Without this, no stages would count as 0 challenges and give a multiplier below 1.
    if (stages.empty()) return 1;
    int challenges = 0;
    for (const auto& stage : stages) challenges += stage->numChallenges();
    // The cast comes before the division, so fractions are kept and nothing is rounded up. If the
    // increment were 4, three challenges would give 6 / 4 = 1.5 and five would give 2.
    return static_cast<float>(challenges + TOURNAMENT_CHALLENGE_SCALING_INCREMENT - 1) /
           TOURNAMENT_CHALLENGE_SCALING_INCREMENT;
}

bool TournamentConfigItem::DivisionConfig::areAnyStageChallengesStandardConfiguration() const {
    return std::ranges::any_of(stages, &DivisionStageConfig::areAnyChallengesStandardConfiguration);
}

// Prepares a tournament that has just been read: checks, then removal of nulls, then links from
// the children to their parents. Other methods here dereference divisions, stages and challenges
// without a test and so depend on this.
void TournamentConfigItem::afterRead() {
    // isAccessible() adds and subtracts both durations as plain time spans, so they are checked
    // before anything uses them.
    requireFixedLength(openDuration);
    requireFixedLength(closeDuration);
    // Must come before the loop, which dereferences each division; the same holds for the two
    // calls on the inner lists.
    dropNulls(divisions, entryRequirements);
    for (const auto& division : divisions) {
        // A weak link, since the tournament holds its divisions and a strong one back would keep
        // both alive for good. The tournament has to be owned by a shared_ptr by now, or the link
        // comes out empty.
        division->tournamentConfig = weak_from_this();
        dropNulls(division->stages);
        for (const auto& stage : division->stages) {
            dropNulls(stage->challengeInfo);
            // Restarts for each stage and counts after the nulls are gone, so the indexes run from
            // 0 without gaps and match the positions in challengeInfo.
            int index = 0;
            for (const auto& challenge : stage->challengeInfo) {
                challenge->index = index++;
                challenge->divisionConfig = division;
                // The points are set once for the tournament, and each challenge gets them here so
                // that it can score without going back through its parents.
                challenge->tiebreakerPoints = tiebreakerPoints;
            }
        }
    }
}

// name holds JSON text rather than a translation key, which is why it goes to LocManager directly
// and not through localized().
std::string TournamentConfigItem::getName() const { return LocManager::getStringFromJson(name); }
std::string TournamentConfigItem::localizedRules() const { return LocManager::getStringFromJson(rules); }

// Falls back to the times of the whole tournament for an index out of range, which also covers a
// tournament without stages.
TournamentConfigItem::BaseStageConfig TournamentConfigItem::timesOf(int stage, Instant now) const {
    // ACTIVE_STAGE is a marker, not an index, so it has to be replaced before the range check.
    // With no stages this yields 0, which the check then rejects.
    if (stage == ACTIVE_STAGE) stage = getActiveStageIndex(now);
    if (stage < 0 || stage >= std::ssize(stages)) return {getStartTime(now), getEndTime(now)};
    return stages[stage];
}

// A stage includes its start but not its end. Between stages the one that ended stays active: with
// stages 0 to 10 and 20 to 30, time 15 gives index 0, time 20 gives 1 and time 40 gives 1. Before
// the first start, and with no stages, the result is 0, so callers must still check it against the
// size.
int TournamentConfigItem::getActiveStageIndex(Instant now) const {
    int last = 0;
    for (int i = 0; i < std::ssize(stages); ++i) {
        if (stages[i].startTime > now) continue;
        if (now < stages[i].endTime) return i;
        last = i;
    }
    return last;
}

// Widens the playing time at both ends. With start 100, end 200, openDuration 10 and closeDuration
// 5, it is true from 90 up to but not including 205.
bool TournamentConfigItem::isAccessible(Instant now) const {
    return now >= getStartTime(now) - openDuration.toDuration() && now < getEndTime(now) + closeDuration.toDuration();
}

// The caller has to say whether other tournaments depend on this one, as that can't be seen from
// its own data. The other two signs are checked here: a reward table tied to another tournament
// id, or a finishes rule that names tournaments.
bool TournamentConfigItem::isDaisyChained(bool unlocksOthers) const {
    const auto namesQualifiers = [](const auto& requirement) {
        const auto* const rule = dynamic_cast<const TournamentFinishesRule*>(requirement.get());
        return rule && !rule->tournamentIds.empty();
    };
    return unlocksOthers || !metadata.rewardTableTournamentId.empty() ||
           std::ranges::any_of(entryRequirements, namesQualifiers);
}

// Takes the first match in list order, so a second rule of this kind is ignored. The pointer
// belongs to entryRequirements; null means that there is no such rule.
const TournamentConfigItem::TournamentFinishesRule* TournamentConfigItem::getTournamentFinishesRule() const {
    for (const auto& requirement : entryRequirements)
        if (const auto* const rule = dynamic_cast<const TournamentFinishesRule*>(requirement.get())) return rule;
    return nullptr;
}

// The argument chooses which price to look for, for example &DivisionConfig::jumpInCost. The first
// division that has it wins, not the cheapest, and a price of 0 counts because the test is for
// presence. In *division.*cost the left star applies first, so the expression is the optional
// itself, not its content.
std::optional<CurrencyPrice> TournamentConfigItem::anyCost(std::optional<CurrencyPrice> DivisionConfig::* cost) const {
    for (const auto& division : divisions)
        if (*division.*cost) return *division.*cost;
    return std::nullopt;
}

bool TournamentChallengeConfig::hasStyle(TournamentChallengeStyle style) const { return holds(styles, style); }

// Looking at neighbours is enough: if no two adjacent styles differ, they are all equal. An empty
// list or a single style gives false.
bool TournamentChallengeConfig::areStylesDifferent() const {
    return std::ranges::adjacent_find(styles, std::not_equal_to()) != styles.end();
}

// The order of the checks matters, since front() needs an element and stands for the whole list
// only once the styles are known to be equal.
std::string TournamentChallengeConfig::getStyleName() const {
    if (styles.empty()) return localized("base.none");
    if (areStylesDifferent()) return localized("gameplay.type-mixed");
    return localized("tournaments.styles-" + enumName(styles.front()));
}

// titleLoc, rulesLoc and scoringLoc may stay empty; locId() can then build an id from the mode.
void PoolBattleStageConfig::describe(TypeDescription<PoolBattleStageConfig>& type) {
    using Record = PoolBattleStageConfig;
    type.field("cutLine", &Record::cutLine)
        .field("meterSpeed", &Record::meterSpeed)
        .field("ballGroups", &Record::ballGroups)
        .field("pointsLostForScratch", &Record::pointsLostForScratch)
        .field("pointsLostForExplosion", &Record::pointsLostForExplosion)
        .field("titleLoc", &Record::titleLoc)
        .field("rulesLoc", &Record::rulesLoc)
        .field("scoringLoc", &Record::scoringLoc);
}

void SixBallChallengeStageConfig::describe(TypeDescription<SixBallChallengeStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("SixBallChallengeStageConfig");
}

void SixBallManiaStageConfig::describe(TypeDescription<SixBallManiaStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("SixBallManiaStageConfig");
    StreakPoints::describeFields(type);
}

// ringPoints and shotsPerGroup belong to this variant alone; the common fields, such as
// ballGroups, are described with the base.
void TargetChallengeStageConfig::describe(TypeDescription<TargetChallengeStageConfig>& type) {
    type.variantOf<PoolBattleStageConfig>("TargetChallengeStageConfig")
        .field("ringPoints", &TargetChallengeStageConfig::ringPoints)
        .field("shotsPerGroup", &TargetChallengeStageConfig::shotsPerGroup);
}

void GameLayoutInfo::describe(TypeDescription<GameLayoutInfo>& type) {
    type.field("layout", &GameLayoutInfo::layout).field("shaHash", &GameLayoutInfo::shaHash);
}

void BattleConfig::describe(TypeDescription<BattleConfig>& type) {
    type.field("name", &BattleConfig::name)
        .field("startTime", &BattleConfig::startTime)
        .field("openDuration", &BattleConfig::openDuration)
        .field("closeDuration", &BattleConfig::closeDuration)
        .field("joinDuration", &BattleConfig::joinDuration)
        .field("crvcPointsEnabled", &BattleConfig::crvcPointsEnabled)
        .field("divisions", &BattleConfig::divisions)
        .field("stages", &BattleConfig::stages)
        .field("gameLayouts", &BattleConfig::gameLayouts)
        .field("rules", &BattleConfig::rules)
        .field("rewardTableHash", &BattleConfig::rewardTableHash)
        .field("chatEnabled", &BattleConfig::chatEnabled)
        .afterRead(&BattleConfig::afterRead);
}

void BattleConfig::DivisionConfig::describe(TypeDescription<DivisionConfig>& type) {
    type.field("divisionType", &DivisionConfig::divisionType)
        .field("maxParticipants", &DivisionConfig::maxParticipants)
        .field("cost", &DivisionConfig::cost)
        .field("stages", &DivisionConfig::stages)
        .field("rewardPreview", &DivisionConfig::rewardPreview);
}

void BattleConfig::StageSettings::describe(TypeDescription<StageSettings>& type) {
    type.field("stage", &StageSettings::stage).field("secondsPerRound", &StageSettings::secondsPerRound);
}

// A configured id wins unchanged. Otherwise the id is built from the subject and the mode: subject
// "rules" gives "intro-section-rules-mode-" followed by modeInTexts().
std::string PoolBattleStageConfig::locId(const std::string& configured, const std::string& subject) const {
    return configured.empty() ? "intro-section-" + subject + "-mode-" + modeInTexts() : configured;
}

std::string BattleConfig::getName() const { return LocManager::getStringFromJson(name); }
// Uses the same "leagues." keys as the tournament divisions, so a changed text shows in both.
std::string BattleConfig::DivisionConfig::getName() const { return localized("leagues." + enumName(divisionType)); }

// Does for battles what TournamentConfigItem::afterRead() does for tournaments, with one level
// less: the stages get no links or indexes. Here too the battle must already be owned by a
// shared_ptr for weak_from_this() to work.
void BattleConfig::afterRead() {
    requireFixedLength(closeDuration);
    requireFixedLength(joinDuration);
    dropNulls(divisions);
    for (const auto& division : divisions) {
        division->battleConfig = weak_from_this();
        dropNulls(division->stages);
    }
}

void GuildLeagueSeason::describe(TypeDescription<GuildLeagueSeason>& type) {
    using Record = GuildLeagueSeason;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("leagueStart", &Record::leagueStart)
        .field("leagueEnd", &Record::leagueEnd)
        .field("activityThreshold", &Record::activityThreshold)
        .field("maxH2HToursOver", &Record::maxH2HToursOver)
        .field("maxTournamentDivisionsOver", &Record::maxTournamentDivisionsOver)
        .field("maxBattleDivisionsOver", &Record::maxBattleDivisionsOver)
        .field("pointsConfig", &Record::pointsConfig)
        .field("guildSeasonRewardDefn", &Record::guildSeasonRewardDefn);
}

// h2hPoints is looked up by tour type and then by tour number; see getPoints().
void GuildLeagueSeason::PointsConfig::describe(TypeDescription<PointsConfig>& type) {
    type.field("guildSeasonId", &PointsConfig::guildSeasonId)
        .field("tournamentRankPoints", &PointsConfig::tournamentRankPoints)
        .field("battleRankPoints", &PointsConfig::battleRankPoints)
        .field("h2hPoints", &PointsConfig::h2hPoints)
        .field("guildBattleBonusPoints", &PointsConfig::guildBattleBonusPoints)
        .field("guildTournamentBonusPoints", &PointsConfig::guildTournamentBonusPoints);
}

void GuildLeagueSeason::PointsConfig::RankPointMap::describe(TypeDescription<RankPointMap>& type) {
    type.field("minRank", &RankPointMap::minRank)
        .field("maxRank", &RankPointMap::maxRank)
        .field("points", &RankPointMap::points);
}

void GuildLeagueSeason::PointsConfig::RewardMap::describe(TypeDescription<RewardMap>& type) {
    type.field("rankPoints", &RewardMap::rankPoints).field("maxCohortSize", &RewardMap::maxCohortSize);
}

void GuildLeagueSeason::PointsConfig::H2HPointMap::describe(TypeDescription<H2HPointMap>& type) {
    type.field("loss", &H2HPointMap::loss).field("win", &H2HPointMap::win);
}

void GuildLeagueSeason::PointsConfig::AchievementItem::describe(TypeDescription<AchievementItem>& type) {
    type.field("rewardAmount", &AchievementItem::rewardAmount).field("minTrophies", &AchievementItem::minTrophies);
}

void GuildLeagueSeason::GuildChampionshipConfig::describe(TypeDescription<GuildChampionshipConfig>& type) {
    using Record = GuildChampionshipConfig;
    type.field("startTime", &Record::startTime)
        .field("endTime", &Record::endTime)
        .field("numStages", &Record::numStages)
        .field("maxParticipants", &Record::maxParticipants)
        .field("stages", &Record::stages)
        .field("metadata", &Record::metadata);
}

void GuildLeagueSeason::GuildChampionshipConfig::GuildChampionshipStage::describe(
    TypeDescription<GuildChampionshipStage>& type) {
    type.field("maxPromotionIndex", &GuildChampionshipStage::maxPromotionIndex)
        .field("startTime", &GuildChampionshipStage::startTime)
        .field("endTime", &GuildChampionshipStage::endTime);
}

void GuildLeagueSeason::GuildChampionshipConfig::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("nextMaxParticipants", &MetaData::nextMaxParticipants);
}

// For an id base "a.12" the key is "season.a.12-title" and last is "12". Without a dot, rfind()
// gives npos, and adding 1 wraps it to 0, so last is the whole id base.
std::string guildSeasonTitle(const std::string& idBase) {
    if (isBlank(idBase)) return localized("guilds.season.unknown-title");
    const std::string key = "season." + idBase + "-title", last = idBase.substr(idBase.rfind('.') + 1);
    int number = 0;
    // The numbered default title needs both a numeric ending and a missing translation. An ending
    // that isn't a number goes to localized() even if there is no text for it. The number is
    // parsed just as a test; the title shows the original characters, so "07" keeps its zero.
    if (parseNumber(last, number) && !LocManager::instance()->hasTranslation("guilds", key))
        return localized("guilds.season.default-title", {{"number", last}});
    return localized("guilds." + key);
}

// Picks the last stage in the list that has started, which is the latest one as long as the stages
// are in order of start. A stage stays current after its end until the next begins, and before the
// first start the first stage is returned. The reference points into stages.
auto GuildLeagueSeason::GuildChampionshipConfig::getStage(Instant now) const -> const GuildChampionshipStage& {
    if (stages.empty()) throw Exception("the championship has no stages");
    const GuildChampionshipStage* current = &stages.front();
    for (const GuildChampionshipStage& stage : stages)
        if (stage.startTime <= now) current = &stage;
    return *current;
}

// Compares the times and not the address, so a copy of a stage is found too. Stages with the same
// times can't be told apart, and the first one is returned; -1 means no match.
int GuildLeagueSeason::GuildChampionshipConfig::GetStageIndex(const GuildChampionshipStage& stage) const {
    for (int i = 0; i < std::ssize(stages); ++i)
        if (stages[i].startTime == stage.startTime && stages[i].endTime == stage.endTime) return i;
    return -1;
}

// Stops at the first stage that hasn't ended, so the list must be in order of end. With ends at
// 10, 20 and 30, time 20 gives the second stage and time 9 gives null. In a pause between stages
// this is the same stage that getStage() returns.
auto GuildLeagueSeason::GuildChampionshipConfig::getPreviousStage(Instant now) const -> const GuildChampionshipStage* {
    const GuildChampionshipStage* previous = nullptr;
    for (const GuildChampionshipStage& stage : stages) {
        if (stage.endTime > now) break;
        previous = &stage;
    }
    return previous;
}

std::string GuildLeagueSeason::idBase() const { return idBaseOf(guildLeagueSeasonId); }

// Null if either the tour type or the tour has no entry, so callers must check. Otherwise the
// pointer leads into pointsConfig and lives no longer than the season.
const GuildLeagueSeason::PointsConfig::H2HPointMap* GuildLeagueSeason::getPoints(TourType tourType, int tour) const {
    const auto* const tours = pointsConfig.h2hPoints.find(tourType);
    return tours ? tours->find(tour) : nullptr;
}
