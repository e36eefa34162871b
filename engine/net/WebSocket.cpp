/*
 * Opens web sockets through the client of this run: the one that was set, or else the real
 * network's, made at the first use.
 */
#include "engine/net/WebSocket.h"

#include "engine/base/PerRun.h"
#include "engine/net/SocketClients.h"

namespace {
PerRun<std::shared_ptr<WebSocketClient>> client;
}

std::shared_ptr<WebSocket> openWebSocket(WebSocketRequest request, WebSocketCallbacks callbacks) {
    if (!*client) *client = makeBeastClient();
    return (*client)->open(std::move(request), std::move(callbacks));
}

void setWebSocketClient(std::shared_ptr<WebSocketClient> given) { *client = std::move(given); }
