// The program corvane-server over real sockets: how soon it is ready, and how it answers 200 clients who each write
// once a second.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <csignal>
#include <fstream>
#include <thread>
#include <unistd.h>

#include "engine/base/Random.h"
#include "engine/data/Guid.h"
#include "game/app/GameTypes.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/models/ClientSettings.h"
#include "tests/support/Peer.h"
#include "tests/support/RealServer.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

// Two benchmarks share one pattern: a scratch folder, a ServerProgram started on it, and requests
// to its port. The first times a start up to one fetch. The second logs in its clients one after
// another, then gives each a thread that runs writeEverySecond; their times are merged and sorted,
// while the server's own processor time and memory come from /proc by its pid.
constexpr int clients = 200, commandsEach = 30;

double millisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// Looks for the label word by word and takes the number behind it, which is in kB: 51200 gives 50.
// A process that is gone gives 0, so ask while it runs.
double peakMegabytes(pid_t pid) {
    std::ifstream status("/proc/" + std::to_string(pid) + "/status");
    std::string word;
    while (status >> word && word != "VmHWM:") {
    }
    double kilobytes = 0;
    status >> kilobytes;
    return kilobytes / 1024;
}

// Skips 13 fields to reach the user and system time, both in clock ticks: at 100 ticks a second,
// 250 and 50 make 3 seconds. A program name with a space in it would shift the count.
double processorSeconds(pid_t pid) {
    std::ifstream file("/proc/" + std::to_string(pid) + "/stat");
    std::string word;
    for (int field = 1; field < 14; ++field) file >> word;
    double inProgram = 0, inSystem = 0;
    file >> inProgram >> inSystem;
    return (inProgram + inSystem) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

void untilFirstAnswer(benchmark::State& state) {
    for (auto _ : state) {
        const ScratchFolder folder;
        const auto start = Clock::now();
        const ServerProgram program({"--data", folder.path});
        fetch(program.port(), "GET /api/boot/config");
        // Google Benchmark wants seconds here. The end of the program and its folder comes later
        // and isn't counted.
        state.SetIterationTime(millisecondsSince(start) / 1000);
    }
}
BENCHMARK(untilFirstAnswer)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

std::vector<double> writeEverySecond(Peer& peer, Clock::time_point first) {
    std::vector<double> times;
    ClientSettings settings;
    for (int count = 0; count < commandsEach; ++count) {
        // Due times are counted from the first, so a slow answer doesn't delay the rest of the
        // plan; after one of over a second the next command goes out at once.
        std::this_thread::sleep_until(first + count * 1s);
        settings.newFriendsHash = count + 1;
        const auto start = Clock::now();
        peer.run<UpdateClientSettingsCommand>({settings});
        times.push_back(millisecondsSince(start));
    }
    return times;
}

void writingClients(benchmark::State& state) {
    registerGameTypes();
    for (auto _ : state) {
        const ScratchFolder folder;
        const ServerProgram program({"--data", folder.path, "--player", "veteran"});
        std::vector<Peer> peers;
        for (int client = 0; client < clients; ++client) {
            // The reference holds until the next emplace_back, which may move the peers.
            Peer& peer = peers.emplace_back(dialPort(program.port()), newGuid());
            peer.logIn();
            peer.run<GetBuildVersionsCommand>();  // reads and acknowledges the login's topics, as a client does at once
            if (client % 10 == 0)
                for (Peer& earlier : peers) earlier.received();  // and answers pings, or it would count as cut
        }
        // Taken after the logins, so that their cost stays out of the figure per command.
        const double before = processorSeconds(program.pid);

        // Has its full size before the threads start: each writes its own element, and none needs
        // a lock.
        std::vector<std::vector<double>> timesOf(clients);
        {
            Random random(1);
            // Joined at the end of this block, before timesOf is read.
            std::vector<std::jthread> threads;
            for (int client = 0; client < clients; ++client) {
                const auto first = Clock::now() + random.range(0, 1'000'000) * 1us;
                threads.emplace_back([&, client, first] { timesOf[client] = writeEverySecond(peers[client], first); });
            }
        }
        std::vector<double> times;
        for (const auto& own : timesOf) times.insert(times.end(), own.begin(), own.end());
        // The percentiles are places in the sorted list: of 6000 times, index 3000 is the median
        // and 5940 the 99%.
        std::ranges::sort(times);
        const double spent = processorSeconds(program.pid) - before;
        state.counters = {{"processor_ms_a_command", 1000 * spent / static_cast<double>(times.size())},
                          {"median_ms", times[times.size() / 2]},
                          {"99%_ms", times[times.size() * 99 / 100]},
                          {"worst_ms", times.back()},
                          {"peak_MB", peakMegabytes(program.pid)}};
    }
}
BENCHMARK(writingClients)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
