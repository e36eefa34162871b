/*
 * Builds the parameters of tournament events and hands them to the analytics calls. Starts and
 * pauses go through postWithRound, which adds the round the tournament service holds at that
 * moment, while a shot gets its session from the caller and shares the same common block. A
 * consumed cue ball takes just the tournament part of that block, along with its table.
 */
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

// The session must have its config and division by now, as both are dereferenced here. The entry
// is optional, so an instance id goes along just when there is one.
void addEvent(Parameters& data, const TournamentMatchSession& session) {
    data.addDictionary({{Key::TOURNAMENT_ID, session.tournamentId()},
                        {Key::EVENT_NAME, session.tournamentConfig->getName()},
                        {Key::DIFFICULTY, enumName(session.division->divisionType)}});
    if (session.activeUserEntry)
        data.addIfMissing(Key::TOURNAMENT_INSTANCE_ID, session.activeUserEntry->tournamentInstanceId);
}

// Gives one name for each bonus other than NONE, in the order of bonusPoints and with repeats
// kept. A type that is not tested by name ends as BANK.
std::vector<std::string> specialShotsOf(const TournamentPoolPlayer& player) {
    using enum TournamentPoints::TournamentPointsUpdateType;
    std::vector<std::string> names;
    for (const auto& [value, type] : player.bonusPoints) {
        // Streaks share one type, so the number of balls is told from the points: if
        // twoBallsSameShot is 50, a bonus of 50 is a two-ball streak and one of 100 a three-ball
        // streak.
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
        // This pointer holds the session until the common data has been read, so the raw pointer
        // passed on stays valid. Before a first round it is null, and the mode is then the only
        // common value added.
        const auto session = service<TournamentServiceApi>().getCurrentMatchSession();
        TournamentAnalytics::fillAnalyticsTournamentCommonData(data, session.get());
    });
}

}  // namespace

void TournamentAnalytics::sendStart(const TournamentInfo& tournament, const TournamentUserData& user, Start how) {
    const auto* const entry = user.getEntry(tournament.id);
    // Without an entry, or with a division that the config doesn't list, the result is null and
    // nothing is reported.
    const auto division = entry ? firstWhere(tournament.config->divisions,
                                             &TournamentConfigItem::DivisionConfig::divisionType, entry->division)
                                : nullptr;
    if (!division) return;
    const int replays = entry->getStageReplays(tournament.config->getActiveStageIndex(TimeUtil::now()));
    const CurrencyPrice cost = tournament.getEntryCost(*division).value_or(CurrencyPrice());
    // A first play is priced at the entry cost, a repeated one at the division's replay cost. A
    // missing price becomes a default CurrencyPrice instead of stopping the report.
    const CurrencyPrice fee = replays > 0 ? division->replayCost.value_or(CurrencyPrice()) : cost;
    // The way in counts before the replays: a bought-back round is a buy-back even when replays is
    // 2. Only a play begun anew is told apart by replays, 0 being the first.
    const char* const context = how == Start::boughtBack ? "tournament_buy_back"
                                : how == Start::resumed  ? "tournament_resume"
                                : replays > 0            ? "tournament_restart"
                                                         : "tournament_start";
    // Replays count from 0 and plays from 1: with maxReplays 3 and 1 replay used, this is play 2
    // with 2 replays left.
    const AnalyticsParameters parameters{{Key::CONTEXT, context},
                                         {Key::PLAYER_DIVISION, getPlayerCurrentDivision()},
                                         {Key::PLAYER_DIVISION_NAME, getPlayerCurrentDivisionName()},
                                         {Key::PLAYER_MAXDIVISION, getPlayerMaxDivision()},
                                         {Key::PLAYER_MAXDIVISION_NAME, getPlayerMaxDivisionName()},
                                         {Key::ENTRY_FEE, static_cast<int>(fee.price)},
                                         {Key::ENTRY_CURRENCY, enumName(cost.currency)},
                                         {Key::PLAY_NUMBER, replays + 1},
                                         {Key::REPLAYS_LEFT, division->maxReplays - replays}};
    postWithRound(Name::TOURNAMENT, parameters);
    // Resumed, bought-back and repeated plays don't enter a tournament anew, so they mustn't count
    // towards the milestones below.
    if (how != Start::anew || replays > 0) return;
    constexpr const char *onFirstDay = Name::ENTERED_TOURNAMENTS_X_D1, *ever = Name::ENTERED_TOURNAMENTS_X;
    sendUniqueTimeBasedAnalyticsEventIfNecessary(onFirstDay, defaultAdjustSendHour, getEventThreshold(onFirstDay, 1));
    // Compared for equality, so that the milestone is posted at the threshold and not at each
    // entry after it: with a threshold of 4, a count of 5 posts nothing.
    if (user.historyStats.tournamentsEntered == getEventThreshold(ever, 4)) postWithRound(ever, parameters);
}

