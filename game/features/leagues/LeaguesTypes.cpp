/*
 * Registers the leagues' message, topic, commands, rows, views and modals in a single call, so a
 * new type of this feature that needs registering gets its line here.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueTopic.h"
#include "game/features/leagues/screens/Divisions.h"
#include "game/features/leagues/screens/LeagueStandings.h"

void registerLeaguesTypes() {
    registerType<LeagueProcessingCompletedMessage>();
    // The topic has its own registering function: it is built around a server proxy and declares
    // no describe function.
    registerTopic<LeagueTopic>();
    registerType<GetLeagueLeaderboardCommand>();
    registerType<SetLeagueProgressDebugCommand>();
    registerType<DivisionItem>();
    registerType<DivisionListController>();
    registerType<DivisionStandingsController>();
    registerType<DivisionView>();
    registerType<DivisionsModalController>();
    registerType<LeagueEndResultsModalController>();
    registerType<LeagueLeaderboardsController>();
    registerType<MyLeagueStandingsController>();
    registerType<MyStandingsMeterController>();
    registerType<StandingsModalController>();
}
