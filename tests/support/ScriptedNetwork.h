// The network in a test's hand: it sees every request and every frame, and answers as it likes, also with what no
// server would say. For the rest of the run it stands in for the real one.
#pragma once
#include <deque>

#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"

class ScriptedSocket : public WebSocket {
public:
    ScriptedSocket(WebSocketRequest request, WebSocketCallbacks callbacks)
        : request(std::move(request)), callbacks(std::move(callbacks)) {}

    bool isOpen() const override { return open; }
    void send(std::string text) override;
    void close() override { closeWith(normalClosure); }

    void accept();
    void receive(std::string text) { callbacks.onText(std::move(text)); }
    void closeWith(int code);
    void fail(std::string reason);

    const WebSocketRequest request;
    std::vector<std::string> sent;

private:
    const WebSocketCallbacks callbacks;
    bool open = false;
};

class ScriptedNetwork : public HttpClient, public WebSocketClient {
public:
    static std::shared_ptr<ScriptedNetwork> install();

    // Requests get these answers in turn; when there is none, they find no connection.
    void answerNext(int status, std::string body = "") {
        answers.push_back({.status = status, .body = std::move(body)});
    }
    std::deque<HttpResponse> answers;
    std::vector<HttpRequest> requests;
    std::vector<std::shared_ptr<ScriptedSocket>> sockets;

    void start(std::shared_ptr<HttpTransfer> transfer) override;
    std::shared_ptr<WebSocket> open(WebSocketRequest request, WebSocketCallbacks callbacks) override;
};
