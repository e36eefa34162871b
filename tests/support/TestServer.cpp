/*
 * Runs the real server core inside the test and puts a simulated network between it and its
 * clients. What the client under test sends and receives waits in a queue ordered by due time,
 * where delays, cuts and refusals take effect; pump, called once a frame, lets the core work and
 * then does what is due. Peers go round that queue and reach the core at once. Server and network
 * read one clock, the Headless's wall time or else a time of the link's own, and run and jump move
 * it.
 */
#include "tests/support/TestServer.h"

#include <algorithm>
#include <deque>
#include <list>
#include <map>
#include <set>

#include "engine/app/Headless.h"
#include "engine/async/Frame.h"
#include "engine/async/RealTime.h"
#include "engine/data/DateText.h"
#include "engine/data/Guid.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/app/GameTypes.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"
#include "server/core/Identities.h"
#include "server/core/Server.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/net/Host.h"

namespace {

const Duration longestSilence = Duration::fromSeconds(server::Host::longestSilence);

server::Query queryOf(const std::string& method, const std::string& url, const HttpHeaders& headers) {
    const std::size_t host = url.find("://") + 3, path = std::min(url.find('/', host), url.size());
    server::Query query{method, url.substr(path), {{"host", url.substr(host, path - host)}}};
    for (auto [name, value] : headers) {
        // Lower case makes the names match however the client wrote them; a Host header of its own
        // replaces the one taken from the url.
        std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
        query.headers[name] = value;
    }
    return query;
}

// The server's end of a socket.
struct ServerEnd : server::Socket {
    void send(std::string frame) override { deliver(std::move(frame)); }
    void close() override { isOpen = false; }
    Duration silence() const override { return silentFor; }

    std::function<void(std::string)> deliver;
    Duration silentFor;  // when it is closed
    bool isOpen = true;
};

}  // namespace

class TestServer::Link : public HttpClient, public WebSocketClient, public std::enable_shared_from_this<Link> {
public:
    class DirectLine;
    class ClientSocket;

    struct Refused {
        std::string code;
        bool inResult = false;
    };

    Instant now() const { return headless ? systemNow() : ownTime; }
    void setTime(Instant time) { headless ? headless->setWallTime(time) : void(ownTime = time); }

    std::shared_ptr<ServerEnd> connect(const server::Query& opening, std::function<void(std::string)> deliver) {
        // Registered and given its `deliver` before the core hears of it, since the core may send
        // from within opened.
        const auto end = *ends.insert(std::make_shared<ServerEnd>()).first;
        end->deliver = std::move(deliver);
        core->opened(*end, opening);
        return end;
    }
    void carry(ServerEnd& end, const std::string& frame) {
        if (!end.isOpen) return;
        core->received(end, frame);
        advance();
    }
    void advance() {
        // The core returns the time until its next work; zero means that more is due now.
        while (core->advance() == Duration()) {
        }
    }
    void disconnect(const std::shared_ptr<ServerEnd>& end) {
        // Both sides of a broken connection may come here for the same end; the core is told once.
        if (!ends.erase(end)) return;
        end->isOpen = false;
        core->closed(*end);
    }
    void stopServer() {
        // Emptying `ends` makes a later disconnect of an old end do nothing, so a new core never
        // hears of sockets that it didn't open. Frames still on their way to them are dropped in
        // carry.
        for (const auto& end : std::exchange(ends, {})) end->isOpen = false;
        core.reset();
    }

    // The work may hold the link as a raw pointer: the link owns the queue, and a shared one in
    // here would keep it alive in a circle.
    void after(Duration time, std::function<void()> work) { pending.emplace(now() + time, std::move(work)); }
    // Never before what was sent earlier.
    void travel(std::function<void()> work) {
        // A frame sent at 1.0 s with a delay of 0.3 s is due at 1.3 s. If the delay then drops to
        // 0, one sent at 1.1 s is also due at 1.3 s, and the multimap keeps equal times in the
        // order of insertion.
        pending.emplace(lastArrival = std::max(lastArrival, now() + delay), std::move(work));
    }
    void pump();

    void start(std::shared_ptr<HttpTransfer> transfer) override;
    void goOnSending(std::shared_ptr<HttpTransfer> transfer, std::shared_ptr<server::Broadcast> broadcast);
    std::shared_ptr<WebSocket> open(WebSocketRequest request, WebSocketCallbacks callbacks) override;
    std::string onWayIn(std::string frame);
    std::string onWayOut(std::string frame);

