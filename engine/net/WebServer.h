// For developers' tools: answers every HTTP request below one address with the text that a function gives.
#pragma once
#include <functional>
#include <memory>
#include <string>

class WebServer {
public:
    // Gets the request's path and query, on several threads at once. When it throws, the answer is empty.
    using Responder = std::function<std::string(const std::string& target)>;

    // Listens at once. A prefix looks like http://127.0.0.1:8080/; port 0 takes a free one.
    WebServer(const std::string& prefix, Responder responder);
    ~WebServer();

    std::string prefix() const;  // with the port that it has got
    void Run();                  // in the background
    void Stop();                 // from any thread

private:
    struct Listener;
    const std::unique_ptr<Listener> listener;
};
