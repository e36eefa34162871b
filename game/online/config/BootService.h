// Asks the game server for the boot configuration and keeps the answer.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/config/BootServiceApi.h"
#include "game/online/net/RequestServiceApi.h"

// Sends the request on the first call and stores its promise rather than its value, so callers who
// come before the answer share it.
class BootService : public FeatureService, public BootServiceApi {
public:
    Promise<BootConfig> getBootConfig() override {
        if (!bootConfig) bootConfig = service<RequestServiceApi>().sendRequest(BootConfigRequest());
        return *bootConfig;
    }
    const BootConfig* getCachedBootConfig() const override {
        // Only a resolved promise has a value; while it is pending or after a failure, callers get
        // null.
        return bootConfig && bootConfig->state() == PromiseState::resolved ? &bootConfig->value() : nullptr;
    }

private:
    std::optional<Promise<BootConfig>> bootConfig;
};
