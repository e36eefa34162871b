#include "game/features/battles/api/BattleAnalytics.h"

#include "engine/types/EnumName.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/online/Current.h"
#include "game/online/models/PoolBattleClientProgress.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"

namespace GameAnalyticsUtils {

namespace {

// How long the stage that was started last has taken, in seconds.
double getMatchDuration(const BattleMatchSession& session) {
    const auto start = session.getLastBattleStageEvent<BattleStageStartedEvent>();
    if (!start) return 0;
    const auto end = session.getBattleStageEvent<BattleStageCompleteEvent>(start->stageIndex);
    return ((end ? end->timestamp : session.receivedMatchEvents->back()->timestamp) - start->timestamp).totalSeconds();
}

int getTurnsTaken() {
    const auto* const driver = dynamic_cast<const IBattleShots*>(GameModeManager::getCurrentGameMode());
    return driver ? driver->getShotsThisStage() : 0;
}

const char* getMatchSessionEndReason(const BattleMatchSession& session) {
    return session.isEliminated ? "eliminated" : session.getBattleMatchCompletedEvent() ? "placed" : "unknown";
}

const char* stageTypeOf(const PoolBattleStageConfig& stage) {
    return stage.isSixBallManiaConfig() ? "six-ball-mania"
           : stage.isTargetRingConfig() ? "target-ring"
           : stage.isSixBallConfig()    ? "six-ball"
                                        : "unknown";
}

void addSession(Parameters& data, const BattleMatchSession& session, std::optional<int> stage) {
    data.addDictionary({{"ELIMINATED", AnalyticsEvent::boolToString(session.isEliminated)},
                        {"TOTAL_ROUNDS", session.numStages()},
                        {"TOTAL_EVENT_TIME", getMatchDuration(session)},
                        {"TOTAL_PLAY_TIME", getMatchDuration(session)},
                        {"TURNS_TAKEN", getTurnsTaken()},
                        {"MATCH_SESSION_END_REASON", getMatchSessionEndReason(session)}});
    if (const auto start = session.getLastBattleStageEvent<BattleStageStartedEvent>(); start && stage.value_or(-1) < 0)
        stage = start->stageIndex;
    if (stage.value_or(-1) >= 0)
        data.addDictionary({{"ROUND", *stage + 1},
                            {"NUM_PLAYERS", session.maxPlayersForStage(*stage)},
                            {"BATTLE_STAGE_TYPE", stageTypeOf(*session.getStageConfig(*stage))}});
    data.addDictionary({{"BATTLE_NAME", session.battleConfig->getName()},
                        {"DIVISION", enumName(session.division->divisionType)},
                        {"DIVISION_ID", static_cast<int>(session.division->divisionType)}});
    if (const auto* const row = session.getCurrentStageLBEntry())
        data.addDictionary({{"RANK", row->rank.value_or(-1)}, {"SCORE", row->points}});
}

void fillAnalyticsBattleCommonData(Parameters& data, std::optional<int> stage) {
    auto* const battles = ServiceLocator::safeGetService<BattleServiceApi>();
    const auto session = battles ? battles->getCurrentMatchSession() : nullptr;
    data.addDictionary({{"MODE", "battle"}, {"MATCH_STATUS", "home"}});
    if (session && session->division) addSession(data, *session, stage);
    data.addIfMissing("TOTAL_BATTLE_FINAL_ROUNDS_REACHED",
                      static_cast<int>(std::ranges::count(currentUser()->battleUserData->completedEntries, true,
                                                          &BattleUserData::BattleEntry::reachedFinalRound)));
    addMatchId(data, session && session->matchInfo ? session->matchInfo->id : "");
}

}  // namespace

void sendAnalyticsBattleEvent(const std::string& eventType, const std::optional<std::string>& resultString,
                              std::optional<int> stageIndex) {
    if (eventType == "start-battle") context().lastMatchId.clear();
    report(eventType, [&](Parameters& data) {
        addUserTrophies(data);
        fillAnalyticsBattleCommonData(data, stageIndex);
        fillAnalyticsCommonData(data, resultString);
    });
}

void sendAnalyticsEndOfBattleShotData(int pocketedBalls, bool fouled, int targetHitCount,
                                      const PoolBattleClientProgress& progress, const ShotSimResults& results) {
    report("shot", [&](Parameters& data) {
        data.addIfMissing("TARGET_SCORE", targetHitCount);
        if (progress.progressData) data.addIfMissing("SHOT_NUM", progress.progressData->context.numShots());
        addAim(data, results);
        data.addDictionary({{"FOUL", AnalyticsEvent::boolToString(fouled)}, {"SUNK", pocketedBalls}});
        addGamePlayCueBall(&results, data);
        fillAnalyticsCommonData(data, fouled ? "fouled" : "took-shot");
        fillAnalyticsBattleCommonData(data, std::nullopt);
    });
}

}  // namespace GameAnalyticsUtils
