/*
 * Sends match commands to the server and passes on what the server pushes. The constructor wires
 * the inputs: the sideband's tickets settle promises that wait for a match id, events go to
 * matchSubscribers, and lobbies go through receiveInvites, which updates matchInvites and
 * publishes them. A token whose match isn't made yet waits in pendingMatchIdPromises until tickets
 * come that hold its id or no longer hold the token.
 */
#include "game/features/match/service/MatchService.h"

#include "engine/base/Exception.h"
#include "game/core/errors/Rejected.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchTopic.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

// The link itself tells the player of a refused command.
constexpr auto toldElsewhere = [] {};

}  // namespace

MatchService::MatchService() {
    // Gives the whole kept list, whereas receiveInvites publishes only the lobbies that have just
    // come.
    publishes<MatchInvitesReceivedEvent>([this] { return MatchInvitesReceivedEvent{{}, matchInvites}; });
    onSideband(&SidebandData::matchUserData, [this](User& user, const std::shared_ptr<MatchUserData>& tickets) {
        // Stored before settling, so that a promise's handler finds the new tickets on the user.
        user.matchUserData = tickets;
        settlePendingTokens(*tickets);
    });
    onPush<MatchTopic, MatchEventsMessage>(
        [this](const MatchEventsMessage& message) { matchSubscribers.deliver(message.events); });
    onPush<MatchTopic, UserLobbyInvitesReceivedMessage>(
        [this](const UserLobbyInvitesReceivedMessage& message) { receiveInvites(message.userLobbies); });
    onPush<MatchTopic, UserLobbyUpdatedMessage>([this](const UserLobbyUpdatedMessage& message) {
        if (!message.userLobby) return;
        // Lobbies from the invitations message keep the default true, which is how listeners can
        // tell the two apart.
        message.userLobby->isNew = false;
        receiveInvites({message.userLobby});
    });
}

// ---- tickets ----

Promise<std::shared_ptr<MatchInfo>> MatchService::getMatchInfoByToken(const std::string& matchToken) {
    // The command waits for the match id, so for a ticket without one nothing is sent yet.
    return matchIdOf(matchToken)
        .then(*this, [](const std::string& matchId) { return runCommand(GetMatchInfoCommand({matchId})); })
        .then(*this, [](const MatchInfo& info) { return std::make_shared<MatchInfo>(info); });
}

std::optional<std::string> MatchService::getMatchIdByToken(const std::string& matchToken) {
    const std::shared_ptr<User> user = currentUser();
    const MatchTicket* const ticket = user ? user->matchUserData->activeMatches.find(matchToken) : nullptr;
    // No user, no ticket and a ticket without an id all give nullopt; matchIdOf tells the last
    // case from the others.
    return ticket && !ticket->matchId.empty() ? std::optional(ticket->matchId) : std::nullopt;
}

Promise<std::string> MatchService::matchIdOf(const std::string& matchToken) {
    if (const std::optional<std::string> matchId = getMatchIdByToken(matchToken))
        return Promise<std::string>::resolved(*matchId);
    const std::shared_ptr<User> user = currentUser();
    // The only place that puts a promise into the map; it stays there until settlePendingTokens
    // removes it.
    if (user && user->matchUserData->activeMatches.contains(matchToken)) return pendingMatchIdPromises[matchToken];
    return Promise<std::string>::rejected(
        std::make_exception_ptr(Exception("Unknown match token '" + matchToken + "'")));
}

// Say a, b and c are pending, and the tickets hold a with id "m1" and b with an empty id: a
// resolves with "m1", b goes on waiting, and c, which has no ticket, is rejected.
void MatchService::settlePendingTokens(const MatchUserData& tickets) {
    const auto pending = pendingMatchIdPromises;  // a promise's handlers may ask for another token
    for (const auto& [token, promise] : pending) {
        const MatchTicket* const ticket = tickets.activeMatches.find(token);
        if (ticket && ticket->matchId.empty()) continue;
        // Erased before it is settled; otherwise a promise that a handler newly requests for this
        // token could be erased with it.
        pendingMatchIdPromises.erase(token);
        if (ticket) {
            promise.resolve(ticket->matchId);
        } else {
            promise.reject(std::make_exception_ptr(Exception("Unknown matchToken")));
        }
    }
}

