/*
 * Builds the analytics reports of a battle, one for a named battle event and one for a shot. Both
 * hand report a callback that fills the parameters, and both call fillAnalyticsBattleCommonData,
 * which asks the battle service for the current session and, where there is one with a division,
 * adds stage, division and standing through addSession. Times and the end reason are worked out
 * from the session's events, while the shot count comes from the running game mode through
 * IBattleShots. The start of a battle also clears lastMatchId in the shared context.
 */
#include "game/features/battles/api/BattleAnalytics.h"

#include "engine/types/EnumName.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"

namespace GameAnalyticsUtils {

namespace {

// How long the stage that was started last has taken, in seconds.
double getMatchDuration(const BattleMatchSession& session) {
    const auto start = session.getLastBattleStageEvent<BattleStageStartedEvent>();
    if (!start) return 0;
    // The end must belong to the same stage, or the end of an earlier stage would be paired with
    // this start.
    const auto end = session.getBattleStageEvent<BattleStageCompleteEvent>(start->stageIndex);
    // A stage still running is measured up to the newest event received. Started at 100 s with the
    // newest event at 130 s it gives 30; once completed at 160 s it gives 60. The list can't be
    // empty here, since start was found in it.
    return ((end ? end->timestamp : session.receivedMatchEvents->back()->timestamp) - start->timestamp).totalSeconds();
}

int getTurnsTaken() {
    // A game mode that doesn't implement IBattleShots, or no game mode at all, fails the cast and
    // counts as zero shots.
    const auto* const driver = dynamic_cast<const IBattleShots*>(GameModeManager::getCurrentGameMode());
    return driver ? driver->getShotsThisStage() : 0;
}

const char* getMatchSessionEndReason(const BattleMatchSession& session) {
    // Elimination is asked first, so a player who was knocked out stays ELIMINATED even after the
    // match has completed for the others.
    return session.isEliminated                     ? MatchEndReason::ELIMINATED
           : session.getBattleMatchCompletedEvent() ? MatchEndReason::PLACED
                                                    : MatchEndReason::UNKNOWN;
}

const char* stageTypeOf(const PoolBattleStageConfig& stage) {
    return stage.isSixBallManiaConfig() ? "six-ball-mania"
           : stage.isTargetRingConfig() ? "target-ring"
           : stage.isSixBallConfig()    ? "six-ball"
                                        : Word::UNKNOWN;
}

void addSession(Parameters& data, const BattleMatchSession& session, std::optional<int> stage) {
    data.addDictionary({{Key::ELIMINATED, AnalyticsEvent::boolToString(session.isEliminated)},
                        {Key::TOTAL_ROUNDS, session.numStages()},
                        {Key::TOTAL_EVENT_TIME, getMatchDuration(session)},
                        {Key::TOTAL_PLAY_TIME, getMatchDuration(session)},
                        {Key::TURNS_TAKEN, getTurnsTaken()},
                        {Key::MATCH_SESSION_END_REASON, getMatchSessionEndReason(session)}});
    // A missing or negative stage is replaced by the one started last. If none has started, the
    // value stays as it was and the next check leaves the stage's keys out.
    if (const auto start = session.getLastBattleStageEvent<BattleStageStartedEvent>(); start && stage.value_or(-1) < 0)
        stage = start->stageIndex;
    // The index counts from zero and the round from one: stage 2 is reported as round 3, and its
    // number of players is the cut line of stage 1. For stage 0 it is the division's
    // maxParticipants.
    if (stage.value_or(-1) >= 0)
        data.addDictionary({{Key::ROUND, *stage + 1},
                            {Key::NUM_PLAYERS, session.maxPlayersForStage(*stage)},
                            {Key::BATTLE_STAGE_TYPE, stageTypeOf(*session.getStageConfig(*stage))}});
    data.addDictionary({{Key::BATTLE_NAME, session.battleConfig->getName()},
                        {Key::DIVISION, enumName(session.division->divisionType)},
                        {Key::DIVISION_ID, static_cast<int>(session.division->divisionType)}});
    // A player without a row gets neither key; one with a row but no rank yet is reported with
    // rank -1.
    if (const auto* const row = session.getCurrentStageLBEntry())
        data.addDictionary({{Key::RANK, row->rank.value_or(-1)}, {Key::SCORE, row->points}});
}

void fillAnalyticsBattleCommonData(Parameters& data, std::optional<int> stage) {
    auto* const battles = ServiceLocator::safeGetService<BattleServiceApi>();
    const auto session = battles ? battles->getCurrentMatchSession() : nullptr;
    data.addDictionary({{Key::MODE, Mode::BATTLE}, {Key::MATCH_STATUS, MatchStatus::HOME}});
    // Without a session or a division the report still goes on with the mode, the status and the
    // totals below.
    if (session && session->division) addSession(data, *session, stage);
    // Counts the completed entries whose reachedFinalRound is set. It comes from the user's data
    // and not from the session, so it needs a current user even when no battle is being played.
    data.addIfMissing(Key::TOTAL_BATTLE_FINAL_ROUNDS_REACHED,
                      static_cast<int>(std::ranges::count(currentUser()->battleUserData->completedEntries, true,
                                                          &BattleUserData::BattleEntry::reachedFinalRound)));
    addMatchId(data, session && session->matchInfo ? session->matchInfo->id : "");
}

}  // namespace

void sendAnalyticsBattleEvent(const std::string& eventType, const std::optional<std::string>& resultString,
                              std::optional<int> stageIndex) {
    // Cleared before the parameters are gathered, so that nothing filled in for the new battle can
    // pick up the id of the match before it.
    if (eventType == Name::START_BATTLE) context().lastMatchId.clear();
    // The callback captures its arguments by reference, so it has to run before this function
    // returns.
    report(eventType, [&](Parameters& data) {
        addUserTrophies(data);
        fillAnalyticsBattleCommonData(data, stageIndex);
        fillAnalyticsCommonData(data, resultString);
    });
}

// The shot number is the game mode's count at the moment of the call, so call this once the mode
// has counted the shot and before it moves on to the next stage.
void sendAnalyticsEndOfBattleShotData(int pocketedBalls, bool fouled, int targetHitCount,
                                      const ShotSimResults& results) {
    report(Name::SHOT, [&](Parameters& data) {
        data.addIfMissing(Key::TARGET_SCORE, targetHitCount);
        data.addIfMissing(Key::SHOT_NUM, getTurnsTaken());
        addAim(data, results);
        data.addDictionary({{Key::FOUL, AnalyticsEvent::boolToString(fouled)}, {Key::SUNK, pocketedBalls}});
        addGamePlayCueBall(&results, data);
        // A foul decides the result whatever else the shot did: with two balls sunk and a foul it
        // is FOULED, and the two balls are still reported under SUNK.
        fillAnalyticsCommonData(data, fouled ? ResultStringValues::FOULED : ResultStringValues::TOOK_SHOT);
        fillAnalyticsBattleCommonData(data, std::nullopt);
    });
}

}  // namespace GameAnalyticsUtils
