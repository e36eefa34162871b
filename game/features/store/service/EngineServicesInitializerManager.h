// Starts the online services that the platform's store needs. Loading never waits for them.
#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "game/core/startup/ComponentSingleton.h"

class EngineServicesInitializerManager : public ComponentSingleton<EngineServicesInitializerManager> {
public:
    // Once for all callers. It gives whether they work, and never rejects.
    Promise<bool> initEngineServices(const std::string& environment);
    bool initializedSuccessfully() const {
        return initialization && initialization->state() == PromiseState::resolved && initialization->value();
    }

private:
    std::optional<Promise<bool>> initialization;
};
