// A milestone of start-up: services, assets, texts and the platform's services are up. It does no work.
#pragma once
#include "engine/async/Routine.h"
#include "game/core/startup/ComponentSingleton.h"

class CoreSystemsManager : public ComponentSingleton<CoreSystemsManager> {
protected:
    void onWake() override;

private:
    Routine initialize() { co_return; }
};
