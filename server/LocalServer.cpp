/*
 * Starts the game's server on a data folder, or finds the one that already runs there.
 * `LocalServer::url` asks `ServerProcess::tryToOpen`, which uses two lock files: one makes
 * starters wait for each other, the other marks the folder's owner. The owner builds its settings,
 * server and listener and then writes its address to a file, where later starters read it.
 * `LocalServer` runs an owned server on a thread and joins that thread when it is destroyed.
 */
#include "server/LocalServer.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <map>
#include <sys/file.h>
#include <unistd.h>

#include "engine/base/Exception.h"
#include "engine/data/Files.h"
#include "engine/data/Folders.h"
#include "engine/data/Secrets.h"
#include "engine/device/TextMessages.h"
#include "server/core/Server.h"
#include "server/core/ServerSettings.h"
#include "server/features/Features.h"
#include "server/net/Listener.h"

namespace server {

namespace {

namespace fs = std::filesystem;

// The number is read up to the first character that doesn't belong to it, and the rest must be
// exactly one of the units. So "1.5h" gives 5400 seconds, while "90" fails for its empty unit and
// "-5m" for its sign. The upper limit also turns away an infinite count.
Duration durationOf(const std::string& text) {
    static const std::map<std::string, double> secondsOf = {{"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
    char* unit = nullptr;
    const double count = std::strtod(text.c_str(), &unit);
    if (unit != text.c_str() && secondsOf.contains(unit) && count >= 0 && count * secondsOf.at(unit) < 1e9)
        return Duration::fromSeconds(count * secondsOf.at(unit));
    throw Exception("\"" + text + "\" is no duration; write it as 90s, 45m, 12h or 3d.");
}

std::string countryOf(const std::string& code) {
    const auto isCapital = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
    if (code.size() == 2 && std::ranges::all_of(code, isCapital)) return code;
    throw Exception("\"" + code + "\" is no country; write its code of two letters, such as DE or US.");
}

// The port of the last time keeps the addresses of pictures that clients have stored.
std::unique_ptr<Listener> listen(const ServerOptions& options, const std::string& lastUrl) {
    // A port that was asked for is binding: if it can't be had, the exception goes to the caller.
    // Falling back to another port is for the remembered one.
    if (options.port) return std::make_unique<Listener>(options.address, *options.port);
    try {
        return std::make_unique<Listener>(options.address, std::atoi(lastUrl.c_str() + (lastUrl.rfind(':') + 1)));
    } catch (const Exception&) {
        return std::make_unique<Listener>(options.address, 0);
    }
}

// The two wildcard addresses can be listened on but aren't a destination to put in a URL, so the
// loopback address stands for them. An IPv6 address needs brackets to keep its colons apart from
// the port's.
std::string hostOf(const std::string& address) {
    if (address == "0.0.0.0" || address == "::") return "127.0.0.1";
    return address.find(':') == std::string::npos ? address : "[" + address + "]";
}

}  // namespace

// `value` is called just for the words that take one, so a plain switch doesn't use up the word
// after it. A new option needs its own line and a place in the returned condition, or the caller
// is told that the word is unknown.
bool ServerOptions::read(std::string_view word, const std::function<std::string()>& value) {
    if (word == "--player") player = value();
    if (word == "--country") country = countryOf(value());
    if (word == "--later") later = durationOf(value());
    if (word == "--no-purchases") sellsForMoney = false;
    if (word == "--maintenance") maintenanceAfter = durationOf(value());
    if (word == "--for-developers") servesDevelopers = true;
    return word == "--player" || word == "--country" || word == "--later" || word == "--no-purchases" ||
           word == "--maintenance" || word == "--for-developers";
}

// The system lets go of it when the process ends, in whatever way.
class ServerProcess::FileLock {
public:
    // Close-on-exec matters for the lock: it belongs to the open file, so a program started from
    // here that inherited the descriptor would keep the lock after this process has ended.
    FileLock(const std::string& path, bool waits) : file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        if (file < 0) throw Exception("The server can't write " + path + ".");
        isHeld = flock(file, LOCK_EX | (waits ? 0 : LOCK_NB)) == 0;
    }
    ~FileLock() { close(file); }

    bool isHeld = false;

private:
    const int file;
};

std::unique_ptr<ServerProcess> ServerProcess::tryToOpen(const ServerOptions& options, std::string& url) {
    const std::string folder = options.dataFolder.empty() ? userDataFolder() + "/server" : options.dataFolder;
    std::error_code failure;  // the lock tells of it
    // `create_directories` returns true just when it has made the folder, so the permissions of an
    // existing one stay as they are.
    if (fs::create_directories(folder, failure)) fs::permissions(folder, fs::perms::owner_all);
    // Held until this function returns. Whoever starts meanwhile waits here and then reads an
    // address that is completely written.
    const FileLock starting(folder + "/starting.lock", true);  // until the address is written
    url = readFileIfPresent(folder + "/address").value_or("");
    std::unique_ptr<ServerProcess> process(new ServerProcess());
    // Doesn't wait: if another process holds it, `url` already has that one's address from the
    // file, and null tells the caller to use it.
    process->lock = std::make_unique<FileLock>(folder + "/running.lock", false);
    if (!process->lock->isHeld) return nullptr;

    ServerSettings settings = standardSettings();
    settings.databaseFile = fs::absolute(folder + "/server.db");
    settings.signingKey = keptSecret(folder + "/key");
    const bool isForThisMachine = options.address == ServerOptions().address;
    settings.sendCode = [isForThisMachine](const std::string& phoneNumber, const std::string& code) {
        std::printf("No SMS is sent. The code for %s is %s\n", phoneNumber.c_str(), code.c_str());
        std::fflush(stdout);
        if (!isForThisMachine) return;
        try {
            TextMessages::send(phoneNumber, code);
        } catch (const Exception&) {  // the line is enough
        }
    };
    settings.later = options.later;
    settings.sellsForMoney = options.sellsForMoney;
    settings.servesDevelopers = options.servesDevelopers;
    settings.preset = options.player;
    settings.country = options.country;
    settings.maintenanceAfter = options.maintenanceAfter;
    process->server = std::make_unique<Server>(settings, addAllFeatures);
    // `url` still holds the address of the last time here, and its port is tried first. The new
    // address can be put together only afterwards, when the listener knows its port.
    process->listener = listen(options, url);
    url = "http://" + hostOf(options.address) + ":" + std::to_string(process->listener->port());
    writeFile(folder + "/address", url);
    return process;
}

// Defined here because the header merely declares the classes that the pointers own. Members go in
// reverse order: the listener, the server and last the lock, so the folder stays taken until the
// server is gone.
ServerProcess::~ServerProcess() = default;
void ServerProcess::run() { listener->run(*server, {}); }
void ServerProcess::stopWhenAlone(std::function<void()> onOthers) { listener->stopWhenAlone(std::move(onOthers)); }
void ServerProcess::stopOnSignal() { listener->stopOnSignal(); }

// Without a process of its own there is no thread to wait for. Otherwise the thread must be joined
// before the members go, since it runs on `process`, and destroying a joinable thread ends the
// program.
LocalServer::~LocalServer() {
    if (!process) return;
    process->stopWhenAlone([] {
        std::puts("Another player is still playing on this game's server, which ends when he leaves.");
        std::fflush(stdout);
    });
    thread.join();
}

// As long as the server is another process's, each call tries again, so this game takes over the
// folder once that server has ended. From then on the address stays the same.
std::string LocalServer::url() {
    if (process) return ownUrl;
    process = ServerProcess::tryToOpen(options, ownUrl);
    if (process) thread = std::thread(&ServerProcess::run, process.get());
    return ownUrl;
}

}  // namespace server
