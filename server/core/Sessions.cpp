/*
 * Carries numbered messages between sockets and sessions, so that neither direction loses its
 * place when a connection breaks. A socket first gets a link; its init message creates a session
 * or resumes a kept one, and its start message releases the outbox. Outgoing messages stay in the
 * outbox until acknowledged, their bytes counted per session and in total. Sessions due to end
 * wait in a set ordered by time, and expire() must be called regularly to end them. The map of
 * sessions owns them; the links and other indexes only point into it, so they must be cleared
 * before a session is erased.
 */
#include "server/core/Sessions.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Log.h"
#include "engine/data/Base64.h"
#include "engine/data/Gzip.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"

namespace server {

namespace {

// How long a user may take to resume after a cut; a session without a user gets no such time, see
// closed().
const Duration keptAfterCut = Duration::fromMinutes(10);
const Duration timeToLogIn = Duration::fromSeconds(20);
constexpr std::size_t mostUnacknowledged = 128 << 20;   // bytes, of all sessions together: 350 logins at once
constexpr std::size_t missedByWhoIsCut = 32 << 10;      // bytes; most miss less
const Duration timeToRead = Duration::fromSeconds(10);  // a whole login, on a slow line
constexpr std::string_view ownOrigin = "origin://";

std::string inflated(const RawJson& payload) {
    std::string text;
    // The size is tested before each piece is added, so a small payload that unpacks to far more
    // is refused early.
    GzipReader reader([&](ByteView piece) {
        require(text.size() + piece.size() <= Host::longestMessage, "TOO_LARGE");
        text += textOf(piece);
    });
    reader.write(fromBase64(fromJson<std::string>(payload.text)));
    reader.finish();
    return text;
}

}  // namespace

std::string originOf(const Query& query) {
    const std::string host = query.header("host");
    // The sign is unsigned because std::isalnum is undefined for negative values, which a plain
    // char may have.
    const auto belongs = [](unsigned char sign) {
        return std::isalnum(sign) || std::string_view(".:-_[]").find(sign) != std::string_view::npos;
    };
    // send() puts the host into finished JSON without escaping it, so quotes and backslashes
    // mustn't get through. An empty, odd or overlong host is replaced by localhost.
    const bool isSound = !host.empty() && host.size() < 256 && std::ranges::all_of(host, belongs);
    return "http://" + (isSound ? host : "localhost");
}

bool namesOrigin(std::string_view text) { return text.find(ownOrigin) != std::string_view::npos; }

std::string withOrigin(std::string text, const std::string& origin) {
    std::size_t found = text.find(ownOrigin);
    if (found == std::string::npos) return text;
    std::string whole;
    std::size_t done = 0;
    for (; found != std::string::npos; found = text.find(ownOrigin, done)) {
        whole.append(text, done, found - done).append(origin).append("/");
        done = found + ownOrigin.size();
    }
    return whole.append(text, done);
}

void Sessions::opened(Socket& socket, const Query& opening) { links[&socket] = {opening, listener.now()}; }

void Sessions::received(Socket& socket, std::string_view frame) try {
    const auto link = links.find(&socket);
    if (link == links.end()) return;
    const auto message = fromJson<std::shared_ptr<TransportLayerMessage>>(frame);
    // A link without a session takes nothing but an init. Whatever throws from here on reaches the
    // catch, which hangs up; an existing session is then only cut and can be resumed.
    if (!link->second.session)
        return begin(socket, link->second, need(dynamic_cast<ClientInitMessage*>(message.get())));

    Session& session = *link->second.session;
    if (const auto* carrier = dynamic_cast<EncapsulatedMessage*>(message.get())) {
        take(session, *carrier);
    } else if (const auto* ack = dynamic_cast<AckMessage*>(message.get())) {
        acknowledge(session, ack->ackSequenceNumber);
    } else if (const auto* ping = dynamic_cast<PingMessage*>(message.get())) {
        PongMessage pong;
        pong.pingId = ping->pingId;
        pong.pingReceivedTime = listener.now();
        write(socket, pong);
    } else {
        need(dynamic_cast<StartMessage*>(message.get()));
        start(session);
    }
} catch (const std::exception&) {
    hangUp(socket);
}

void Sessions::begin(Socket& socket, Link& link, const ClientInitMessage& init) {
    Session fresh;
    fresh.origin = originOf(link.opening);
    fresh.clientVersion = link.opening.header("client-version");
    // Who names a session claims to have been here before, so mayCreate is true only without a
    // session id.
    listener.signIn(fresh, link.opening, !init.sessionId);

    ServerInitMessage answer;
    answer.serverId = serverId;
    // A kept session is looked up by the user that signIn() found, and its id must match as well:
    // an id alone resumes nothing.
    if (!init.sessionId) {
        link.session = &create(std::move(fresh));
    } else if (Session* kept = ofUser(fresh.userId); kept && kept->id == *init.sessionId) {
        // This must come first: through closed() it clears the old socket and enters the session
        // in the ending set again. Only then can that entry be removed and the new socket be set.
        if (kept->socket) hangUp(*kept->socket);
        if (init.ackSequenceNumber) acknowledge(*kept, *init.ackSequenceNumber);
        ending.erase({kept->end, kept});
        link.session = kept;
        answer.sessionStatus = SessionStatus::RESUMED;
    } else {
        // The link keeps its opening and has no session, so the client may send another init on
        // this socket, though timeToLogIn still counts from when it was opened.
        answer.sessionStatus = SessionStatus::NOT_FOUND;
        return write(socket, answer);
    }
    link.opening = {};  // it holds the credentials
    link.session->socket = &socket;
    answer.sessionId = link.session->id;
    answer.ackSequenceNumber = link.session->handled;
    write(socket, answer);
}

Session& Sessions::create(Session fresh) {
    // A user has one session at a time, so the older one goes before byUser gets the new one. An
    // empty userId is never in byUser, so it dismisses nobody.
    dismiss(fresh.userId, "INVALID_SESSION_ID");
    const std::string id = fresh.id = newGuid();
    Session& session = sessions[id] = std::move(fresh);
    if (session.userId.empty()) return session;
    byUser[session.userId] = &session;
    listener.presenceChanged(session.userId, Presence::began);
    return session;
}

void Sessions::start(Session& session) {
    // A repeated start message does nothing. The first one after each connection sends the whole
    // outbox: what was queued before the start, and after a cut also what the client hasn't
    // acknowledged.
    if (std::exchange(session.isStarted, true)) return;
    for (const Session::Outgoing& message : session.outbox) write(session, message);
    if (session.userId.empty()) return;
    connectedByUser[session.userId] = &session;
    // Resuming leaves the old end set, which tells a resumed session from a new one; create() has
    // already reported the new one.
    if (session.end.isSet()) listener.presenceChanged(session.userId, Presence::resumed);
}

void Sessions::take(Session& session, const EncapsulatedMessage& carrier) {
    require(session.isStarted, "NOT_STARTED");
    // With 4 handled, 5 is passed on, while a repeated 4 is only acknowledged again. Before the
    // first message handled is empty, and any number is greater than that.
    if (carrier.sequenceNumber > session.handled) {
        session.handled = carrier.sequenceNumber;  // first, so that a broken one isn't sent again and again
        const bool isPacked = carrier.payloadFormat == EncapsulatedMessage::PayloadFormat::BASE64_GZIP;
        listener.handle(session, isPacked ? inflated(carrier.payload) : carrier.payload.text);
    }
    AckMessage ack;
    ack.ackSequenceNumber = *session.handled;
    write(*session.socket, ack);
}

void Sessions::acknowledge(Session& session, int number) {
    // An acknowledgement covers all earlier numbers too: with 5, 6, 7 and 8 waiting, 7 leaves only
    // 8. Both byte counts must fall together, since end() later subtracts what remains of the
    // session's own.
    for (auto& outbox = session.outbox; !outbox.empty() && outbox.front().number <= number; outbox.pop_front()) {
        session.outboxBytes -= outbox.front().payload.size();
        unacknowledged -= outbox.front().payload.size();
    }
}

void Sessions::send(Session& session, std::string message) {
    session.outbox.push_back({session.nextNumber++, withOrigin(std::move(message), session.origin), listener.now()});
    session.outbox.back().payload.shrink_to_fit();  // a text that has grown takes up to twice its size
    session.outboxBytes += session.outbox.back().payload.size();
    unacknowledged += session.outbox.back().payload.size();
    // This only schedules the end for the next expire(), because callers such as take() still use
    // the session after sending.
    if (session.outboxBytes > Host::longestMessage) endAt(session, listener.now());
    if (session.isConnected()) write(session, session.outbox.back());
}

void Sessions::sendError(Session& session, const Refusal& error) {
    ServerErrorMessage message;
    message.id = newGuid();
    message.exception = error.record();
    send(session, toJson(message));
}

void Sessions::write(Session& session, const Session::Outgoing& message) {
    EncapsulatedMessage carrier;
    carrier.sequenceNumber = message.number;
    carrier.payload.text = message.payload;
    write(*session.socket, carrier);
}

void Sessions::write(Socket& socket, TransportLayerMessage& message) {
    message.timestamp = listener.now();
    socket.send(toJson(message));
}

void Sessions::hangUp(Socket& socket) {
    socket.close();
    closed(socket);
}

void Sessions::closed(Socket& socket) {
    // Removing the link first makes a second call for the same socket harmless. A link that never
    // got a session needs nothing more.
    const auto link = links.extract(&socket);
    Session* const session = link ? link.mapped().session : nullptr;
    if (!session) return;
    session->socket = nullptr;
    session->isStarted = false;
    // Without a user nobody could resume the session, so it is due at once.
    endAt(*session, listener.now() + (session->userId.empty() ? Duration() : keptAfterCut));
    connectedByUser.erase(session->userId);
    if (!session->userId.empty()) listener.presenceChanged(session->userId, Presence::cut, socket.silence());
}

// Its socket stays open: a closed one would be opened again, and the client would show another reason.
void Sessions::dismiss(const std::string& userId, const char* why) {
    const auto old = byUser.extract(userId);
    if (!old) return;
    connectedByUser.erase(userId);
    Session& session = *old.mapped();
    // With the name gone, a later closed() or end() of this session reports no presence and leaves
    // the newer session's entries alone.
    session.userId.clear();
    session.isReplaced = true;
    sendError(session, Refusal(why));
    // No socket will bring the message to anybody, so nothing is gained by keeping the session.
    if (!session.socket) endAt(session, listener.now());
}

void Sessions::endAt(Session& session, Instant time) {
    // The end is part of the key in the set, so the old entry must be erased before the value
    // changes.
    ending.erase({session.end, &session});
    ending.insert({session.end = time, &session});
}

void Sessions::expire() {
    const Instant now = listener.now();
    for (auto next = links.begin(); next != links.end();) {
        // The iterator moves on before hangUp() erases this link, which would invalidate it.
        const auto& [socket, link] = *next++;
        const bool isLoggedIn = link.session && link.session->isLoggedIn;
        if (!isLoggedIn && now > link.openedAt + timeToLogIn) hangUp(*socket);
    }
    while (!ending.empty() && ending.begin()->first <= now) {
        // Either way end() takes the entry out of the set, so the loop comes to its end.
        Session& next = *ending.begin()->second;
        next.outboxBytes > Host::longestMessage ? throwOut(next) : end(next);
    }
    // It hits who holds much for long. Who is cut has missed little, and who is connected holds a whole login, or what
    // the full hour brings, only until he has read it: so his counts like little meanwhile.
    const auto burdenOf = [&](const auto& entry) {
        const Session& session = entry.second;
        double burden = 0;
        // The added half second lets even a brand-new message count. A reader with one message of
        // 400 KB, 2 seconds old, weighs 400 * 2.5 * 32 = 32,000; after 12 seconds he is no longer
        // taken for reading and weighs 400 * 12.5 * 400 = 2,000,000.
        for (const auto& message : session.outbox)
            burden += static_cast<double>(message.payload.size()) * ((now - message.since).totalSeconds() + 0.5);
        const bool isReading =
            session.isConnected() && !session.outbox.empty() && now - session.outbox.front().since < timeToRead;
        const std::size_t weight = isReading ? std::min(session.outboxBytes, missedByWhoIsCut) : session.outboxBytes;
        return burden * static_cast<double>(weight);
    };
    while (unacknowledged > mostUnacknowledged) throwOut(std::ranges::max_element(sessions, {}, burdenOf)->second);
}

void Sessions::throwOut(Session& session) {
    logInfo("The server ends the session of " + (session.userId.empty() ? "nobody" : session.userId) + ", for whom " +
            std::to_string(session.outboxBytes >> 10) + " KB wait; for all together " +
            std::to_string(unacknowledged >> 10));
    end(session);
}

void Sessions::end(Session& session) {
    // Hanging up runs closed(), which enters the session in the ending set with a new time, so the
    // erasing has to follow it.
    if (session.socket) hangUp(*session.socket);
    ending.erase({session.end, &session});
    unacknowledged -= session.outboxBytes;
    const std::string userId = session.userId;
    sessions.erase(std::string(session.id));
    // A dismissed session has no userId any more, so its end isn't reported as the user's.
    if (byUser.erase(userId)) listener.presenceChanged(userId, Presence::ended);
}

Session* Sessions::ofUser(const std::string& userId) {
    const auto found = byUser.find(userId);
    return found == byUser.end() ? nullptr : found->second;
}

// The list is a copy, so byUser may change while the caller walks through it; the pointers hold
// only as long as their sessions do.
std::vector<Session*> Sessions::withUser() {
    const auto all = std::views::values(byUser);
    return {all.begin(), all.end()};
}

std::vector<Session*> Sessions::connected() {
    const auto all = std::views::values(connectedByUser);
    return {all.begin(), all.end()};
}

}  // namespace server
