// WebSockets on Boost.Beast. One thread serves all connections; what it hears is posted to the main one.
#include "engine/net/Beast.h"
// Beast.h comes first: it sets switches for all that follows of Boost.
#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/async/MainQueue.h"
#include "engine/net/SocketClients.h"
#include "engine/net/Url.h"
#include "engine/net/WebSocket.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using Tcp = asio::ip::tcp;
using Error = beast::error_code;
using Tls = asio::ssl::stream<Tcp::socket>;

// The first limit covers looking up, connecting and both handshakes together, the second the
// messages still waiting and the farewell.
constexpr std::chrono::seconds longestOpening(15), longestClosing(1);

std::chrono::nanoseconds toChrono(Duration duration) { return std::chrono::nanoseconds(duration.nanoseconds()); }

// Looks names up, each on a thread of its own that nobody waits for: the system's call can't be stopped, and without a
// name server it takes half a minute. What is found reaches the network thread, if there still is one.
class LookUps {
public:
    using Found = Tcp::resolver::results_type;

    // The threads share the road and may outlive this object, so they reach the context through it
    // alone.
    explicit LookUps(asio::io_context& context) : road(std::make_shared<Road>()) { road->context = &context; }
    ~LookUps() {
        // Waits for a thread that is just posting; those that come later find no context and drop
        // their result.
        const std::lock_guard guard(road->lock);
        road->context = nullptr;
    }

    void start(std::string host, int port, std::function<void(Error, Found)> next) {
        std::thread([road = road, host = std::move(host), port = std::to_string(port), next = std::move(next)] {
            // Only lends the resolver an executor and never runs. The network's own context may be
            // gone by the time the system answers.
            asio::io_context unused;
            Error error;
            const Found found = Tcp::resolver(unused).resolve(host, port, error);
            // Held over both the question and the post, or the context could end between them.
            const std::lock_guard guard(road->lock);
            if (road->context) asio::post(*road->context, [=] { next(error, found); });
        }).detach();
    }

private:
    struct Road {
        std::mutex lock;
        asio::io_context* context;
    };
    const std::shared_ptr<Road> road;
};

// The main thread's side of a connection.
struct Listener {
    WebSocketCallbacks callbacks;
    // Belongs to the main thread like the callbacks. It follows the news from the network thread,
    // except that BeastSocket::close() clears it at once.
    bool isOpen = false;
};

// The network thread's side, without the kind of its stream.
class Connection {
public:
    virtual ~Connection() = default;
    virtual void open() = 0;
    virtual void send(std::string text) = 0;
    virtual void close() = 0;
};

// Goes from opening to open, closing and ended, though it may end from any of them. After open()
// each step starts the next from its completion handler, all on the network thread, and those
// handlers keep the object alive.
template<class Stream>
class ConnectionOver final : public Connection, public std::enable_shared_from_this<ConnectionOver<Stream>> {
public:
    // Security is empty for a plain socket and holds the TLS context for an encrypted one.
    template<class... Security>
    ConnectionOver(Url url, WebSocketRequest request, std::weak_ptr<Listener> listener, LookUps& lookUps,
                   asio::io_context& context, Security&... security)
        : url(std::move(url)),
          request(std::move(request)),
          listener(std::move(listener)),
          lookUps(lookUps),
          stream(context, security...),
          deadline(context),
          pingTimer(context) {}

    void open() override {
        // Set once for the whole opening and only lifted in opened(), so a server that is slow at
        // each step gets no extra time.
        expectWithin(longestOpening);
        // Only the network thread may hold the connection, as its sockets and timers end with it.
        lookUps.start(url.host, url.port, [weak = this->weak_from_this()](Error error, const LookUps::Found& found) {
            const auto self = weak.lock();
            // The time may have run out, or close() been called, while the name was looked up; a
            // late answer then changes nothing.
            if (self && self->state == State::opening) error ? self->failed(error) : self->connect(found);
        });
    }

