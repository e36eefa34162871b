// The door to every match that the server runs, and the invitations of friends to one.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Owner.h"
#include "game/core/events/EventHubChannel.h"

struct MatchEvent;
struct MatchInfo;
struct MatchPlayerStateUpdate;
struct UserLobby;
struct UserMatchAction;

// Invitations that have come or changed; a new subscriber is told of all.
struct MatchInvitesReceivedEvent : EventHubEvent {
    std::vector<std::shared_ptr<UserLobby>> matchInvites;
};

class MatchServiceApi {
public:
    using EventHandler = std::function<void(const std::vector<std::shared_ptr<MatchEvent>>&)>;
    virtual ~MatchServiceApi() = default;

    // Waits until the server has made the ticket's match.
    virtual Promise<std::shared_ptr<MatchInfo>> getMatchInfoByToken(const std::string& matchToken) = 0;
    // None without such a ticket, or before its match is made.
    virtual std::optional<std::string> getMatchIdByToken(const std::string& matchToken) = 0;

    // Resolves with whether the server took it. The action must not change any more.
    virtual Promise<bool> sendUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) = 0;
    // For a shot that is reported only when its balls lie still: should the game end before, this is sent instead.
    virtual void keepUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) = 0;
    // Only while somebody listens to the match.
    virtual void sendPlayerStateUpdate(const std::string& matchId, const MatchPlayerStateUpdate& update) = 0;
    // The server sends a match's events from its first subscriber on, until the last one is removed.
    virtual void addMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                          EventHandler eventHandler) = 0;
    virtual void removeMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) = 0;

    virtual std::shared_ptr<UserLobby> getInviteFromFriend(const std::string& friendId) = 0;
    // Only forgets the invitation: the head-to-head service joins its lobby.
    virtual void acceptMatchInvite(const std::string& userLobbyId) = 0;
    virtual Promise<> rejectMatchInvite(const std::string& userLobbyId) = 0;
    virtual void deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) = 0;
};
