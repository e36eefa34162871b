/*
 * Makes the tournaments' messages, topic, actions, events and commands known to the type registry,
 * all in one call.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentMatchEvents.h"
#include "game/features/tournaments/api/TournamentTopic.h"
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"

void registerTournamentsTypes() {
    registerType<TournamentScheduleUpdatedMessage>();
    registerTopic<TournamentTopic>();
    registerType<TournamentUserShotTakenAction>();
    registerType<TournamentAimOrCueBallUpdatedAction>();
    // The six events listed are those that name themselves variants of `MatchEvent`; the bases
    // they share have no line.
    registerType<TournamentMatchStartedEvent>();
    registerType<TournamentMatchCompleteEvent>();
    registerType<TournamentChallengeStartedEvent>();
    registerType<TournamentChallengeCompleteEvent>();
    registerType<TournamentChallengeInputStartedEvent>();
    registerType<TournamentChallengeInputCompleteEvent>();
    // Each command of TournamentCommands.h has its own line, while the params and results they
    // carry are not listed.
    registerType<PlayTournamentCommand>();
    registerType<RejoinTournamentCommand>();
    registerType<ForfeitTournamentMatchCommand>();
    registerType<GetTournamentInfoCommand>();
    registerType<GetTournamentRewardsCommand>();
    registerType<GetTournamentLeaderboardCommand>();
    registerType<GetLatestTournamentEntriesCommand>();
    registerType<GetGlobalTournamentLeaderboardCommand>();
}
