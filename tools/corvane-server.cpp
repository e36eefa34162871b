// The game's server as a program of its own, for games on this machine or, with --listen, on a network that one trusts.
#include <arpa/inet.h>
#include <cstdio>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/resource.h>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/app/GameTypes.h"
#include "server/LocalServer.h"

namespace {

const std::string help =
    std::string(
        "./serve [OPTIONS]\n"
        "      --port N           else that of the last time, or any\n"
        "      --listen ADDRESS   0.0.0.0 serves the whole network, in plain HTTP; else only this machine\n"
        "      --data FOLDER      else the folder that the game's own server uses\n") +
    server::ServerOptions::help;

int portOf(const std::string& text) {
    int port = 0;
    if (!parseNumber(text, port) || port < 0 || port > 65535) throw Exception("\"" + text + "\" is no port.");
    return port;
}

server::ServerOptions readOptions(int argc, char** argv) {
    server::ServerOptions options;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        const auto value = [&]() -> std::string {
            if (++i == argc) throw Exception(word + " needs a value.\n" + help);
            return argv[i];
        };
        if (word == "--port") {
            options.port = portOf(value());
        } else if (word == "--listen") {
            options.address = value();
        } else if (word == "--data") {
            options.dataFolder = value();
        } else if (!options.read(word, value)) {
            throw Exception("There is no option " + word + ".\n" + help);
        }
    }
    return options;
}

// This machine's address in the first of its networks; the one for itself when it has none.
std::string addressInNetwork() {
    const auto isInNetwork = [](const ifaddrs& own) {
        return own.ifa_addr && own.ifa_addr->sa_family == AF_INET &&
               (own.ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
    };
    ifaddrs* all = nullptr;
    getifaddrs(&all);
    const ifaddrs* own = all;
    while (own && !isInNetwork(*own)) own = own->ifa_next;
    const std::string address =
        own ? inet_ntoa(reinterpret_cast<const sockaddr_in*>(own->ifa_addr)->sin_addr) : "127.0.0.1";
    freeifaddrs(all);
    return address;
}

// Every player takes a file handle, and the usual limit is meant for programs with few.
void allowManyPlayers() {
    rlimit handles{};
    getrlimit(RLIMIT_NOFILE, &handles);
    handles.rlim_cur = handles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &handles);
}

// Most answers take more than the C library keeps at hand: it would fetch their pages from the system each time anew.
void keepRoomForAnswers() {
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc > 1 && std::string_view(argv[1]) == "--help") return std::fputs(help.c_str(), stdout), 0;
    const server::ServerOptions options = readOptions(argc, argv);
    allowManyPlayers();
    keepRoomForAnswers();
    const LogSink console([](LogLevel, const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); });
    registerGameTypes();
    std::string url;
    const auto process = server::ServerProcess::tryToOpen(options, url);
    if (!process) throw Exception("Another server has this data folder; it serves " + url + ".");
    process->stopOnSignal();
    if (options.address == "0.0.0.0" || options.address == "::")
        url = "http://" + addressInNetwork() + url.substr(url.rfind(':'));
    std::printf("Serving %s\n", url.c_str());
    std::fflush(stdout);
    process->run();
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