void TournamentAnalytics::sendPause(const TournamentConfigItem& tournament) {
    const Instant now = TimeUtil::gameTimeNow();
    // A tournament may end while it is being played; the time left is then zero rather than
    // negative.
    const Duration left = std::max(tournament.getEndTime(now) - now, Duration::zero());
    postWithRound(Name::TOURNAMENT, {{Key::CONTEXT, "tournament_pause"},
                                     {Key::TIME_REMAINING, TimeUtilFormatter::timeRemainingFormat(left)}});
}

void TournamentAnalytics::fillAnalyticsTournamentCommonData(Parameters& data, const TournamentMatchSession* session) {
    data.addIfMissing(Key::MODE, Mode::TOURNAMENTS);
    if (!session) return;
    addEvent(data, *session);
    data.addDictionary({{Key::CURRENT_STAGE, session->stageIndex},
                        {Key::TOTAL_STAGES, static_cast<int>(session->tournamentConfig->stages.size())}});
    // The layout is that of the challenge started last, so there is none to tell before the first
    // start.
    if (const auto& started = session->lastChallengeStartedEvent)
        data.addIfMissing(Key::LAYOUT_ID, session->getChallengeConfig(started->challengeIndex)->layoutId);
    const auto& complete = session->lastChallengeCompleteEvent;
    // Challenge indices start at 0: a last completed index of 2 means 3 tables played.
    data.addIfMissing(Key::TABLES_PLAYED, complete ? complete->challengeIndex + 1 : 0);
}

void TournamentAnalytics::sendShot(const ShotSimResults& results, const TournamentMatchSession& session,
                                   const TournamentUserShotTakenAction& action, const TournamentPoolPlayer& player) {
    sendAnalyticsEndOfShotData(&results, [&](Parameters& data) {
        // The action's shot index starts at 0, so the first shot is reported as 1.
        data.addDictionary({{Key::SHOT_NUM, action.shotIndex + 1},
                            {Key::SCORE, action.shotScore.score},
                            {Key::TIEBREAKER_SCORE, action.shotScore.tiebreaker}});
        fillAnalyticsCommonData(data, std::nullopt);
        fillAnalyticsTournamentCommonData(data, &session);
        data.addIfMissing(Key::SPECIAL_SHOT, specialShotsOf(player));
    });
}

void TournamentAnalytics::sendConsumedCueBall(const TournamentMatchSession& session, bool consumedViaShot) {
    guarded([&] {
        Parameters data;
        addEvent(data, session);
        // If no challenge has started yet, the first one is reported.
        const int table = session.lastChallengeStartedEvent ? session.lastChallengeStartedEvent->challengeIndex : 0;
        data.addDictionary(
            {{Key::CHALLENGE, session.getChallengeConfig(table)->layoutId},
             {Key::CHALLENGE_NUMBER, table},
             {Key::TABLE_COUNT, static_cast<int>(session.getDivisionStageConfig().challengeInfo.size())}});
        sendAnalyticsConsumeUseCountEvent(Mode::TOURNAMENTS, consumedViaShot, data.getDictionary());
    });
}
