/*
 * Registers the shared vocabulary of matches in one call: the friend lobby, players' actions,
 * events, the topic with its messages, and the commands. The concrete kinds are listed, not their
 * bases MatchEvent and UserLobby, since the concrete ones are what a record of the base kind turns
 * out to be. Their fields are described beside their definitions.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchTopic.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/match/api/UserMatchAction.h"

void registerMatchTypes() {
    registerType<FriendMatchLobby>();
    registerType<UserHoleReadyAction>();
    registerType<UserShotReadyAction>();
    registerType<UserForfeitMatchAction>();
    registerType<UserMatchActionEvent>();
    registerType<UserConnectionStatusEvent>();
    registerType<MatchPlayerStateUpdatedEvent>();
    registerTopic<MatchTopic>();
    registerType<MatchEventsMessage>();
    registerType<UserLobbyInvitesReceivedMessage>();
    registerType<UserLobbyUpdatedMessage>();
    registerType<MatchPlayerStateUpdateMessage>();
    registerType<GetMatchInfoCommand>();
    registerType<StartMatchSubscriptionCommand>();
    registerType<StopMatchSubscriptionCommand>();
    registerType<ProcessUserMatchActionCommand>();
    registerType<RejectUserLobbyInviteCommand>();
    registerType<DeferMatchInviteCommand>();
}
