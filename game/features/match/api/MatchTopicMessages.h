// The messages of the topic "match".
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/UserLobby.h"
#include "game/online/net/ApplicationMessage.h"

// Carries match events and friends' lobbies from the server, and the player's own state to it.
// MatchTopicMessage is the abstract base; MatchService registers a push handler for three of the
// derived types and fills the fourth, MatchPlayerStateUpdateMessage, itself before sending it on
// MatchTopic.
struct MatchTopicMessage : ApplicationMessage {
    static void describe(TypeDescription<MatchTopicMessage>& type);
    // Pure to keep the base abstract.
    ~MatchTopicMessage() override = 0;
};

// Also on the topic "battle".
struct MatchEventsMessage : MatchTopicMessage {
    static void describe(TypeDescription<MatchEventsMessage>& type);
    std::vector<std::shared_ptr<MatchEvent>> events;  // perhaps of several matches

private:
    void afterRead();
};

struct UserLobbyInvitesReceivedMessage : MatchTopicMessage {
    static void describe(TypeDescription<UserLobbyInvitesReceivedMessage>& type);
    std::vector<std::shared_ptr<UserLobby>> userLobbies;

private:
    void afterRead();
};

struct UserLobbyUpdatedMessage : MatchTopicMessage {
    static void describe(TypeDescription<UserLobbyUpdatedMessage>& type);
    // May be null; MatchService then ignores the message.
    std::shared_ptr<UserLobby> userLobby;
};

// From the client.
struct MatchPlayerStateUpdateMessage : MatchTopicMessage {
    static void describe(TypeDescription<MatchPlayerStateUpdateMessage>& type);
    std::string matchId;
    MatchPlayerStateUpdate update;
};
