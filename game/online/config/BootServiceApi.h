// The boot configuration, for the sign-in and the loading screen.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/config/BootConfig.h"

class BootServiceApi {
public:
    virtual ~BootServiceApi() = default;
    // Asked for once until the next reload, also when that fails.
    virtual Promise<BootConfig> getBootConfig() = 0;
    virtual const BootConfig* getCachedBootConfig() const = 0;  // none until it has come
};