    void send(std::string text) override {
        // Text that comes before the opening is done, or after close(), is dropped and not kept
        // for later.
        if (state != State::open) return;
        outbox.push_back(std::move(text));
        // A stream allows one write at a time. If others were waiting already, the handler of the
        // running write gets to this one.
        if (outbox.size() == 1) writeNext();
    }

    void close() override {
        // There is no one to say goodbye to yet, so the connection ends here without a closing
        // handshake.
        if (state == State::opening) return closed(WebSocket::normalClosure, "");
        if (state != State::open) return;
        state = State::closing;
        expectWithin(longestClosing);
        // With messages still waiting, the running chain of writes sends them first and then
        // closes by itself.
        if (outbox.empty()) writeNext();
    }

private:
    enum class State { opening, open, closing, ended };

    // The TCP socket at the bottom, with or without TLS above it.
    Tcp::socket& socket() { return beast::get_lowest_layer(stream); }

    // A completion handler that keeps the connection, and ends it after an error.
    template<class F>
    auto then(F next) {
        // Holding `self` is what lets the functions given here capture a plain `this`.
        return [self = this->shared_from_this(), next = std::move(next)](Error error, auto... results) mutable {
            // Closing the socket makes pending operations report errors. They are ignored here, so
            // that no second last call reaches the listener.
            if (self->state == State::ended) return;
            error ? self->failed(error) : next(std::move(results)...);
        };
    }

    void connect(const LookUps::Found& found) {
        // Tries the found addresses in turn until one accepts.
        asio::async_connect(socket(), found, then([this](Tcp::endpoint) { secure(); }));
    }

    void secure() {
        Error ignored;
        // Small messages leave at once instead of being gathered. Should this fail, they are only
        // slower.
        socket().set_option(Tcp::no_delay(true), ignored);
        if constexpr (std::is_same_v<Stream, Tls>) {
            Tls& tls = stream.next_layer();
            // Names the host during the handshake, as a server with several names picks its
            // certificate by it.
            SSL_set_tlsext_host_name(tls.native_handle(), url.host.c_str());
            // Both checks are needed: this one asks for a certificate from a known authority, the
            // next for one that was made out to this host.
            tls.set_verify_mode(asio::ssl::verify_peer);
            tls.set_verify_callback(asio::ssl::host_name_verification(url.host));
            tls.async_handshake(Tls::client, then([this] { shakeHands(); }));
        } else {
            shakeHands();
        }
    }

    void shakeHands() {
        // A longer message fails the read with message_too_big, which failed() reports as a
        // closing with its own code.
        stream.read_message_max(request.largestMessage);
        stream.auto_fragment(false);
        stream.set_option(packedMessages());
        stream.set_option(beast::websocket::stream_base::decorator([this](beast::websocket::request_type& opening) {
            for (const auto& [name, value] : request.headers) opening.set(name, value);
        }));
        // Called while a read is running. Pings, pongs and closing frames all prove that the line
        // is alive, but only pongs are passed on.
        stream.control_callback([this](beast::websocket::frame_type kind, auto) {
            heardSomething();
            if (kind != beast::websocket::frame_type::pong) return;
            tell([](Listener& main) {
                if (main.callbacks.onPong) main.callbacks.onPong();
            });
        });
        stream.async_handshake(url.authority(), url.target(), then([this] { opened(); }));
    }

    void opened() {
        // Must come before heardSomething(), which does nothing in any other state.
        state = State::open;
        // Lifts the limit on the opening. Without a silence timeout no other takes its place.
        deadline.cancel();
        // Posted before the first read is started, so that the news of the opening goes ahead of
        // any text.
        tell([](Listener& main) {
            main.isOpen = true;
            main.callbacks.onOpen();
        });
        heardSomething();
        schedulePing();
        readNext();
    }

