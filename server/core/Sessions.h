// The sockets' side of the server: the handshake, numbered messages that survive a cut, acknowledgements and pings.
#pragma once
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Guid.h"
#include "engine/data/Instant.h"
#include "game/online/accounts/AuthCredentials.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/net/Host.h"

struct ClientInitMessage;
struct EncapsulatedMessage;
struct TransportLayerMessage;

namespace server {

struct PushedTopic {
    std::size_t digest = 0;  // of its last text
    Instant nextEdge;
    std::string view;
    Instant time;  // of that text
};

struct Session {
    std::string id;
    std::string userId;  // empty for bad credentials, and once a newer session has taken over
    NetworkIdentity identity;
    std::string origin;  // under which this client reaches the server
    std::string clientVersion;
    bool isReplaced = false;
    bool isLoggedIn = false;  // he has the whole user, so changes may follow
    std::set<std::string> channels;
    std::map<std::string, PushedTopic> pushedTopics;
    Instant nextEdge = Instant::latest();  // when time alone will change what he sees
    Instant relayedSince;
    int relayed = 0;  // messages of his opponent since then
    std::size_t relayedBytes = 0;

    bool isConnected() const { return socket && isStarted; }

private:
    friend class Sessions;

    struct Outgoing {
        int number = 0;
        std::string payload;
        Instant since;
    };
    Socket* socket = nullptr;
    bool isStarted = false;
    Instant end;  // as it stood at the last cut; not set before one
    std::optional<int> handled;
    int nextNumber = 0;
    std::deque<Outgoing> outbox;  // until the client acknowledges them
    std::size_t outboxBytes = 0;
};

// Data names the server's own addresses as "origin://images/gift.png", since host and port may change.
std::string originOf(const Query& query);
bool namesOrigin(std::string_view text);
std::string withOrigin(std::string text, const std::string& origin);

class Sessions {
public:
    class Listener {
    public:
        virtual Instant now() = 0;
        // Gives the session its user, if the credentials prove one.
        virtual void signIn(Session& session, const Query& opening, bool mayCreate) = 0;
        virtual void handle(Session& session, std::string_view message) = 0;
        virtual void presenceChanged(const std::string& userId, Presence presence, Duration silence = {}) = 0;
    };

    explicit Sessions(Listener& listener) : listener(listener) {}

    void opened(Socket& socket, const Query& opening);
    void received(Socket& socket, std::string_view frame);
    void closed(Socket& socket);
    // Ends sessions that were cut too long ago or take nothing any more, and closes sockets on which nobody logs in.
    void expire();

    // Also one that is cut.
    Session* ofUser(const std::string& userId);
    std::vector<Session*> withUser();
    std::vector<Session*> connected();  // those of them who aren't cut
    void send(Session& session, std::string message);
    void sendError(Session& session, const Refusal& error);
    // Tells the user why his session doesn't count any more.
    void dismiss(const std::string& userId, const char* why);

private:
    struct Link {
        Query opening;
        Instant openedAt;
        Session* session = nullptr;
    };

    void begin(Socket& socket, Link& link, const ClientInitMessage& init);
    Session& create(Session fresh);
    void start(Session& session);
    void take(Session& session, const EncapsulatedMessage& carrier);
    void acknowledge(Session& session, int number);
    void endAt(Session& session, Instant time);
    void write(Session& session, const Session::Outgoing& message);
    void write(Socket& socket, TransportLayerMessage& message);
    void hangUp(Socket& socket);
    void end(Session& session);
    void throwOut(Session& session);

    Listener& listener;
    const std::string serverId = newGuid();
    std::map<Socket*, Link> links;
    std::map<std::string, Session> sessions;
    std::map<std::string, Session*> byUser, connectedByUser;
    std::set<std::pair<Instant, Session*>> ending;  // in that order
    std::size_t unacknowledged = 0;                 // bytes in all outboxes
};

}  // namespace server
