#include "engine/types/TypeDescription.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/features/leagues/api/LeagueTopic.h"

void registerLeaguesTypes() {
    registerType<LeagueProcessingCompletedMessage>();
    registerTopic<LeagueTopic>();
    registerType<GetLeagueLeaderboardCommand>();
    registerType<SetLeagueProgressDebugCommand>();
}
