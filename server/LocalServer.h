// The server on a real port, with a data folder of its own: for the game, and for the program corvane-server.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "engine/data/Duration.h"

namespace server {

class Listener;
class Server;

struct ServerOptions {
    std::string dataFolder = "";  // empty: "server" beside the player's profiles
    std::string address = "127.0.0.1";
    std::optional<int> port = {};  // none: that of the last time, else any
    std::string player = "new";    // the preset of new users
    std::string country = "CA";    // of all players
    Duration later = {};
    bool sellsForMoney = true;
    bool servesDevelopers = false;
    std::optional<Duration> maintenanceAfter = {};

    // Takes the options of `help`, with the value that follows; false for other words.
    bool read(std::string_view word, const std::function<std::string()>& value);
    static constexpr const char* help =
        "      --player PRESET    new players start as beginner (past the tutorial) or veteran (everything open)\n"
        "      --country CODE     where all players are, which decides on their privacy: DE, US; CA has no special "
        "rules\n"
        "      --later DURATION   the server's clock is so much ahead: 90s, 45m, 12h, 3d\n"
        "      --no-purchases     the server takes no receipts, and its web store is closed\n"
        "      --maintenance DURATION\n"
        "                         maintenance begins after so long: 0s, 10m; who is in a match plays it to its end\n"
        "      --for-developers   players may set their own balances, ranks and rewards, by the commands of the debug "
        "service\n";
};

// Holds the data folder's lock as long as it lives.
class ServerProcess {
public:
    // Null if another server has the folder. `url` is then that one's address, else its own.
    static std::unique_ptr<ServerProcess> tryToOpen(const ServerOptions& options, std::string& url);
    ~ServerProcess();

    void run();                                          // on the calling thread, until it is stopped
    void stopWhenAlone(std::function<void()> onOthers);  // from any thread; see `Listener`
    void stopOnSignal();

private:
    class FileLock;
    ServerProcess() = default;

    std::unique_ptr<FileLock> lock;
    std::unique_ptr<Server> server;
    std::unique_ptr<Listener> listener;
};

// The game's `main` keeps one across all reloads. All types must be registered before its first use.
class LocalServer {
public:
    explicit LocalServer(ServerOptions options = {}) : options(std::move(options)) {}
    ~LocalServer();  // waits until no other game plays on it

    // To be asked at every reload: "http://127.0.0.1:PORT" of the server that has the data folder. If none has, one is
    // started here, on a thread of its own.
    std::string url();
    bool isRunningHere() const { return process != nullptr; }

private:
    const ServerOptions options;
    std::unique_ptr<ServerProcess> process;
    std::thread thread;
    std::string ownUrl;
};

}  // namespace server
