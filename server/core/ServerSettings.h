// What is given to a server.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/data/Instant.h"

namespace server {

struct ServerSettings {
    std::string contentFolder;      // content/server
    std::string bundleFolder = "";  // packed downloads and their manifest.json, if there are any
    std::string databaseFile = "";  // empty: in memory
    std::function<Instant()> clock = Instant::fromDeviceClock;
    Duration later = {};  // the server's time is so much ahead of the clock
    std::optional<std::uint64_t> seed = {};
    std::string preset = "new";  // of players.json: what new users start with
};

// With the content of the game and the bundles of this build.
ServerSettings standardSettings();

}  // namespace server
