/*
 * Records what the client sends and plays back what the test has queued, with each callback made
 * at once, inside the call that causes it.
 */
#include "tests/support/ScriptedNetwork.h"

void ScriptedSocket::send(std::string text) {
    // Lost, not queued, before accept and after the end.
    if (open) sent.push_back(std::move(text));
}

void ScriptedSocket::accept() {
    // Set first, so that a client may send from within onOpen.
    open = true;
    callbacks.onOpen();
}

void ScriptedSocket::closeWith(int code) {
    open = false;
    callbacks.onClosed(code, "");
}

void ScriptedSocket::fail(std::string reason) {
    open = false;
    callbacks.onError(std::move(reason));
}

std::shared_ptr<ScriptedNetwork> ScriptedNetwork::install() {
    const auto network = std::make_shared<ScriptedNetwork>();
    setHttpClient(network);
    setWebSocketClient(network);
    return network;
}

void ScriptedNetwork::start(std::shared_ptr<HttpTransfer> transfer) {
    // Recorded even when no answer is left for it.
    requests.push_back(transfer->request);
    if (answers.empty()) return transfer->finish("No connection");
    const HttpResponse answer = std::move(answers.front());
    answers.pop_front();
    transfer->receiveHead(answer.status, answer.headers);
    transfer->receiveBody(answer.body);
    transfer->finish(answer.error);
}

std::shared_ptr<WebSocket> ScriptedNetwork::open(WebSocketRequest request, WebSocketCallbacks callbacks) {
    return sockets.emplace_back(std::make_shared<ScriptedSocket>(std::move(request), std::move(callbacks)));
}
