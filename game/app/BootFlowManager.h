// The first code of the client, in the boot scene: it fetches the runtime configuration for as long as that takes, and
// then hands over to the start-up manager.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/data/Instant.h"
#include "engine/scene/Component.h"

class RuntimeConfigService;

class BootFlowManager : public Component {
public:
    static void describe(TypeDescription<BootFlowManager>& type);

    Event<> onNoWifi, onFoundWifi;  // the first only when the configuration is long in coming
    const std::shared_ptr<RuntimeConfigService>& runtimeConfigService() const { return configService; }

protected:
    void onWake() override;
    void onFrame() override;
    void onPause(bool paused) override;
    void onDestroy() override;

private:
    Task<> boot();
    void armDeadline();

    std::shared_ptr<RuntimeConfigService> configService;
    std::optional<Instant> noWifiTriggerTime;
};