    // Piece by piece, since a long message on a slow line is no silence.
    void readNext() {
        stream.async_read_some(asio::buffer(piece), then([this](std::size_t size) {
                                   heardSomething();
                                   // Only text is gathered; binary messages are read and dropped.
                                   // A text of 40000 bytes takes at least three pieces.
                                   if (stream.got_text()) message.append(piece.data(), size);
                                   if (stream.got_text() && stream.is_message_done()) deliverMessage();
                                   readNext();
                               }));
    }

    void deliverMessage() {
        // The exchange leaves an empty string for the next message.
        tell([text = std::exchange(message, {})](Listener& main) mutable { main.callbacks.onText(std::move(text)); });
    }

    void writeNext() {
        if (!outbox.empty()) {
            // The buffer only points at the text, which must therefore stay at the front until the
            // write is done. Adding to the end of a deque doesn't move it.
            stream.async_write(asio::buffer(outbox.front()), then([this](std::size_t) {
                                   outbox.pop_front();
                                   writeNext();
                               }));
        } else if (state == State::closing) {
            // The read still waiting may notice the end first. Either way leads to closed(), and
            // the state lets only the first one through.
            stream.async_close(beast::websocket::normal, then([this] { closed(WebSocket::normalClosure, ""); }));
        }
    }

    void schedulePing() {
        if (request.pingInterval == Duration::zero()) return;
        pingTimer.expires_after(toChrono(request.pingInterval));
        pingTimer.async_wait(then([this] {
            // The next ping is scheduled when this one has been written, so two are never under
            // way together.
            if (state == State::open) stream.async_ping({}, then([this] { schedulePing(); }));
        }));
    }

    void heardSomething() {
        // Not while closing, or a talkative server could stretch the time for the farewell.
        if (state == State::open && request.silenceTimeout > Duration::zero())
            expectWithin(toChrono(request.silenceTimeout));
    }

    void expectWithin(std::chrono::nanoseconds time) {
        // Setting a new time cancels the wait before it, whose handler then comes with an error.
        deadline.expires_after(time);
        deadline.async_wait([self = this->shared_from_this()](Error error) {
            // A handler that was already queued can't be cancelled and comes without an error. The
            // expiry, moved on by then, shows that it is out of date.
            const bool isDue = !error && self->deadline.expiry() <= std::chrono::steady_clock::now();
            if (isDue && self->state != State::ended) self->failed(asio::error::timed_out);
        });
    }

    void failed(Error error) {
        // Once we want to leave, a broken line or a timeout is as good as a goodbye.
        if (state == State::closing) return closed(WebSocket::normalClosure, "");
        if (error == beast::websocket::error::message_too_big) return closed(WebSocket::messageTooBig, error.message());
        // The other side closed in due form, so its own code and reason are passed on.
        if (error == beast::websocket::error::closed)
            return closed(stream.reason().code, stream.reason().reason.c_str());
        end([reason = error.message()](WebSocketCallbacks& callbacks) { callbacks.onError(reason); });
    }

    void closed(int code, std::string reason) {
        end([code, reason](WebSocketCallbacks& callbacks) { callbacks.onClosed(code, reason); });
    }

    void end(std::function<void(WebSocketCallbacks&)> lastCall) {
        // Set before the socket is closed, so that the handlers this wakes find the connection
        // ended and just let go of it.
        state = State::ended;
        Error ignored;
        deadline.cancel();
        pingTimer.cancel();
        socket().close(ignored);
        tell([lastCall = std::move(lastCall)](Listener& main) {
            // Before the last call, so that a callback which asks isOpen() gets the right answer.
            main.isOpen = false;
            lastCall(main.callbacks);
        });
    }

    void tell(std::function<void(Listener&)> news) {
        postToMain([listener = listener, news = std::move(news)] {
            // Looked up only on the main thread. If the socket object is gone by then, the news is
            // dropped and no callback runs.
            if (const auto main = listener.lock()) news(*main);
        });
    }

