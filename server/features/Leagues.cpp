// Keeps every user in the league of the present half day.
#include "engine/data/LocalDateTime.h"
#include "game/features/leagues/api/LeagueTopic.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/ModelEnums.h"
#include "server/catalogue/Data.h"
#include "server/core/Calendar.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {

void joinCurrentLeague(Transaction& tx, const UserLoaded& event) {
    const LeaguesData& rules = tx.catalogue().data<LeaguesData>();
    const Occurrence period = rules.schedule.at(tx.now());
    LeagueUserData& league = *event.user.leagueUserData;
    tx.wakeAt(event.user.id, period.end);
    if (league.currentLeague && league.currentLeague->endTime > tx.now()) return;
    const int division = league.currentLeague ? league.currentLeague->divisionId : league.maxDivisionIdReached;
    league.currentLeague = {period.id("league." + std::to_string(division)), LocalDateTime::at(period.start),
                            period.end, division, LeagueProgression::NO_CHANGE};
    event.user.globalProgress->ticketMax = rules.divisions.at(division - 1).ticketCapacity;
}

void tellSettled(Transaction& tx, const UserLoggedIn& event) {
    LeagueProcessingCompletedMessage message;
    tx.send(event.user.id, "league", message);
}

}  // namespace

void addLeagues(Routes& routes) {
    routes.on<UserLoaded>(joinCurrentLeague);
    routes.on<UserLoggedIn>(tellSettled);
}

}  // namespace server
