#include "engine/types/TypeDescription.h"
#include "game/features/leaderboards/api/LeaderboardCommands.h"

void registerLeaderboardsTypes() {
    registerType<GetUserLeaderboardEntryCommand>();
    registerType<GetLeaderboardEntriesRangeCommand>();
    registerType<GetLocalLeaderboardEntriesCommand>();
    registerType<GetFriendsLeaderboardEntriesCommand>();
}
