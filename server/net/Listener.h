// A port that speaks HTTP and WebSocket for a host. It closes whatever is broken, too large or too slow.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/net/Host.h"

namespace server {

class Listener {
public:
    // Port 0 takes any that is free. Throws when the port can't be had; callers are queued from here on.
    Listener(const std::string& address, int port);
    ~Listener();

    int port() const;
    struct Patience {
        Duration toAsk = Duration::fromSeconds(10);  // for a whole request
        Duration silence = Duration::fromSeconds(Host::longestSilence);
    };
    // Serves on the calling thread until `stop`.
    void run(Host& host, Patience patience);
    // From any thread, also before `run`.
    void stop();
    // Once the last WebSocket has closed. `onOthers` is called, on the serving thread, when that takes a while.
    void stopWhenAlone(std::function<void()> onOthers);
    // Interrupt and termination signals then count as `stop`.
    void stopOnSignal();

private:
    struct Loop;
    std::unique_ptr<Loop> loop;
};

}  // namespace server