    Headless* headless = nullptr;
    Instant ownTime = *parseInstant("2027-01-06T12:00:00Z");
    Duration timeRun;  // without the jumps
    std::unique_ptr<server::Server> core;
    std::set<std::shared_ptr<ServerEnd>> ends;
    // Weak, as the client owns its sockets; pump sweeps out those that are gone.
    std::vector<std::weak_ptr<ClientSocket>> clientSockets;
    // Each line enters itself when it is built and leaves in its destructor.
    std::set<DirectLine*> directLines;
    std::multimap<Instant, std::function<void()>> pending;
    Instant lastArrival;
    // One way; an HTTP request waits for two of these.
    Duration delay;
    bool isCut = false;
    std::multimap<std::string, Refused> toRefuse;       // by command
    std::map<std::string, Refused> refused;             // by request
    std::map<std::string, std::set<std::string>> sent;  // the requests of each command
};

// A peer's connection, without delay, cut or refusal. Frames pile up here in order until the peer
// asks for them.
class TestServer::Link::DirectLine final : public PeerLine {
public:
    DirectLine(const std::shared_ptr<Link>& link, const server::Query& opening)
        : link(link), end(link->connect(opening, [this](std::string frame) { arrive(std::move(frame)); })) {
        link->directLines.insert(this);
    }
    ~DirectLine() override {
        link->directLines.erase(this);
        link->disconnect(end);
    }

    // A peer reads only when he is asked. Over hours of pushes the server would give him up.
    void acknowledgeBacklog() {
        // `backlog` counts what came since the last acknowledgement, read or not. The number is
        // taken from the newest frame still unread; if that carries none, the next step of run
        // tries again.
        if (backlog < server::Host::longestMessage / 4 || frames.empty()) return;
        const auto carrier = std::dynamic_pointer_cast<EncapsulatedMessage>(readFrame(frames.back()));
        if (!carrier) return;
        AckMessage ack;
        ack.ackSequenceNumber = carrier->sequenceNumber;
        // Cleared before sending, because the core may answer within the call and add to it.
        backlog = 0;
        send(toJson(ack));
    }

    void send(const std::string& frame) override { link->carry(*end, frame); }
    bool isOpen() const override { return end->isOpen; }
    std::optional<std::string> receive(bool) override {
        // Doesn't wait for a frame: nothing there means nothing returned.
        if (frames.empty()) return std::nullopt;
        const std::string frame = std::move(frames.front());
        frames.pop_front();
        return frame;
    }

private:
    void arrive(std::string frame) {
        backlog += frame.size();
        frames.push_back(std::move(frame));
    }

    // Declared before `end`, whose initialiser connects: the core may deliver frames during that,
    // and arrive needs these two.
    std::size_t backlog = 0;
    std::deque<std::string> frames;
    const std::shared_ptr<Link> link;
    const std::shared_ptr<ServerEnd> end;
};

// The socket of the client under test. `end` is null until the dial has arrived, `isSilent` is set
// by a cut, and `isOver` by the one final callback, onClosed or onError. Opening, frames and the
// end are reported from queued work, not from within the client's own call to open, send or close.
class TestServer::Link::ClientSocket final : public WebSocket, public std::enable_shared_from_this<ClientSocket> {
public:
    ClientSocket(std::shared_ptr<Link> link, WebSocketCallbacks callbacks)
        : link(std::move(link)), callbacks(std::move(callbacks)) {}
    ~ClientSocket() override { hangUp(); }

    // Separate from the constructor, because weak_from_this works only once a shared_ptr owns the
    // socket.
    void dial(const server::Query& opening) {
        link->travel(whileAlive([opening](ClientSocket& self) {
            // Decided on arrival: a cut that is mended while the dial is under way does no harm to
            // it.
            if (self.link->isCut) return self.fail();
            // Frames that the core sends while connecting are queued by arrive, so the client gets
            // onOpen before them.
            self.end = self.link->connect(opening, [weak = self.weak_from_this()](std::string frame) {
                if (const auto socket = weak.lock()) socket->arrive(std::move(frame));
            });
            self.callbacks.onOpen();
        }));
    }

