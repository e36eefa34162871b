// A connection that carries texts both ways (ws and wss). Main thread only, its callbacks included.
#pragma once
#include <functional>
#include <memory>

#include "engine/data/Duration.h"
#include "engine/net/HttpHeaders.h"

struct WebSocketRequest {
    std::string url;
    HttpHeaders headers = {};
    Duration pingInterval = {};             // of the protocol's own pings; zero: none
    Duration silenceTimeout = {};           // when nothing at all comes for so long, the socket fails; zero: never
    std::size_t largestMessage = 16 << 20;  // a larger one closes the socket with `WebSocket::messageTooBig`
};

// `onClosed` or `onError` comes once, as the last. Binary messages are dropped.
struct WebSocketCallbacks {
    std::function<void()> onOpen;
    std::function<void(std::string text)> onText;
    std::function<void(int code, std::string reason)> onClosed;
    std::function<void(std::string reason)> onError;
    std::function<void()> onPong = {};  // the other side has answered one of the protocol's own pings
};

// Letting go of it closes the connection and ends the callbacks.
class WebSocket {
public:
    static constexpr int normalClosure = 1000, messageTooBig = 1009;

    virtual ~WebSocket() = default;
    virtual bool isOpen() const = 0;
    virtual void send(std::string text) = 0;  // dropped unless the socket is open
    virtual void close() = 0;                 // `onClosed` follows, also when the other side is silent
};

// Makes sockets: real ones, or in a test ones that lead straight to a server.
class WebSocketClient {
public:
    virtual ~WebSocketClient() = default;
    // Doesn't throw: whatever goes wrong reaches `onError`.
    virtual std::shared_ptr<WebSocket> open(WebSocketRequest request, WebSocketCallbacks callbacks) = 0;
};

std::shared_ptr<WebSocket> openWebSocket(WebSocketRequest request, WebSocketCallbacks callbacks);
// For the rest of this run; null goes back to the real network.
void setWebSocketClient(std::shared_ptr<WebSocketClient> client);