// ---- actions and events ----

Promise<bool> MatchService::sendUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) {
    if (!userMatchAction) return rejectedWith<bool>("Invalid UserMatchAction");
    // A reply with processed false still resolves the promise; only a failed command rejects it.
    return runCommand(ProcessUserMatchActionCommand({std::move(userMatchAction)}))
        .then(*this, [](const MatchProcessedResult& result) { return result.processed; });
}

void MatchService::keepUserMatchAction(std::shared_ptr<UserMatchAction> userMatchAction) {
    const ProcessUserMatchActionParams params{std::move(userMatchAction)};
    // Handed to the connection service instead of being run here, so the caller gets no promise
    // and no result.
    service<ConnectionServiceApi>().keep(std::make_shared<ProcessUserMatchActionCommand>(params));
}

void MatchService::sendPlayerStateUpdate(const std::string& matchId, const MatchPlayerStateUpdate& update) {
    // Without a subscriber to this match the update is silently dropped.
    if (!matchSubscribers.has(matchId)) return;
    const auto message = std::make_shared<MatchPlayerStateUpdateMessage>();
    message->matchId = matchId;
    message->update = update;
    topic<MatchTopic>().sendMessage(message);
}

void MatchService::addMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber,
                                            EventHandler eventHandler) {
    // The handler is added before the command goes out, so it is in place for the first events.
    if (matchSubscribers.add(matchId, subscriber, std::move(eventHandler)))
        runCommand(StartMatchSubscriptionCommand({matchId})).fail(*this, toldElsewhere);
}

void MatchService::removeMatchEventsSubscriber(const std::string& matchId, const Owner& subscriber) {
    if (matchSubscribers.remove(matchId, subscriber))
        runCommand(StopMatchSubscriptionCommand({matchId})).fail(*this, toldElsewhere);
}

// ---- invitations ----

std::shared_ptr<UserLobby> MatchService::getInviteFromFriend(const std::string& friendId) {
    // At most one lobby of each creator is kept, so the first match is the only one.
    return firstWhere(matchInvites, &UserLobby::creatorUserId, friendId);
}

Promise<> MatchService::rejectMatchInvite(const std::string& userLobbyId) {
    // The invitation goes only once the command has succeeded; after a failure it is still in
    // matchInvites.
    return runCommand(RejectUserLobbyInviteCommand({userLobbyId})).then(*this, [this, userLobbyId] {
        forgetInvite(userLobbyId);
    });
}

void MatchService::deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) {
    runCommand(DeferMatchInviteCommand({userLobbyId, gameState})).done();
}

void MatchService::receiveInvites(const std::vector<std::shared_ptr<UserLobby>>& lobbies) {
    for (const auto& lobby : lobbies) {
        // A newcomer replaces a lobby with its id or its creator and goes to the end. With lobby 1
        // by x and lobby 2 by y known, lobby 3 by x leaves 2 and 3.
        std::erase_if(matchInvites, [&](const auto& known) {
            return known->id == lobby->id || known->creatorUserId == lobby->creatorUserId;
        });
        matchInvites.push_back(lobby);
    }
    // Published after the loop, so that listeners find matchInvites complete.
    if (!lobbies.empty()) publish(MatchInvitesReceivedEvent{{}, lobbies});
}

void MatchService::forgetInvite(const std::string& userLobbyId) {
    // The id is copied, since the argument may refer to the id inside the very lobby that is
    // erased.
    std::erase_if(matchInvites, [id = userLobbyId](const auto& lobby) { return lobby->id == id; });
}
