// Sends the player's actions, hands a match's events to those who listen to it, and keeps tickets and invitations.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Owner.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchPlayerStateUpdate.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/MatchSubscribers.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/FeatureService.h"

// Holds the state behind the player's matches: promises for match ids still to come, the listeners
// to each match, and friends' invitations. Calls come in through MatchServiceApi, while
// settlePendingTokens and receiveInvites change the state when the server's tickets and lobbies
// arrive. MatchUserData is used only by reference here, so its declaration is enough.
struct MatchUserData;

class MatchService : public FeatureService, public MatchServiceApi {
public:
    MatchService();

    Promise<std::shared_ptr<MatchInfo>> getMatchInfoByToken(const std::string& matchToken) override;
    // Answers at once from the tickets; getMatchInfoByToken waits instead when the match isn't
    // made yet.
    std::optional<std::string> getMatchIdByToken(const std::string& matchToken) override;

    Promise<bool> sendUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) override;
    void keepUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) override;
    // Has an effect only while the match has a subscriber.
    void sendPlayerStateUpdate(const std::string& matchId, const MatchPlayerStateUpdate& update) override;
    void addMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                  EventHandler eventHandler) override;
    void removeMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) override;

    std::shared_ptr<UserLobby> getInviteFromFriend(const std::string& friendId) override;
    // Drops the invitation at once and sends nothing, whereas rejectMatchInvite first waits for
    // the server.
    void acceptMatchInvite(const std::string& userLobbyId) override { forgetInvite(userLobbyId); }
    Promise<> rejectMatchInvite(const std::string& userLobbyId) override;
    void deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) override;

private:
    Promise<std::string> matchIdOf(const std::string& matchToken);
    void settlePendingTokens(const MatchUserData& tickets);
    void receiveInvites(const std::vector<std::shared_ptr<UserLobby>>& lobbies);
    // An unknown id changes nothing.
    void forgetInvite(const std::string& userLobbyId);

    // Holds only tokens that had a ticket without a match id when they were asked for.
    OrderedMap<std::string, Promise<std::string>> pendingMatchIdPromises;  // by token
    MatchSubscribers matchSubscribers;
    // A deferred invitation stays in the list.
    std::vector<std::shared_ptr<UserLobby>> matchInvites;  // at most one of each friend
};
