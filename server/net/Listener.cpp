/*
 * Accepts TCP connections on one thread, reads HTTP requests from each, and either answers them
 * from the host or hands the socket over to a WebSocket. Each connection lives through the shared
 * pointer that its pending handlers hold: a handler that returns without starting a new operation
 * ends it and closes the socket. All share one `Serving`, which queues the HTTP callers, keeps the
 * timer for the host's next work and weighs the memory that connections hold. `run` must come
 * before anything is served, though the port queues callers from construction on.
 */
#include "server/net/Listener.h"

#include "engine/net/Beast.h"
// Beast.h comes first: it sets switches for all that follows of Boost.
#include <algorithm>
#include <boost/asio/signal_set.hpp>
#include <deque>
#include <optional>
#include <set>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Gzip.h"

namespace server {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using beast::error_code;
using Request = http::request<http::string_body>;
using namespace std::chrono_literals;

// A larger request body makes the parser fail, and `readOn` then lets the connection go.
constexpr std::size_t longestBody = 256 << 10;
// For one WebSocket: 16 MB, so two of the longest messages may wait.
constexpr std::size_t mostUnsentBytes = 2 * Host::longestMessage;
constexpr std::size_t largestKeptBuffer = 64 << 10;
constexpr std::size_t mostBytesOfAll = 64 << 20;  // that are yet to be sent or to become a message; see `excess`
constexpr auto timeToTakeReply = 5min;

using Clock = std::chrono::steady_clock;

std::chrono::nanoseconds lengthOf(Duration time) { return std::chrono::nanoseconds(time.nanoseconds()); }

std::string addressOf(const tcp::socket& socket) {
    error_code gone;
    return socket.remote_endpoint(gone).address().to_string();
}

// One connection, as far as it takes room.
class Guest {
public:
    using List = std::shared_ptr<std::set<Guest*>>;  // which may outlive the host

    // The parameter hides the member and is empty after the move, hence `this->all`.
    explicit Guest(List all) : all(std::move(all)) { this->all->insert(this); }
    Guest(const Guest&) = delete;
    // Handlers left in the io_context die with it, after `run` has returned and `Serving` is gone.
    // The list is still there then because each guest shares it, but a guest's destructor must not
    // touch `serving`.
    virtual ~Guest() { all->erase(this); }

    // Bytes that it holds beyond what an honest player's connection does.
    virtual std::size_t excess() const = 0;
    // Who burdens most has to go first.
    virtual double burden() const { return static_cast<double>(excess()); }
    // The log line comes first, since after `drop` the address and the excess are both gone.
    void throwOut() {
        logInfo("The server drops " + address() + ", who makes it hold " + std::to_string(excess() >> 10) + " KB");
        drop();
    }

private:
    virtual std::string address() const = 0;
    // Must bring `excess` down to 0, or `makeRoom` could pick the same guest again. It must not
    // call the host, because it can run inside `Socket::send`.
    virtual void drop() = 0;

    const List all;
};

// The host as all connections share it, with one timer set for what it has to do next.
class Serving {
public:
    Serving(asio::io_context& context, Host& host, Listener::Patience patience)
        : host(host), patience(patience), context(context), timer(context) {}

    // A new expiry cancels the pending wait, whose handler then gets an error and does nothing.
    void advance() {
        timer.expires_after(lengthOf(host.advance()));
        timer.async_wait([this](error_code replaced) {
            if (!replaced) advance();
        });
    }

    // Once for all that has come in at this moment.
    void advanceSoon() {
        // Ten messages in one burst post one `advance`. The flag is cleared before the call, so
        // whatever comes in later posts another.
        if (std::exchange(isAboutToAdvance, true)) return;
        asio::post(context, [this] {
            isAboutToAdvance = false;
            advance();
        });
    }

    // One caller at a time, and between two of them all who are connected are served: a crowd holds up only itself.
    void answerInTurn(std::function<void()> answer) {
        callers.push_back(std::move(answer));
        // The caller being answered stays at the front until he is done, so a size of 1 means that
        // nobody was waiting or being served.
        if (callers.size() == 1) answerNext();
    }