    bool isOpen() const override { return end && !isOver; }
    void send(std::string text) override {
        if (!isOpen() || *isSilent) return;
        // Checked again on arrival, so a cut also loses what was under way. The work holds `end`
        // and the flag but not the socket, so a last frame still arrives when the client drops the
        // socket right after sending.
        link->travel([link = link.get(), end = end, isSilent = isSilent, text] {
            if (!*isSilent) link->carry(*end, link->onWayIn(text));
        });
    }
    void close() override {
        // The disconnect is queued behind the frames already sent, and the client's onClosed
        // behind the disconnect.
        hangUp();
        link->travel(whileAlive([](ClientSocket& self) { self.finish(); }));
    }

    void noticeClosing() {
        // Asked at every pump, so `isClosing` lets close run once. After a cut the client must not
        // learn of the closing, as no word gets through.
        if (isOpen() && !end->isOpen && !*isSilent && !std::exchange(isClosing, true)) close();
    }
    void cut(Duration noticedAfter) {
        if (!isOpen() || std::exchange(*isSilent, true)) return;
        if (callbacks.onPong) callbacks.onPong();  // the last one came just now
        // Must be set before the disconnect, during which the core may ask for the silence.
        end->silentFor = noticedAfter;
        // Uses after, not travel, which would move lastArrival on and hold back all that is sent
        // meanwhile over a new socket. Both works are due at the same time and run in this order:
        // the server's side first, then the client's onError.
        link->after(noticedAfter, [link = link.get(), end = end] { link->disconnect(end); });
        link->after(noticedAfter, whileAlive([](ClientSocket& self) { self.fail(); }));
    }

private:
    std::function<void()> whileAlive(std::function<void(ClientSocket&)> work) {
        // The queue doesn't prolong the socket's life, and nothing reaches the client after its
        // final callback.
        return [weak = weak_from_this(), work = std::move(work)] {
            const auto self = weak.lock();
            if (self && !self->isOver) work(*self);
        };
    }
    void arrive(std::string frame) {
        link->travel(whileAlive([frame = std::move(frame)](ClientSocket& self) {
            if (!*self.isSilent) self.callbacks.onText(self.link->onWayOut(frame));
        }));
    }
    void hangUp() {
        // Before the dial has arrived there is nothing to hang up, and after a cut the disconnect
        // is queued already.
        if (end && !*isSilent) link->travel([link = link.get(), end = end] { link->disconnect(end); });
    }
    void finish() {
        // Set before the callback, in which the client already finds the socket closed.
        isOver = true;
        callbacks.onClosed(normalClosure, "");
    }
    void fail() {
        isOver = true;
        callbacks.onError("The network is cut.");
    }

    const std::shared_ptr<Link> link;
    const WebSocketCallbacks callbacks;
    std::shared_ptr<ServerEnd> end;
    const std::shared_ptr<bool> isSilent = std::make_shared<bool>();  // frames on their way outlive the socket
    bool isClosing = false, isOver = false;
};

// A work leaves the queue before it runs, since it may queue more; what it adds without delay is
// due at once and runs in the same loop.
void TestServer::Link::pump() {
    if (!core) return;
    advance();
    while (!pending.empty() && pending.begin()->first <= now()) pending.extract(pending.begin()).mapped()();
    // Comes first, so that lock() below doesn't give null.
    std::erase_if(clientSockets, [](const auto& socket) { return socket.expired(); });
    for (const auto& socket : clientSockets) socket.lock()->noticeClosing();
}

void TestServer::Link::start(std::shared_ptr<HttpTransfer> transfer) {
    if (!core) return transfer->finish("The server is gone.");
    // The way there and back in one wait: with a delay of 50 ms the core is asked, and the client
    // answered, after 100 ms.
    after(delay * 2, [this, transfer] {
        if (transfer->isAborted()) return transfer->finish(HttpTransfer::abortedError);
        if (isCut) return transfer->finish("The network is cut.");
        const HttpRequest& request = transfer->request;
        server::Query query = queryOf(request.method, request.url, request.headers);
        query.body = request.body;
        const server::Reply reply = core->answer(query);
        // A broadcast has no length to announce; its head goes out at once and the body follows in
        // pieces.
        if (reply.broadcastRate) {
            transfer->receiveHead(reply.status, {{"Content-Type", reply.contentType}});
            return goOnSending(transfer, std::make_shared<server::Broadcast>(reply));
        }
        HttpHeaders headers{{"Content-Type", reply.contentType},
                            {"Content-Length", std::to_string(reply.body.text().size())}};
        for (const auto& [name, value] : reply.headers) headers.set(name, value);
        transfer->receiveHead(reply.status, headers);
        // HEAD gets the length of the body but not the body.
        if (request.method != "HEAD") transfer->receiveBody(reply.body.text());
        transfer->finish();
    });
}

