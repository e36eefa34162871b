// The campaign's map and challenges, and how far the player has come.
#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/campaign/api/CampaignUtils.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardedItem.h"

// The && keeps n from counting down on any other character. In "campaign-3-2-7" with n = 1, the
// '-' at index 8 takes n to 0 and the one at index 10 is returned. A negative n never matches, so
// it gives -1 as well.
int CampaignUtils::getNthDelimiterIndex(std::string_view id, int n) {
    for (int i = 0; i < std::ssize(id); ++i)
        if (id[i] == DELIMITER && n-- == 0) return i;
    return -1;
}

// Category 1 is the level, 2 the sub-level and 3 the challenge; the word before the first '-' is
// skipped. For category 2 of "campaign-3-2-7" the delimiter is at index 10, what follows is "2-7",
// and cutting at the next '-' leaves "2".
int CampaignUtils::parseId(std::string_view id, int category) {
    // Must come before the search: an empty id has no delimiter and would throw below instead of
    // giving -1.
    if (id.empty()) return -1;
    const int delimiter = getNthDelimiterIndex(id, category - 1);
    // Reached by an id that is too short for the question, such as "campaign-3" when its sub-level
    // is asked for. Callers that may hold the id of a whole level must not ask it for a challenge
    // number.
    if (delimiter < 0) throw Exception(formatText("Could not find index {0} of '-' in {1}", category - 1, id));
    const std::string_view rest = id.substr(delimiter + 1);
    int number = 0;
    // For the last field find gives npos, and substr then takes all that is left, so "7" needs no
    // delimiter after it.
    return parseNumber(rest.substr(0, rest.find(DELIMITER)), number) ? number : -1;
}

void CampaignProgressionItem::describe(TypeDescription<CampaignProgressionItem>& type) {
    using Record = CampaignProgressionItem;
    // Text names and members are tied together by hand in this list and those below. A renamed
    // member can keep its text name, and a new one isn't described until it is added.
    type.field("id", &Record::id)
        .field("type", &Record::type)
        .field("unlockRequirements", &Record::unlockRequirements)
        .field("definitionOfDefeat", &Record::definitionOfDefeat)
        .field("rewards", &Record::rewards)
        .field("debugSettings", &Record::debugSettings)
        .field("metadata", &Record::metadata);
}

void CampaignProgressionItem::DebugSettings::describe(TypeDescription<DebugSettings>& type) {
    type.field("autoLineup", &DebugSettings::autoLineup);
}

void CampaignProgressionItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("color1", &MetaData::color1).field("color2", &MetaData::color2);
}

// The record keeps the colour as text and converts it at each call, so a change of the metadata
// shows at once.
Color CampaignProgressionItem::getColor1() const { return htmlColor(metadata.color1); }
Color CampaignProgressionItem::getColor2() const { return htmlColor(metadata.color2); }

void CampaignChallengeConfig::describe(TypeDescription<CampaignChallengeConfig>& type) {
    using Record = CampaignChallengeConfig;
    type.field("id", &Record::id)
        .field("ruleId", &Record::ruleId)
        .field("rules", &Record::rules)
        .field("unlockRequirements", &Record::unlockRequirements)
        .field("entryTicketFee", &Record::entryTicketFee)
        .field("replayTicketFee", &Record::replayTicketFee)
        .field("rewindCost", &Record::rewindCost)
        .field("rewards", &Record::rewards)
        .field("metadata", &Record::metadata)
        .field("debugSettings", &Record::debugSettings);
}

void CampaignChallengeConfig::Rules::describe(TypeDescription<Rules>& type) {
    type.field("id", &Rules::id)
        .field("ballGroupPrefab", &Rules::ballGroupPrefab)
        .field("descriptionRule", &Rules::descriptionRule)
        .field("star1Rule", &Rules::star1Rule)
        .field("star2Rule", &Rules::star2Rule)
        .field("star3Rule", &Rules::star3Rule)
        .field("maxShots", &Rules::maxShots)
        .field("timeLimit", &Rules::timeLimit)
        .field("validPocketIds", &Rules::validPocketIds);
}

void CampaignChallengeConfig::CueStats::describe(TypeDescription<CueStats>& type) {
    type.field("power", &CueStats::power).field("spin", &CueStats::spin).field("stickAngle", &CueStats::stickAngle);
}

void CampaignChallengeConfig::CueBallStats::describe(TypeDescription<CueBallStats>& type) {
    type.field("bank", &CueBallStats::bank)
        .field("kick", &CueBallStats::kick)
        .field("carom", &CueBallStats::carom)
        .field("combo", &CueBallStats::combo)
        .field("cueBallLine", &CueBallStats::cueBallLine);
}

void CampaignChallengeConfig::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("number", &MetaData::number)
        .field("cueStats", &MetaData::cueStats)
        .field("cueBallStats", &MetaData::cueBallStats);
}

void CampaignChallengeConfig::DebugSettings::describe(TypeDescription<DebugSettings>& type) {
    type.field("autoLineup", &DebugSettings::autoLineup);
}

void CampaignActiveChallenge::describe(TypeDescription<CampaignActiveChallenge>& type) {
    using Record = CampaignActiveChallenge;
    type.field("id", &Record::id)
        .field("config", &Record::config)
        .field("aggregatedRewardedItems", &Record::aggregatedRewardedItems)
        .field("progressData", &Record::progressData)
        .field("starsEarned", &Record::starsEarned)
        .field("consumedCueBallId", &Record::consumedCueBallId);
}