    void welcome() { ++players; }
    void takeLeave() {
        --players;
        stopIfAlone();
    }
    // Throws out the heaviest, while all together hold too much.
    void makeRoom() {
        // With 70 MB held and 10 MB of it the heaviest's, one guest goes and 60 MB remain. The
        // excess is subtracted before `throwOut`, which sets it to 0.
        std::size_t held = 0;
        for (const Guest* guest : *guests) held += guest->excess();
        while (held > mostBytesOfAll) {
            Guest& heaviest = **std::ranges::max_element(*guests, {}, &Guest::burden);
            held -= heaviest.excess();
            heaviest.throwOut();
        }
    }
    void stopWhenAlone() {
        stopsWhenAlone = true;
        stopIfAlone();
    }

    Host& host;
    const Listener::Patience patience;
    const Guest::List guests = std::make_shared<std::set<Guest*>>();

private:
    void answerNext() {
        // Posting puts the next answer behind the handlers that are already due.
        asio::post(context, [this] {
            callers.front()();
            callers.pop_front();
            if (!callers.empty()) answerNext();
        });
    }
    void stopIfAlone() {
        if (stopsWhenAlone && players == 0) context.stop();
    }

    asio::io_context& context;
    asio::steady_timer timer;
    std::deque<std::function<void()>> callers;
    bool isAboutToAdvance = false, stopsWhenAlone = false;
    // Goes up after a successful handshake and down once in `take`; a failed handshake changes
    // neither this nor the host.
    int players = 0;  // open WebSockets
};

// Moves the body out, so the request has none afterwards, while its headers stay usable.
Query queryOf(Request& request) {
    Query query{std::string(request.method_string()), std::string(request.target())};
    for (const auto& field : request) {
        std::string name(field.name_string());
        for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        // Of a header that comes twice the first value is kept, since `emplace` doesn't overwrite.
        query.headers.emplace(std::move(name), field.value());
    }
    query.body = std::move(request.body());
    return query;
}

// Pictures, sounds and bundles are packed already, and what fits into one packet comes no sooner.
bool isWorthPacking(const Reply& reply) {
    return reply.contentType == "application/json" && reply.body.text().size() > 1400;
}

// The host may use the reference it gets in `opened` until `closed` returns; the pending read
// keeps the object alive for that long.
class WebSocket final : public Socket, public Guest, public std::enable_shared_from_this<WebSocket> {
public:
    WebSocket(tcp::socket socket, Serving& serving)
        : Guest(serving.guests), stream(std::move(socket)), serving(serving) {}

    void accept(Request request) {
        const auto [toAsk, silence] = serving.patience;
        // The first limit holds for the opening and closing handshakes, the second for silence.
        // The last value turns on pings, so that a quiet but living client answers with pongs and
        // isn't cut.
        stream.set_option(websocket::stream_base::timeout{lengthOf(toAsk), lengthOf(silence), true});
        stream.read_message_max(Host::longestMessage);
        stream.auto_fragment(false);
        stream.set_option(packedMessages());
        // Pings and pongs count as being heard, though they never reach `take`.
        stream.control_callback([this](websocket::frame_type, beast::string_view) { lastHeard = Clock::now(); });
        stream.async_accept(request, [self = shared_from_this(), opening = queryOf(request)](error_code error) {
            if (error) return;
            self->serving.welcome();
            self->serving.host.opened(*self, opening);
            self->read();
        });
    }

    void send(std::string frame) override {
        if (isClosing) return;
        // A frame that breaks the limit is counted but never queued. `throwOut` only closes the
        // socket, so the host hears `closed` later from the failing read, not inside its own call.
        unsentBytes += frame.size();
        if (unsentBytes > mostUnsentBytes) return throwOut();
        if (!unsent.empty()) frame.shrink_to_fit();  // it may wait
        unsent.push_back(std::move(frame));
        // A size of 1 means that no write is under way; otherwise the handler in `write` goes on
        // with the queue.
        if (unsent.size() == 1) write();
        if (excess() > 0) serving.makeRoom();
    }

