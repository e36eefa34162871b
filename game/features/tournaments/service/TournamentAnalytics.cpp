#include "game/features/tournaments/service/TournamentAnalytics.h"

#include "engine/types/EnumName.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/online/models/RecordHelpers.h"

using namespace GameAnalyticsUtils;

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
    postAnalytics("tournament", parameters);
    if (how != Start::anew || replays > 0) return;
    constexpr const char *onFirstDay = "entered-tournaments-x-d1", *ever = "entered-tournaments-x";
    sendUniqueTimeBasedAnalyticsEventIfNecessary(onFirstDay, defaultAdjustSendHour, getEventThreshold(onFirstDay, 1));
    if (user.historyStats.tournamentsEntered == getEventThreshold(ever, 4)) postAnalytics(ever, parameters);
}

void TournamentAnalytics::sendPause(const TournamentConfigItem& tournament) {
    const Instant now = TimeUtil::gameTimeNow();
    const Duration left = std::max(tournament.getEndTime(now) - now, Duration::zero());
    postAnalytics("tournament",
                  {{"CONTEXT", "tournament_pause"}, {"TIME_REMAINING", TimeUtilFormatter::timeRemainingFormat(left)}});
}
