// Which game server to use, and whether the game is closed for maintenance.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/config/RuntimeConfig.h"

class ConfigFetchException : public Exception {
public:
    ConfigFetchException(std::string message, bool retry, bool fatal)
        : Exception(std::move(message)), retry(retry), fatal(fatal) {}

    const bool retry;  // the same request may succeed later
    const bool fatal;
};

class RuntimeConfigServiceApi {
public:
    using Config = std::shared_ptr<const RuntimeConfig>;
    virtual ~RuntimeConfigServiceApi() = default;

    // None until the first fetch has settled; after a failed one, the built-in server's.
    virtual Config getCachedRuntimeConfig() const = 0;
    virtual bool isInMaintenanceMode() const = 0;
    // Rejects with a `ConfigFetchException` where that is fatal, else with a `NonFatalException`.
    virtual Promise<Config> fetchRuntimeConfig() = 0;
};