    void close() override {
        // With frames still queued, `write` says goodbye after the last one. A second call does
        // nothing.
        if (!std::exchange(isClosing, true) && unsent.empty()) sayGoodbye();
    }

    Duration silence() const override {
        return Duration::fromSeconds(std::chrono::duration<double>(Clock::now() - lastHeard).count());
    }

    // With 1 MB unsent and a 100 KB buffer it is 640 + 36 = 676 KB, as 384 KB and 64 KB are free.
    // A closed socket counts nothing, since its memory goes with its last handlers.
    std::size_t excess() const override {
        const auto beyond = [](std::size_t bytes, std::size_t usual) { return bytes > usual ? bytes - usual : 0; };
        if (!isOpen()) return 0;
        return beyond(unsentBytes, 2 * Host::aLogin) + beyond(buffer.capacity(), largestKeptBuffer);
    }

private:
    std::string address() const override { return addressOf(stream.next_layer()); }
    // The waiting read fails, and tells the host.
    void drop() override {
        isClosing = true;
        error_code ignored;
        stream.next_layer().close(ignored);
        if (unsent.size() > 1) unsent.resize(1);  // which is being written
        unsentBytes = 0;
    }

    // Piece by piece, since a message that never ends takes room too.
    void read() {
        // The 0 leaves the size of a piece to Beast. The old capacity is kept to call `makeRoom`
        // only when the buffer has grown.
        stream.async_read_some(buffer, 0,
                               [self = shared_from_this(), before = buffer.capacity()](error_code error, std::size_t) {
                                   self->take(error, self->buffer.capacity() > before);
                               });
    }

    void take(error_code error, bool takesMoreRoom) {
        // After a timeout the old time stays, so in `closed` the host can still see how long the
        // silence was.
        if (error != beast::error::timeout) lastHeard = Clock::now();
        // A binary message ends the connection just as an error does. `drop` comes before
        // `closed`, so that anything the host still sends is discarded, and `takeLeave` last, as
        // it may stop the whole loop.
        if (error || !isOpen() || !stream.got_text()) {
            drop();
            serving.host.closed(*this);
            serving.takeLeave();
        } else if (!stream.is_message_done()) {
            if (takesMoreRoom && excess() > 0) serving.makeRoom();
            return read();
        } else {
            // After `close` messages are read but not passed on; reading continues because only
            // here is the end reported. The host's view of the frame ends with `buffer.clear()`.
            if (!isClosing)
                serving.host.received(*this, {static_cast<const char*>(buffer.data().data()), buffer.size()});
            buffer.clear();
            if (buffer.capacity() > largestKeptBuffer) buffer.shrink_to_fit();
            read();
        }
        serving.advanceSoon();
    }

    // Not after `drop`, though what had come in may still unpack.
    bool isOpen() const { return stream.next_layer().is_open(); }

    void write() {
        stream.async_write(asio::buffer(unsent.front()), [self = shared_from_this()](error_code error, std::size_t) {
            // Checked before the subtraction: `drop` has set `unsentBytes` to 0, and subtracting
            // from that would wrap around.
            if (error || !self->isOpen()) return self->drop();
            self->unsentBytes -= self->unsent.front().size();
            self->unsent.pop_front();
            if (!self->unsent.empty()) return self->write();
            if (self->isClosing) self->sayGoodbye();
        });
    }

    // Whether or not the other end replies, `drop` then closes the socket.
    void sayGoodbye() {
        stream.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) { self->drop(); });
    }

    websocket::stream<tcp::socket> stream;
    Serving& serving;
    beast::flat_buffer buffer;
    // A deque, because adding at the back leaves the front string in place while it is being
    // written.
    std::deque<std::string> unsent;
    std::size_t unsentBytes = 0;
    Clock::time_point lastHeard = Clock::now();
    bool isClosing = false;
};

// One HTTP connection for any number of requests in a row: `read`, `take`, `answer`, `write`, and
// `read` again if it is kept alive.
class Caller final : public Guest, public std::enable_shared_from_this<Caller> {
public:
    Caller(tcp::socket socket, Serving& serving) : Guest(serving.guests), stream(std::move(socket)), serving(serving) {}

