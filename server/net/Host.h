// What the network asks of the server that it carries. All calls come from one thread, and none from inside another.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/data/Duration.h"

namespace server {

using Headers = std::map<std::string, std::string, std::less<>>;  // names in lower case

struct Query {
    std::string method = "GET";
    std::string target;  // path and query, as they came
    Headers headers = {};
    std::string body = "";
    std::string callerAddress = "";

    std::string_view path() const { return std::string_view(target).substr(0, target.find('?')); }
    std::string header(std::string_view name) const {
        const auto found = headers.find(name);
        return found == headers.end() ? "" : found->second;
    }
};

// The bytes of a reply: its own, or those of a file, which all who are sent it share.
struct Body {
    Body(std::string text = "") : bytes(std::make_shared<const std::string>(std::move(text))), ownSize(bytes->size()) {}
    Body(std::shared_ptr<const std::string> file, std::size_t begin = 0) : bytes(std::move(file)), begin(begin) {}

    std::string_view text() const { return std::string_view(*bytes).substr(begin); }

    std::shared_ptr<const std::string> bytes;
    std::size_t begin = 0;
    std::size_t ownSize = 0;  // none of a file's
};

struct Reply {
    int status = 200;
    std::string contentType = "text/plain";
    Body body = {};
    Headers headers = {};
    std::size_t broadcastRate = 0;  // bytes a second; with it the body is a `Broadcast`
};

// A body that comes again and again, as fast as it is played, after a first burst that fills the listener's buffer.
class Broadcast {
public:
    static constexpr double secondsAPiece = 0.25, secondsAhead = 4;

    explicit Broadcast(Reply reply)
        : programme(std::move(reply.body.bytes)),
          rate(static_cast<double>(reply.broadcastRate)),
          next(reply.body.begin) {}
    std::string nextPiece() {
        const double seconds = std::exchange(hasBegun, true) ? secondsAPiece : secondsAhead;
        std::string piece(static_cast<std::size_t>(rate * seconds), '\0');
        for (char& byte : piece) byte = (*programme)[next++ % programme->size()];
        return piece;
    }

private:
    std::shared_ptr<const std::string> programme;
    double rate;
    std::size_t next;
    bool hasBegun = false;
};

// The server's end of a WebSocket. Neither call comes back into the host before it returns.
class Socket {
public:
    virtual ~Socket() = default;
    virtual void send(std::string frame) = 0;
    // After what was sent before. `Host::closed` follows.
    virtual void close() = 0;
    virtual Duration silence() const = 0;  // since anything was heard from the other end
};

class Host {
public:
    static constexpr std::string_view socketPath = "/ws-api/";
    static constexpr std::size_t longestMessage = 8 << 20;  // bytes, also after inflating
    static constexpr std::size_t aLogin = 192 << 10;        // bytes; each brings more, but not twice as much
    static constexpr double longestSilence = 7.5;           // seconds; then a socket counts as cut

    virtual ~Host() = default;
    virtual Reply answer(const Query& query) = 0;
    virtual void opened(Socket& socket, const Query& opening) = 0;
    virtual void received(Socket& socket, std::string_view frame) = 0;
    virtual void closed(Socket& socket) = 0;
    // Does what has become due, and tells how long nothing more will.
    virtual Duration advance() = 0;
};

}  // namespace server