void TestServer::Link::goOnSending(std::shared_ptr<HttpTransfer> transfer,
                                   std::shared_ptr<server::Broadcast> broadcast) {
    if (isCut) return transfer->finish("The network is cut.");
    // Ends when the client gives up or receiveBody takes no more; otherwise the next piece is
    // queued with the same broadcast, which keeps its place.
    if (transfer->isAborted() || !transfer->receiveBody(broadcast->nextPiece())) return transfer->finish();
    after(Duration::fromSeconds(server::Broadcast::secondsAPiece), [=, this] { goOnSending(transfer, broadcast); });
}

std::shared_ptr<WebSocket> TestServer::Link::open(WebSocketRequest request, WebSocketCallbacks callbacks) {
    const auto socket = std::make_shared<ClientSocket>(shared_from_this(), std::move(callbacks));
    clientSockets.push_back(socket);
    socket->dial(queryOf("GET", request.url, request.headers));
    return socket;
}

// A command that is to be refused gets a name that the server doesn't know, so that numbers and order stay the
// server's.
std::string TestServer::Link::onWayIn(std::string frame) {
    const auto whole = fromJson<JsonValue>(frame);
    const auto* const command = whole["payload"]["command"]["type"].as<std::string>();
    // Frames that carry no command pass as they are.
    if (!command) return frame;
    const std::string& request = *whole["payload"]["id"].as<std::string>();
    // A set of ids, so a request that is sent twice counts once.
    sent[*command].insert(request);
    const std::string refusedName = toRefuse.contains("") ? "" : *command;
    // lower_bound finds the oldest of several refusals for one name, so they are used up in the
    // order given.
    const auto refusal = toRefuse.lower_bound(refusedName);
    if (refusal == toRefuse.end() || refusal->first != refusedName) return frame;
    refused[request] = toRefuse.extract(refusal).mapped();
    // Behind the opening quote: "openBox" becomes "RefusedopenBox". The rest of the frame, with
    // the request's id, stays the same.
    return frame.insert(frame.find('"' + *command + '"') + 1, "Refused");
}

std::string TestServer::Link::onWayOut(std::string frame) {
    // Spares parsing every frame while no refusal is outstanding.
    if (refused.empty()) return frame;
    const auto carrier = std::dynamic_pointer_cast<EncapsulatedMessage>(readFrame(frame));
    const auto answer =
        carrier ? std::dynamic_pointer_cast<ClientCommandResponse>(carrier->applicationMessage) : nullptr;
    const auto refusal = refused.extract(answer ? answer->commandMessageId : "");
    if (!refusal) return frame;
    // Replaces the server's own complaint about the unknown name by the code that the test asked
    // for.
    answer->exception = {refusal.mapped().code, refusal.mapped().code, ""};
    // Moves the exception into the result, so that the answer doesn't carry it in both places.
    if (refusal.mapped().inResult)
        answer->result.text = R"({"exception":)" + toJson(*std::exchange(answer->exception, std::nullopt)) + "}";
    carrier->payload.text = toJson(*answer);
    return toJson(*carrier);
}

// SQLite keeps such a memory database only while a connection to it is open. The guid gives each
// TestServer a database of its own.
TestServer::TestServer()
    : settings(server::standardSettings()),
      link(std::make_shared<Link>()),
      keeper(settings.databaseFile = "file:/" + newGuid() + "?vfs=memdb") {
    registerGameTypes();
    // Both clocks look at `headless` on each call, so these settings serve before and after it is
    // set.
    settings.clock = [link = link.get()] { return link->now(); };
    settings.steadyClock = [link = link.get()] { return link->headless ? realTimeSinceStart() : link->timeRun; };
    settings.seed = 1;
    settings.interruptsPlayers = false;
    restart();
}