    void read() {
        // A parser takes one message only. `buffer` is kept, since it may hold the start of the
        // next request.
        parser.emplace();
        parser->body_limit(longestBody);
        parser->eager(true);
        // Set once for the whole request and not renewed in `readOn`, so sending slowly gains no
        // time.
        stream.expires_after(lengthOf(serving.patience.toAsk));
        since = Clock::now();
        readOn();
    }

    // A file's bytes are shared and don't count. The parser is there whenever the socket is open,
    // because `read` follows construction at once.
    std::size_t excess() const override {
        if (!stream.socket().is_open()) return 0;
        return buffer.capacity() + parser->get().body().capacity() + body.ownSize + piece.capacity();
    }
    // Who reads holds his reply for a moment only, also on a slow line.
    double burden() const override {
        // 2 MB held for 30 seconds weigh about 60 million, more than a WebSocket with 16 MB. The
        // 10 ms keep a new caller's burden above 0.
        const std::chrono::duration<double> seconds = Clock::now() - since + 10ms;
        return static_cast<double>(excess()) * seconds.count();
    }

private:
    std::string address() const override { return addressOf(stream.socket()); }
    void drop() override { stream.close(); }

    // Piece by piece, as a WebSocket's.
    void readOn() {
        http::async_read_some(stream, buffer, *parser,
                              [self = shared_from_this(), before = excess()](error_code error, std::size_t) {
                                  if (error) return;
                                  if (self->parser->is_done()) return self->take();
                                  if (self->excess() > before) self->serving.makeRoom();
                                  self->readOn();
                              });
    }

    void take() {
        // An upgrade asked for at another path is answered like a plain request.
        if (!websocket::is_upgrade(parser->get()) || parser->get().target() != Host::socketPath)
            return serving.answerInTurn([self = shared_from_this()] { self->answer(self->parser->release()); });
        // From here the WebSocket's own timeouts apply, and this caller ends with the handler.
        stream.expires_never();
        std::make_shared<WebSocket>(stream.release_socket(), serving)->accept(parser->release());
    }

    // Or was thrown out, while he waited.
    bool hasLeft() {
        char next = 0;
        // Peeking leaves the byte for the next read. A result of 0 means that the other end has
        // closed; -1, with nothing there yet, counts as present.
        return !stream.socket().is_open() ||
               recv(stream.socket().native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0;
    }

    void answer(Request request) {
        if (hasLeft()) return;
        Query query = queryOf(request);
        query.callerAddress = address();
        Reply reply = serving.host.answer(query);
        serving.advanceSoon();
        // A fresh response, so no header of the previous one stays.
        response = {static_cast<http::status>(reply.status), request.version()};
        response.set(http::field::content_type, reply.contentType);
        for (const auto& [name, value] : reply.headers) response.set(name, value);
        if (reply.broadcastRate && request.method() != http::verb::head) return beginBroadcast(std::move(reply));
        if (request[http::field::accept_encoding].find("gzip") != std::string_view::npos && isWorthPacking(reply)) {
            response.set(http::field::content_encoding, "gzip");
            reply.body = std::string(textOf(gzip(reply.body.text())));
        }
        response.keep_alive(request.keep_alive());
        // Taken after packing, and from `reply`, so that a HEAD request learns the length while
        // `body` stays empty.
        response.content_length(reply.body.text().size());
        if (request.method() != http::verb::head) body = std::move(reply.body);
        write();
    }

    void write() {
        // The response only points into `body`, which must therefore stay until the handler clears
        // it.
        response.body() = {body.text().data(), body.text().size()};
        since = Clock::now();
        stream.expires_after(timeToTakeReply);
        http::async_write(stream, response, [self = shared_from_this()](error_code error, std::size_t) {
            const bool goesOn = !error && self->response.keep_alive();
            self->body = {};
            if (goesOn) self->read();
        });
        // May drop this very caller; the write then fails and its handler ends the connection.
        serving.makeRoom();
    }

    // It has no length, and lasts until the listener hangs up.
    void beginBroadcast(Reply reply) {
        broadcast.emplace(std::move(reply));
        response.keep_alive(false);
        // The beat starts now; later pieces are timed from here.
        pace.expires_after({});
        stream.expires_after(timeToTakeReply);
        http::async_write(stream, response, [self = shared_from_this()](error_code error, std::size_t) {
            if (!error) self->writePiece();
        });
    }

    void writePiece() {
        // At 16,000 bytes a second the first piece has 64,000 bytes and each later one 4,000. It
        // is a member because the write reads from it until it is done.
        piece = broadcast->nextPiece();
        stream.expires_after(timeToTakeReply);
        asio::async_write(stream, asio::buffer(piece), [self = shared_from_this()](error_code error, std::size_t) {
            if (error) return;
            // Counted from the last due time, not from now, so delays don't add up: after a slow
            // write the next piece goes out at once.
            self->pace.expires_at(self->pace.expiry() + lengthOf(Duration::fromSeconds(Broadcast::secondsAPiece)));
            self->pace.async_wait([self](error_code stopped) {
                if (!stopped) self->writePiece();
            });
        });
    }

    beast::tcp_stream stream;
    Serving& serving;
    Clock::time_point since;  // it has held what it holds
    // Takes its executor from `stream`, so it must be declared after it.
    asio::steady_timer pace{stream.get_executor()};
    std::optional<Broadcast> broadcast;
    std::string piece;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    Body body;  // of the response
    http::response<http::span_body<const char>> response;
};

}  // namespace

