// The events, messages and commands that all kinds of matches share.
#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/MatchSession.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/RecordHelpers.h"

// The fields that the variants below share. MatchSubscribers groups events by matchId, so an event
// with a wrong id reaches the wrong listeners or none.
void MatchEvent::describe(TypeDescription<MatchEvent>& type) {
    type.field("matchId", &MatchEvent::matchId).field("timestamp", &MatchEvent::timestamp);
}

void UserMatchActionEvent::describe(TypeDescription<UserMatchActionEvent>& type) {
    type.variantOf<MatchEvent>("UserMatchActionEvent").field("action", &UserMatchActionEvent::action);
}

void UserConnectionStatusEvent::describe(TypeDescription<UserConnectionStatusEvent>& type) {
    type.variantOf<MatchEvent>("UserConnectionStatusEvent")
        .field("userId", &UserConnectionStatusEvent::userId)
        .field("connected", &UserConnectionStatusEvent::connected)
        .field("reconnectExpireTime", &UserConnectionStatusEvent::reconnectExpireTime);
}

void MatchPlayerStateUpdatedEvent::describe(TypeDescription<MatchPlayerStateUpdatedEvent>& type) {
    type.variantOf<MatchEvent>("MatchPlayerStateUpdatedEvent").field("update", &MatchPlayerStateUpdatedEvent::update);
}

// The destructor is pure virtual to keep MatchEvent abstract, yet it needs a body, because the
// destructor of a derived event calls it. Without this line the program doesn't link.
MatchEvent::~MatchEvent() = default;

void MatchPlayerStateUpdate::describe(TypeDescription<MatchPlayerStateUpdate>& type) {
    // The state stays raw text here, since its form depends on the kind of match. It is parsed
    // when getUpdatedState is called with the right type. The member's name differs from the one
    // in JSON, hence the explicit name.
    type.field("userId", &MatchPlayerStateUpdate::userId)
        .field("updatedStateNode", &MatchPlayerStateUpdate::updatedStateNode, jsonName("updatedState"));
}

void MatchTopicMessage::describe(TypeDescription<MatchTopicMessage>& type) { type.base<ApplicationMessage>(); }

// Two relations are declared: the base brings in what topic messages have in common, while the
// variant name is looked up among all application messages.
void MatchEventsMessage::describe(TypeDescription<MatchEventsMessage>& type) {
    type.base<MatchTopicMessage>()
        .variantOf<ApplicationMessage>("MatchEventsMessage")
        .field("events", &MatchEventsMessage::events)
        .afterRead(&MatchEventsMessage::afterRead);
}

void UserLobbyInvitesReceivedMessage::describe(TypeDescription<UserLobbyInvitesReceivedMessage>& type) {
    type.base<MatchTopicMessage>()
        .variantOf<ApplicationMessage>("UserLobbyInvitesReceivedMessage")
        .field("userLobbies", &UserLobbyInvitesReceivedMessage::userLobbies)
        .afterRead(&UserLobbyInvitesReceivedMessage::afterRead);
}

void UserLobbyUpdatedMessage::describe(TypeDescription<UserLobbyUpdatedMessage>& type) {
    type.base<MatchTopicMessage>()
        .variantOf<ApplicationMessage>("UserLobbyUpdatedMessage")
        .field("userLobby", &UserLobbyUpdatedMessage::userLobby);
}

void MatchPlayerStateUpdateMessage::describe(TypeDescription<MatchPlayerStateUpdateMessage>& type) {
    type.base<MatchTopicMessage>()
        .variantOf<ApplicationMessage>("MatchPlayerStateUpdateMessage")
        .field("matchId", &MatchPlayerStateUpdateMessage::matchId)
        .field("update", &MatchPlayerStateUpdateMessage::update);
}

MatchTopicMessage::~MatchTopicMessage() = default;

// Runs once the message has been read and takes out empty entries, so that [a, null, b] becomes
// [a, b]. Code such as MatchSubscribers::deliver dereferences events without a check and relies on
// this.
void MatchEventsMessage::afterRead() { dropNulls(events); }
void UserLobbyInvitesReceivedMessage::afterRead() { dropNulls(userLobbies); }

void MatchIdParams::describe(TypeDescription<MatchIdParams>& type) { type.field("matchId", &MatchIdParams::matchId); }

void MatchProcessedResult::describe(TypeDescription<MatchProcessedResult>& type) {
    type.field("processed", &MatchProcessedResult::processed);
}

void ProcessUserMatchActionCommand::describe(TypeDescription<ProcessUserMatchActionCommand>& type) {
    type.variantOf<SerializableClientCommand>("ProcessUserMatchActionCommand")
        .field("params", &ProcessUserMatchActionCommand::parameters);
}

// The kind depends on the action inside, so the action must be set before the kind is asked for.
// The casts also accept types derived from these two. A null action fails both casts and gives a
// concurrent command, as do the ready actions.
CommandKind ProcessUserMatchActionCommand::kind() const {
    const UserMatchAction* const action = parameters.action.get();
    const bool isFinal =
        dynamic_cast<const UserShotTakenAction*>(action) || dynamic_cast<const UserForfeitMatchAction*>(action);
    return isFinal ? CommandKind::persistent : CommandKind::concurrent;
}

void ProcessUserMatchActionParams::describe(TypeDescription<ProcessUserMatchActionParams>& type) {
    type.field("action", &ProcessUserMatchActionParams::action);
}

void RejectUserLobbyInviteParams::describe(TypeDescription<RejectUserLobbyInviteParams>& type) {
    type.field("userLobbyId", &RejectUserLobbyInviteParams::userLobbyId);
}

void DeferMatchInviteParams::describe(TypeDescription<DeferMatchInviteParams>& type) {
    type.field("userLobbyId", &DeferMatchInviteParams::userLobbyId)
        .field("gameState", &DeferMatchInviteParams::gameState);
}

int MatchSession::getPlayerIndex(const std::string& userId) const {
    if (const int* const index = userIdToPlayerIndex.find(userId)) return *index;
    throw Exception("the user " + userId + " doesn't play in this match");
}

// The reference points into the map, so it must not be kept beyond a change to the entry.
const std::string& MatchSession::getUserId(int playerIndex) const {
    if (const std::string* const userId = playerIndexToUserId.find(playerIndex)) return *userId;
    throw Exception("this match has no player " + std::to_string(playerIndex));
}

void MatchSession::seatLocalPlayer(std::shared_ptr<MatchInfo> match, const std::string& userId) {
    // The parameter is empty after this move, so the lines below read the match through the
    // member. The match must not be null: its players are read at once.
    matchInfo = std::move(match);
    localUserId = userId;
    const MatchPlayerInfo* const player = firstWhere(matchInfo->players, &MatchPlayerInfo::userId, userId);
    // The distance from the start of the list is the index: the third player gets 2. For a user
    // who isn't listed, firstWhere gives null and the index becomes -1.
    localPlayerIndex = player ? static_cast<int>(player - matchInfo->players.data()) : -1;
    // Only the local player is entered, so asking for an opponent added by nobody else throws. An
    // unlisted player is entered under -1 too: getPlayerIndex then returns -1 for him instead of
    // throwing, and getUserId(-1) gives his id.
    userIdToPlayerIndex.set(userId, localPlayerIndex);
    playerIndexToUserId.set(localPlayerIndex, userId);
}