TestServer::TestServer(Headless& headless) : TestServer() {
    // What the calendar holds must not depend on when the tests are run. It is a Saturday evening.
    headless.setWallTime(*parseInstant("2026-12-26T18:50:00Z"));
    link->headless = &headless;
    // The delegated constructor has started a server on the link's own time; this one starts on
    // the wall time set above.
    restart();
    setHttpClient(link);
    setWebSocketClient(link);
    // The frame's task may outlive the test server, so it holds the link weakly.
    gameFrame().add(Phase::posted, "test server", [weak = std::weak_ptr(link)] {
        if (const auto alive = weak.lock()) alive->pump();
    });
}

TestServer::~TestServer() {
    // The link may live on as the installed network. It is left without core, clock and queued
    // work, and answers requests with "The server is gone."
    link->stopServer();
    link->headless = nullptr;
    link->pending.clear();
}

void TestServer::restart() {
    link->stopServer();
    link->core = std::make_unique<server::Server>(
        settings, [&](server::Routes& routes, const auto& catalogue, const auto& given) {
            server::addAllFeatures(routes, catalogue, given);
            if (moreRoutes) moreRoutes(routes);
        });
    // For the next server: the first runs with seed 1, the one after a restart with 2, so it
    // doesn't repeat the first one's sequence over the same database.
    ++*settings.seed;
}

TestUser TestServer::makeUser(const Edit& change, const std::string& preset, std::string token) {
    TestUser made{"", token.empty() ? newGuid() : token};
    transact([&](server::Transaction& tx) {
        User& user = tx.addUser();
        server::applyPreset(tx, user, preset);
        server::linkIdentity(tx, {SNID::ANONYMOUS_DEVICE, made.token}, made.id = user.id);
    });
    edit(made.id, change ? change : [](User&) {});
    return made;
}

Peer::Dialer TestServer::dialer() {
    return [link = link](const server::Query& opening) { return std::make_unique<Link::DirectLine>(link, opening); };
}

Peer TestServer::peer(const TestUser& user) {
    Peer peer(dialer(), user.token);
    peer.logIn();
    return peer;
}

User TestServer::user(const std::string& id) {
    User found;
    // A copy: changes to it don't reach the store, for that there is edit.
    edit(id, [&](User& stored) { found = stored; });
    return found;
}

void TestServer::edit(const std::string& userId, const Edit& change) {
    transact([&](server::Transaction& tx) { change(tx.user(userId)); });
}

void TestServer::transact(const std::function<void(server::Transaction&)>& work) { core().transact(work); }

void TestServer::push(const std::string& userId, std::string topic, ApplicationMessage& message) {
    transact([&](server::Transaction& tx) { tx.send(userId, topic, message); });
}

const server::Catalogue& TestServer::catalogue() const { return link->core->catalogue(); }
server::Server& TestServer::core() { return *link->core; }
Instant TestServer::now() { return core().now(); }

void TestServer::run(double seconds) {
    const Instant end = link->now() + Duration::fromSeconds(seconds);
    while (link->now() < end) {
        // Goes no further than the core's next work: if that is due in 25 s, and then not for a
        // minute, run(60) takes steps of 25 s and 35 s. The client's queue is left to pump.
        const Duration step = std::min(end - link->now(), core().advance());
        link->timeRun += step;
        link->setTime(link->now() + step);
        for (Link::DirectLine* const line : link->directLines) line->acknowledgeBacklog();
    }
    link->advance();
}

void TestServer::jump(Duration time) {
    // One leap: work that falls due on the way is done afterwards, all at the new time. `timeRun`
    // stays as it was.
    link->setTime(link->now() + time);
    link->advance();
}

void TestServer::refuseNext(std::string command, std::string code, bool inResult) {
    link->toRefuse.insert({std::move(command), {std::move(code), inResult}});
}
// Only the client's sockets are counted, as peers don't pass onWayIn. A name not seen yet gives 0.
int TestServer::count(const std::string& command) const { return static_cast<int>(link->sent[command].size()); }
// What is queued already keeps its time.
void TestServer::delay(Duration time) { link->delay = time; }
// Sockets that were cut stay dead; the client has to open new ones.
void TestServer::mend() { link->isCut = false; }

void TestServer::cut(Cut how) {
    // Fails new dials and requests. Open sockets are cut one by one, and notice it after the
    // longest silence or at the next pump.
    link->isCut = true;
    for (const auto& weak : link->clientSockets) {
        if (const auto socket = weak.lock()) socket->cut(how == Cut::silent ? longestSilence : Duration());
    }
}