struct Listener::Loop {
    void accept(Serving& serving) {
        acceptor.async_accept([this, &serving](error_code error, tcp::socket socket) {
            if (error) return acceptLater(serving);
            // A failure here is ignored; the first read will meet it again.
            socket.set_option(tcp::no_delay(true), error);
            std::make_shared<Caller>(std::move(socket), serving)->read();
            accept(serving);
        });
    }

    // Out of file handles, most likely: silent callers give theirs back soon.
    void acceptLater(Serving& serving) {
        pause.expires_after(100ms);
        pause.async_wait([this, &serving](error_code) { accept(serving); });
    }

    // Declared first, so it outlives the acceptor and timers that use it. The 1 says that one
    // thread runs it; others may still post and stop.
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    asio::steady_timer pause{context}, farewell{context};
    std::optional<asio::signal_set> signals;
    Serving* serving = nullptr;  // while it runs
};

Listener::Listener(const std::string& address, int port) : loop(std::make_unique<Loop>()) {
    try {
        const tcp::endpoint place(asio::ip::make_address(address), static_cast<unsigned short>(port));
        loop->acceptor = tcp::acceptor(loop->context, place);
        fcntl(loop->acceptor.native_handle(), F_SETFD, FD_CLOEXEC);  // a browser that the game opens must not keep it
    } catch (const boost::system::system_error& failure) {
        throw Exception("Can't listen on " + address + ", port " + std::to_string(port) + ": " +
                        failure.code().message() + ".");
    }
}

// Here, where `Loop` is complete, as the `unique_ptr` needs.
Listener::~Listener() = default;

// Asks the socket, so a port chosen by the system is told as well.
int Listener::port() const { return loop->acceptor.local_endpoint().port(); }

void Listener::run(Host& host, Patience patience) {
    Serving serving(loop->context, host, patience);
    loop->serving = &serving;
    serving.advance();
    loop->accept(serving);
    loop->context.run();
}

// A stopped context stays stopped, so a `run` that comes later returns at once.
void Listener::stop() { loop->context.stop(); }

void Listener::stopWhenAlone(std::function<void()> onOthers) {
    // Posted handlers run only inside `run`, when `loop->serving` is set. If the last WebSocket
    // closes within the second, the loop stops and `onOthers` isn't called.
    asio::post(loop->context, [this, onOthers = std::move(onOthers)] {
        loop->farewell.expires_after(1s);  // those who leave now are still heard
        loop->farewell.async_wait([onOthers](error_code) { onOthers(); });
        loop->serving->stopWhenAlone();
    });
}

void Listener::stopOnSignal() {
    loop->signals.emplace(loop->context, SIGINT, SIGTERM);
    loop->signals->async_wait([this](error_code, int) { stop(); });
}

}  // namespace server
