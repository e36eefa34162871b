#include "game/features/tournaments/service/TournamentAnalytics.h"

#include "engine/types/EnumName.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

using namespace GameAnalyticsUtils;

namespace {

void addEvent(Parameters& data, const TournamentMatchSession& session) {
    data.addDictionary({{"TOURNAMENT_ID", session.tournamentId()},
                        {"EVENT_NAME", session.tournamentConfig->getName()},
                        {"EVENT_DIFFICULTY", enumName(session.division->divisionType)}});
    if (session.activeUserEntry)
        data.addIfMissing("TOURNAMENT_INSTANCE_ID", session.activeUserEntry->tournamentInstanceId);
}

std::vector<std::string> specialShotsOf(const TournamentPoolPlayer& player) {
    using enum TournamentPoints::TournamentPointsUpdateType;
    std::vector<std::string> names;
    for (const auto& [value, type] : player.bonusPoints) {
        if (type == STREAK)
            names.push_back(value == player.currentChallengeConfig->tiebreakerPoints->twoBallsSameShot
                                ? "STREAK_TWO_BALLS"
                                : "STREAK_THREE_BALLS");
        else if (type != NONE)
            names.push_back(type == CAROM ? "CAROM" : type == COMBO ? "COMBO" : type == KICK ? "KICK" : "BANK");
    }
    return names;
}

void postWithRound(const std::string& eventName, const AnalyticsParameters& own) {
    report(eventName, [&](Parameters& data) {
        data.addDictionary(own);
        const auto session = service<TournamentServiceApi>().getCurrentMatchSession();
        TournamentAnalytics::fillAnalyticsTournamentCommonData(data, session.get());
    });
}

}  // namespace

void TournamentAnalytics::sendStart(const TournamentInfo& tournament, const TournamentUserData& user, Start how) {
    const auto* const entry = user.getEntry(tournament.id);
    const auto division = entry ? firstWhere(tournament.config->divisions,
                                             &TournamentConfigItem::DivisionConfig::divisionType, entry->division)
                                : nullptr;
    if (!division) return;
    const int replays = entry->getStageReplays(tournament.config->getActiveStageIndex(TimeUtil::now()));
    const CurrencyPrice cost = tournament.getEntryCost(*division).value_or(CurrencyPrice());
    const CurrencyPrice fee = replays > 0 ? division->replayCost.value_or(CurrencyPrice()) : cost;
    const char* const context = how == Start::boughtBack ? "tournament_buy_back"
                                : how == Start::resumed  ? "tournament_resume"
                                : replays > 0            ? "tournament_restart"
                                                         : "tournament_start";
    const AnalyticsParameters parameters{{"CONTEXT", context},
                                         {"PLAYER_DIVISION", getPlayerCurrentDivision()},
                                         {"PLAYER_DIVISION_NAME", getPlayerCurrentDivisionName()},
                                         {"PLAYER_MAXDIVISION", getPlayerMaxDivision()},
                                         {"PLAYER_MAXDIVISION_NAME", getPlayerMaxDivisionName()},
                                         {"ENTRY_FEE", static_cast<int>(fee.price)},
                                         {"ENTRY_CURRENCY", enumName(cost.currency)},
                                         {"PLAY_NUMBER", replays + 1},
                                         {"REPLAYS_LEFT", division->maxReplays - replays}};
    postWithRound("tournament", parameters);
    if (how != Start::anew || replays > 0) return;
    constexpr const char *onFirstDay = "entered-tournaments-x-d1", *ever = "entered-tournaments-x";
    sendUniqueTimeBasedAnalyticsEventIfNecessary(onFirstDay, defaultAdjustSendHour, getEventThreshold(onFirstDay, 1));
    if (user.historyStats.tournamentsEntered == getEventThreshold(ever, 4)) postWithRound(ever, parameters);
}

void TournamentAnalytics::sendPause(const TournamentConfigItem& tournament) {
    const Instant now = TimeUtil::gameTimeNow();
    const Duration left = std::max(tournament.getEndTime(now) - now, Duration::zero());
    postWithRound("tournament",
                  {{"CONTEXT", "tournament_pause"}, {"TIME_REMAINING", TimeUtilFormatter::timeRemainingFormat(left)}});
}

void TournamentAnalytics::fillAnalyticsTournamentCommonData(Parameters& data, const TournamentMatchSession* session) {
    data.addIfMissing("MODE", "tournament");
    if (!session) return;
    addEvent(data, *session);
    data.addDictionary({{"CURRENT_STAGE", session->stageIndex},
                        {"TOTAL_STAGES", static_cast<int>(session->tournamentConfig->stages.size())}});
    if (const auto& started = session->lastChallengeStartedEvent)
        data.addIfMissing("LAYOUT_ID", session->getChallengeConfig(started->challengeIndex)->layoutId);
    const auto& complete = session->lastChallengeCompleteEvent;
    data.addIfMissing("TABLES_PLAYED", complete ? complete->challengeIndex + 1 : 0);
}

void TournamentAnalytics::sendShot(const ShotSimResults& results, const TournamentMatchSession& session,
                                   const TournamentUserShotTakenAction& action, const TournamentPoolPlayer& player) {
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        data.addDictionary({{"SHOT_NUM", action.shotIndex + 1},
                            {"SCORE", action.shotScore.score},
                            {"TIEBREAKER_SCORE", action.shotScore.tiebreaker}});
        fillAnalyticsCommonData(data, std::nullopt);
        fillAnalyticsTournamentCommonData(data, &session);
        data.addIfMissing("SPECIAL_SHOT", specialShotsOf(player));
    });
}

void TournamentAnalytics::sendConsumedCueBall(const TournamentMatchSession& session, bool consumedViaShot) {
    guarded([&] {
        Parameters data;
        addEvent(data, session);
        const int table = session.lastChallengeStartedEvent ? session.lastChallengeStartedEvent->challengeIndex : 0;
        data.addDictionary({{"CHALLENGE", session.getChallengeConfig(table)->layoutId},
                            {"CHALLENGE_NUMBER", table},
                            {"TABLE_COUNT", static_cast<int>(session.getDivisionStageConfig().challengeInfo.size())}});
        sendAnalyticsConsumeUseCountEvent("tournament", consumedViaShot, data.getDictionary());
    });
}
