// The clients of the real network. Both check certificates against the system's authorities, and end what still runs
// when they are destroyed.
#pragma once
#include <memory>

class HttpClient;
class WebSocketClient;

std::shared_ptr<HttpClient> makeCurlClient();
std::shared_ptr<WebSocketClient> makeBeastClient();
