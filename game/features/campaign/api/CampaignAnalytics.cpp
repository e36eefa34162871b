/*
 * Builds and sends the campaign's analytics: choosing a level, entering or leaving a challenge,
 * and the end of a shot. Each sender works out the level, then fills one set of parameters through
 * the helpers above it, which add nothing when their data is absent. The shared analytics context
 * carries state between events: the last level selected, the last match id and the stars held on
 * entering a challenge. Entering must therefore be reported before the shots and the leaving that
 * refer to it.
 */
#include "game/features/campaign/api/CampaignAnalytics.h"

#include <set>

#include "engine/math/Numbers.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/challenge/CampaignChallengeGameState.h"

namespace GameAnalyticsUtils {

namespace {

CampaignServiceApi& campaign() { return service<CampaignServiceApi>(); }

// A null level doesn't erase the remembered one but is replaced by it. The reference points into
// the shared context, so callers take a copy before they build a report.
const CampaignLevel& remember(const CampaignLevel& level) {
    if (level) context().lastSelectedLevel = level;
    return context().lastSelectedLevel;
}

// Matches by level number. Null when no progression item has that number, in which case remember
// falls back on the last level.
CampaignLevel levelOf(const CampaignChallengeConfig& config) {
    for (const auto& item : campaign().getCampaignProgressionItems())
        if (item->isLevel() && item->getLevel() == config.getLevel()) return item;
    return nullptr;
}

void fillAnalyticsCampaignCommonData(Parameters& data, const CampaignActiveChallenge* active) {
    data.addDictionary({{Key::MODE, Mode::CAMPAIGN_CHALLENGE}, {Key::MATCH_STATUS, MatchStatus::HOME}});
    addMatchId(data, active ? active->id : "");
    // Without an active challenge, or before it has progress, the mode, status and match id are
    // all that is sent.
    if (!active || !active->progressData) return;
    const ChallengeContext& play = active->progressData->context;
    const double seconds = play.elapsedTimeTaken;
    // One elapsed time serves as both the event time and the play time.
    data.addDictionary(
        {{Key::TURNS_TAKEN, play.shotsTaken()}, {Key::TOTAL_EVENT_TIME, seconds}, {Key::TOTAL_PLAY_TIME, seconds}});
}

// Goes once through the unlocked challenges, counting for the whole campaign and for one level
// together. Say level 2 has 6 challenges, and the records are one of level 1 played 3 times with
// rewards, one of level 2 played twice without, and one of level 2 never played. That gives 1
// complete, 2 attempted, 5 attempts and 2 levels unlocked; for level 2 it gives 2 attempts, 0
// completed and 18 possible stars.
void addTotals(Parameters& data, const CampaignUserData& own, int level, int challengesOfLevel) {
    int complete = 0, attempted = 0, attempts = 0, attemptsOfLevel = 0, completeOfLevel = 0;
    std::set<int> levels;
    for (const auto& [id, record] : own.unlockedChallenges) {
        // Earned rewards are what marks a challenge as complete here. The comparison adds 0 or 1.
        complete += !record.rewardsEarned.empty();
        attempted += record.timesPlayed > 0;
        attempts += record.timesPlayed;
        levels.insert(record.getLevel());
        // Campaign totals belong above this line, and counts for the given level below it.
        if (record.getLevel() != level) continue;
        attemptsOfLevel += record.timesPlayed;
        completeOfLevel += !record.rewardsEarned.empty();
    }
    data.addDictionary({{Key::TOTAL_CHALLENGES_COMPLETE, complete},
                        {Key::TOTAL_CHALLENGES_ATTEMPTED, attempted},
                        {Key::TOTAL_CHALLENGE_ATTEMPTS, attempts},
                        {Key::TOTAL_CHALLENGES_UNLOCKED, static_cast<int>(own.unlockedChallenges.size())},
                        {Key::TOTAL_LEVELS_UNLOCKED, static_cast<int>(levels.size())},
                        {Key::TOTAL_LEVELS_ATTEMPTED, attemptsOfLevel > 0 ? 1 : 0},
                        {Key::TOTAL_LEVEL_CHALLENGE_ATTEMPTS, attemptsOfLevel},
                        {Key::TOTAL_LEVEL_CHALLENGES_COMPLETED, completeOfLevel},
                        {Key::TOTAL_LEVEL_CHALLENGES, challengesOfLevel},
                        {Key::TOTAL_STARS, 3 * challengesOfLevel},
                        {Key::TOTAL_STARS_EARNED, own.getTotalStarsEarned(level)},
                        {Key::TOTAL_LEVELS_COMPLETE, own.getTotalUniqueLevelsCompleted()}});
}

void fillAnalyticsCampaignLevelData(Parameters& data, const CampaignLevel& level) {
    if (!level) return;
    int challengesOfLevel = 0, highestLevel = 0;
    for (const auto& config : campaign().getCampaignChallenges()) {
        challengesOfLevel += config->getLevel() == level->getLevel();
        highestLevel = std::max(highestLevel, config->getLevel());
    }
    // A level without configured challenges gets no level data and no totals.
    if (challengesOfLevel == 0) return;
    data.addDictionary({{Key::LEVEL, level->id},
                        {Key::NUM_CHALLENGES_THIS_LEVEL, challengesOfLevel},
                        {Key::LEVEL_NUMBER, level->getLevel()},
                        {Key::MAX_LEVEL_NUMBER, highestLevel}});
    addTotals(data, *currentUser()->campaignUserData, level->getLevel(), challengesOfLevel);
}

void fillAnalyticsCampaignChallengeData(Parameters& data, const CampaignLevel& level,
                                        const CampaignChallengeConfig& config, bool isEntering) {
    if (!level) return;
    int highestNumber = 0;
    for (const auto& other : campaign().getCampaignChallenges())
        if (other->getLevel() == level->getLevel()) highestNumber = std::max(highestNumber, other->metadata.number);
    // Null for a challenge that he hasn't unlocked; a default record then stands in, so the fields
    // below can be read either way.
    const CampaignUserChallenge* const known = currentUser()->campaignUserData->unlockedChallenges.find(config.id);
    const CampaignUserChallenge record = known ? *known : CampaignUserChallenge();
    // A reference into the shared context: what is written on entering is still there when the
    // shots and the leaving are reported.
    int& starsBefore = context().userStarsEarnedWhenEntering;
    if (isEntering && known) starsBefore = record.maxStarsReached;
    // The tier uses the stars from before this attempt. If he enters with 0 stars and wins 3,
    // leaving still reports tier 1, though timesCompleted is now 1; the next entry finds 3 stars
    // and reports 2. The current attempt is already counted on entering, so it is taken off: on
    // his third, timesPlayed is 3 and 2 is sent, while leaving sends 3.
    data.addDictionary({{Key::CHALLENGE, config.id},
                        {Key::CHALLENGE_NUMBER, config.getChallenge()},
                        {Key::MAX_CHALLENGE_NUMBER, highestNumber},
                        {Key::CHALLENGE_TIER, record.timesCompleted > 0 && starsBefore > 0 ? 2 : 1},
                        {Key::TIMES_CHALLENGE_ATTEMPTED, record.timesPlayed - (isEntering ? 1 : 0)},
                        {Key::TIMES_CHALLENGE_COMPLETED, record.timesCompleted}});
}

// `play` is the challenge after a shot.
void fillAnalyticsCampaignProgressData(Parameters& data, const CampaignLevel& level, const ChallengeContext* play) {
    // Reads the service's active challenge, even when the sender was given another one.
    const auto active = campaign().getActiveChallenge();
    if (!level || !active) return;
    const CampaignChallengeConfig::Rules& rules = active->config.rules;
    // An empty rule is left out of the report, and so are the shot and time limits below when the
    // challenge has none.
    for (const auto& [name, rule] : {std::pair(Key::RULES_1STAR, rules.star1Rule),
                                     {Key::RULES_2STAR, rules.star2Rule},
                                     {Key::RULES_3STAR, rules.star3Rule}})
        if (!rule.empty()) data.addIfMissing(name, rule);
    if (rules.hasShotLimit()) data.addIfMissing(Key::MAX_SHOTS, rules.maxShots);
    if (rules.isTimedEvent()) data.addIfMissing(Key::TIME_LIMIT, rules.timeLimit);
    // A null play means that no shot is being reported, so the rules go out alone.
    if (!play) return;
    data.addDictionary({{Key::ROUND, play->shotsTaken()},
                        {Key::SHOT_NUM, play->shotsTaken()},
                        {Key::BALLS_REMAINING, play->targetBallsRemaining()},
                        {Key::TOTAL_BALLS, play->numTargetBalls}});
    if (rules.isTimedEvent())
        data.addIfMissing(Key::TIME_REMAINING, static_cast<int>(roundToEven(play->timeRemaining())));
}

}  // namespace

void sendAnalyticsCampaignLevelEvent(bool isEntering, const CampaignLevel& selectedLevel) {
    const CampaignLevel level = remember(selectedLevel);
    // Cleared before the report is built, so the id of an earlier match can't be read from the
    // context while it is filled.
    if (isEntering) context().lastMatchId.clear();
    report(isEntering ? "challenge-level-select" : "challenge-level-leave", [&](Parameters& data) {
        // Null both without a level and for one that he hasn't unlocked; either is reported as
        // NONE.
        const auto* const own = level ? currentUser()->campaignUserData->unlockedLevels.find(level->id) : nullptr;
        fillAnalyticsCommonData(data, !own ? Word::NONE : own->completed ? "level_completed" : "level_uncompleted");
        fillAnalyticsCampaignCommonData(data, campaign().getActiveChallenge().get());
        fillAnalyticsCampaignLevelData(data, level);
    });
}

void sendAnalyticsChallengeEvent(bool isEntering, const CampaignChallengeConfig& config,
                                 const std::string& resultString,
                                 std::shared_ptr<const CampaignActiveChallenge> activeChallenge) {
    const CampaignLevel level = remember(levelOf(config));
    report(isEntering ? "challenge-select" : "challenge-leave", [&](Parameters& data) {
        // A challenge passed in wins over the service's, which lets the caller report one that the
        // service no longer holds.
        if (!activeChallenge) activeChallenge = campaign().getActiveChallenge();
        fillAnalyticsCommonData(data, resultString);
        fillAnalyticsCampaignProgressData(data, level, nullptr);
        fillAnalyticsCampaignCommonData(data, activeChallenge.get());
        fillAnalyticsCampaignLevelData(data, level);
        fillAnalyticsCampaignChallengeData(data, level, config, isEntering);
        addUserTrophies(data);
        if (!isEntering) {
            if (!resultString.empty()) data.addIfMissing(Key::MATCH_SESSION_END_REASON, resultString);
            // Tests for equality, so the extra event goes out on the attempt that reaches the
            // threshold and not on later ones: with 10, the tenth posts it and the eleventh
            // doesn't. It sends the parameters gathered so far, so it has to follow the fills.
            if (activeChallenge) data.addIfMissing(Key::STARS, activeChallenge->starsEarned);
        } else if (currentUser()->campaignUserData->getTotalChallengeAttempts() ==
                   getEventThreshold(Name::ENTERED_SOLO_X, 10)) {
            postAnalytics(Name::ENTERED_SOLO_X, data.getDictionary());
        }
    });
}

void sendAnalyticsCampaignEndOfShotData(const ShotSimResults& results) {
    const auto active = campaign().getActiveChallenge();
    if (!active) return;
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        // Null when the results hold no campaign state. The shot is then still reported, with NONE
        // as its result and without the counts that come from the state.
        const auto* const state = dynamic_cast<const CampaignChallengeGameState*>(results.gameState.get());
        if (state)
            data.addDictionary({{Key::SHOT_NUM, state->challengeContext.shotsTaken()},
                                {Key::SHOTS_REMAINING, state->challengeContext.shotsRemaining()},
                                {Key::FOUL, state->cueBallInPocket() ? "scratched" : Word::NONE}});
        addGamePlayCueBall(&results, data);
        fillAnalyticsCommonData(
            data, state ? shotResultOf(state->cueBallInPocket(), state->hasRightBallInPocket, state->blackBallInPocket)
                        : Word::NONE);
        const CampaignLevel level = remember(levelOf(active->config));
        fillAnalyticsCampaignCommonData(data, active.get());
        fillAnalyticsCampaignLevelData(data, level);
        // Passing false keeps the stars noted on entering, so a shot doesn't change the tier.
        fillAnalyticsCampaignChallengeData(data, level, active->config, false);
        fillAnalyticsCampaignProgressData(data, level, state ? &state->challengeContext : nullptr);
    });
}

}  // namespace GameAnalyticsUtils