    const Url url;
    const WebSocketRequest request;
    const std::weak_ptr<Listener> listener;
    LookUps& lookUps;
    beast::websocket::stream<Stream> stream;
    asio::steady_timer deadline, pingTimer;
    State state = State::opening;
    std::array<char, 16384> piece;
    std::string message;
    std::deque<std::string> outbox;  // the first one is being written
};

// The network thread. Sockets keep it, as their connections belong to it.
struct Network {
    // The guard below keeps run() from returning, so without this the thread's destructor would
    // wait for ever to join it.
    ~Network() { context.stop(); }

    // Reading the system's certificates takes a while, and most games never need them.
    asio::ssl::context& security() {
        if (!tls) {
            Error ignored;  // without authorities every certificate is refused
            tls.emplace(asio::ssl::context::tls_client).set_default_verify_paths(ignored);
        }
        return *tls;
    }

    // Declared before the context and so destroyed after it: connections held by handlers in the
    // context may still use it.
    std::optional<asio::ssl::context> tls;
    asio::io_context context;
    LookUps lookUps{context};
    // Keeps run() going while there is no connection.
    asio::executor_work_guard<asio::io_context::executor_type> busy = asio::make_work_guard(context);
    // Last, as it starts at once and uses what stands above. It is also the first to be destroyed,
    // which joins it before the rest goes.
    std::jthread thread{[this] { context.run(); }};
};

class BeastSocket final : public WebSocket {
public:
    BeastSocket(std::shared_ptr<Network> given, WebSocketRequest request, WebSocketCallbacks callbacks)
        : network(std::move(given)), listener(new Listener{std::move(callbacks)}) {
        const std::optional<Url> url = Url::parse(request.url);
        if (!url) {
            // Posted like all other news: the caller doesn't have the socket yet while the
            // constructor runs.
            postToMain([weak = std::weak_ptr(listener), address = request.url] {
                if (const auto main = weak.lock()) main->callbacks.onError("Not an address: " + address);
            });
            // Without a connection, send() and close() have no effect.
            return;
        }
        if (url->isSecure()) {
            connection = std::make_shared<ConnectionOver<Tls>>(*url, std::move(request), listener, network->lookUps,
                                                               network->context, network->security());
        } else {
            connection = std::make_shared<ConnectionOver<Tcp::socket>>(*url, std::move(request), listener,
                                                                       network->lookUps, network->context);
        }
        // Built here, but opened on the network thread, where its timers and stream are used.
        onNetworkThread(&Connection::open);
    }
    ~BeastSocket() override { close(); }

    bool isOpen() const override { return listener->isOpen; }
    void send(std::string text) override {
        // One thread takes the posted work in order, so messages keep theirs and a later close()
        // comes after them.
        onNetworkThread([text = std::move(text)](Connection& own) mutable { own.send(std::move(text)); });
    }
    void close() override {
        // At once, without waiting for the network thread to get to it.
        listener->isOpen = false;
        onNetworkThread(&Connection::close);
    }

private:
    void onNetworkThread(std::function<void(Connection&)> work) {
        // The work holds the connection itself, so it can still run after this socket is
        // destroyed.
        if (connection) asio::post(network->context, [own = connection, work = std::move(work)] { work(*own); });
    }

    // Declared before the connection, so that the socket lets go of the connection first.
    const std::shared_ptr<Network> network;
    const std::shared_ptr<Listener> listener;
    std::shared_ptr<Connection> connection;
};

class BeastClient final : public WebSocketClient {
public:
    std::shared_ptr<WebSocket> open(WebSocketRequest request, WebSocketCallbacks callbacks) override {
        return std::make_shared<BeastSocket>(network, std::move(request), std::move(callbacks));
    }

private:
    // One thread for all sockets of this client, started together with it. Each socket shares it
    // and can outlast the client.
    const std::shared_ptr<Network> network = std::make_shared<Network>();
};

}  // namespace

std::shared_ptr<WebSocketClient> makeBeastClient() { return std::make_shared<BeastClient>(); }