void CampaignActiveChallenge::ProgressData::describe(TypeDescription<ProgressData>& type) {
    type.field("context", &ProgressData::context).field("ballMechStates", &ProgressData::ballMechStates);
}

void CampaignUserProgression::describe(TypeDescription<CampaignUserProgression>& type) {
    type.field("id", &CampaignUserProgression::id)
        .field("defeated", &CampaignUserProgression::defeated)
        .field("completed", &CampaignUserProgression::completed);
}

void CampaignUserChallenge::describe(TypeDescription<CampaignUserChallenge>& type) {
    using Record = CampaignUserChallenge;
    type.field("challengeId", &Record::challengeId)
        .field("maxStarsReached", &Record::maxStarsReached)
        .field("timesPlayed", &Record::timesPlayed)
        .field("timesCompleted", &Record::timesCompleted)
        .field("rewardsEarned", &Record::rewardsEarned)
        .field("earned3StarsOnFirstTry", &Record::earned3StarsOnFirstTry);
}

void CampaignUserData::describe(TypeDescription<CampaignUserData>& type) {
    using Record = CampaignUserData;
    type.field("unlockedLevels", &Record::unlockedLevels)
        .field("unlockedChallenges", &Record::unlockedChallenges)
        .field("activeChallenge", &Record::activeChallenge)
        .field("modeUnlocked", &Record::modeUnlocked);
}

void CampaignSidebandData::describe(TypeDescription<CampaignSidebandData>& type) {
    using Record = CampaignSidebandData;
    type.field("updatedLevels", &Record::updatedLevels)
        .field("updatedChallenges", &Record::updatedChallenges)
        .field("activeChallenge", &Record::activeChallenge)
        .field("modeUnlocked", &Record::modeUnlocked);
}

namespace {

using Challenge = CampaignUserChallenge;

// Adds up an amount over the unlocked challenges of one level. Because of std::invoke the amount
// may be a data member, a member function or a lambda. Every unlocked challenge has its id parsed,
// even those of other levels, so a single id without a level field makes the whole sum throw.
template<class Amount>
int sumInLevel(const CampaignUserData& campaign, int level, Amount amount) {
    // The 0 of the other branch makes the result an int, so an amount that is a bool counts as 0
    // or 1.
    return sumOf(campaign.unlockedChallenges,
                 [&](const Challenge& each) { return each.getLevel() == level ? std::invoke(amount, each) : 0; });
}

}  // namespace

// Adds bools, which makes it a count. The map holds sub-levels too, so a finished sub-level counts
// just like a finished level.
int CampaignUserData::getTotalUniqueLevelsCompleted() const {
    return sumOf(unlockedLevels, &CampaignUserProgression::completed);
}

// Goes by the rewards earned, whereas getTotalChallengesCompleteForLevel goes by the stars; the
// two need not agree for a challenge that has one without the other.
int CampaignUserData::getTotalUniqueChallengeCompletes() const {
    return sumOf(unlockedChallenges, [](const Challenge& each) { return !each.rewardsEarned.empty(); });
}

// Counts a challenge once however often it was played: with plays of 3, 0 and 2 this gives 2,
// while getTotalChallengeAttempts gives 5.
int CampaignUserData::getTotalUniqueChallengeAttempts() const {
    return sumOf(unlockedChallenges, [](const Challenge& each) { return each.timesPlayed > 0; });
}

int CampaignUserData::getTotalChallengeAttempts() const { return sumOf(unlockedChallenges, &Challenge::timesPlayed); }
// Adds the best result of each challenge, so a replay raises the total only when it beats the
// earlier best. Bests of 3, 1 and 0 give 4.
int CampaignUserData::getTotalStarsEarned() const { return sumOf(unlockedChallenges, &Challenge::maxStarsReached); }
int CampaignUserData::getTotal3StarsOnFirstTry() const {
    return sumOf(unlockedChallenges, &Challenge::earned3StarsOnFirstTry);
}
int CampaignUserData::getTotalStarsEarned(int level) const {
    return sumInLevel(*this, level, &Challenge::maxStarsReached);
}
int CampaignUserData::getTotalChallengeAttemptsForLevel(int level) const {
    return sumInLevel(*this, level, &Challenge::timesPlayed);
}
// Passes a member function as the amount: a challenge counts as 1 from its first star on, and more
// stars add nothing.
int CampaignUserData::getTotalChallengesCompleteForLevel(int level) const {
    return sumInLevel(*this, level, &Challenge::didUserCompleteChallenge);
}

// An amount of 1 for each challenge turns the sum into a count. Challenges of the level that are
// still locked aren't in the map and so aren't counted.
int CampaignUserData::getNumChallengesForLevel(int level) const {
    return sumInLevel(*this, level, [](const Challenge&) { return 1; });
}

// Relies on the map's order of unlocking: the last entry is the newest challenge. If he hasn't
// played that one yet, the entry before it is taken as the furthest tried, without a look at its
// own plays. With "campaign-1-2-5" played and "campaign-2-1-1" just unlocked, the answer is 1;
// after one play of the latter it is 2.
int CampaignUserData::getHighestOverallLevelAttempts() const {
    // With fewer than two entries there may be no last one or none before it, so the steps back
    // from the end would leave the map. The first level is the answer then.
    if (unlockedChallenges.size() < 2) return 1;
    const auto last = unlockedChallenges.end() - 1;
    return (last->second.timesPlayed > 0 ? last : last - 1)->second.getLevel();
}
