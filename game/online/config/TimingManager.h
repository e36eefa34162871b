// The stopwatch of the load, from the boot scene to the first screen. It is paused while the game waits for the player.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/net/ClientCommand.h"

struct SplitResult {
    static void describe(TypeDescription<SplitResult>& type);
    std::string what;
    std::int64_t miliseconds = 0;  // since the start
    std::int64_t split = 0;        // since the split before
};

struct TimingResults {
    static void describe(TypeDescription<TimingResults>& type);
    std::string device, os;
    std::vector<SplitResult> results = {};
};

struct ClientTimingInfoParams {
    static void describe(TypeDescription<ClientTimingInfoParams>& type);
    TimingResults results;
};
struct ClientTimingInfoCommand : ClientCommand<ClientTimingInfoParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

class TimingManager {
public:
    static void reset();
    // After `stop` these do nothing.
    static void split(const std::string& name);
    static void pause();
    static void resume();
    static std::optional<TimingResults> stop(const std::string& name);
    static void dump();  // stops, and sends the last measurement to the server, once
};
