/*
 * Registers the leaderboards' commands, screen controllers and row widgets with the type system,
 * in one call.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/leaderboards/api/LeaderboardCommands.h"
#include "game/features/leaderboards/screens/TrophyStandings.h"

// A new command or component of this feature that has to be registered belongs in this list.
void registerLeaderboardsTypes() {
    registerType<GetUserLeaderboardEntryCommand>();
    registerType<GetLeaderboardEntriesRangeCommand>();
    registerType<GetLocalLeaderboardEntriesCommand>();
    registerType<GetFriendsLeaderboardEntriesCommand>();
    registerType<FriendStandingsController>();
    registerType<FriendsModalController>();
    registerType<GlobalStandingsController>();
    registerType<LeaderboardDivider>();
    registerType<LeaderboardList>();
    registerType<LeaderboardRow>();
}
