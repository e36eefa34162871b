// Fetches "conf.json" for this very build from the storage, before anything else starts. It needs no other service.
#pragma once
#include "engine/async/Task.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/RuntimeConfigServiceApi.h"

struct RuntimeConfigSetupData {
    std::string gameServerURL;         // the built-in one, for when the file doesn't come or names none
    std::string runtimeConfigUrlBase;  // without a closing slash
    std::string bundleName = ClientVersion::bundleName;
    std::string generatedVersionString = ClientVersion::forPaths();
    int buildNumber = ClientVersion::buildNumber;
};

class RuntimeConfigService : public Owner, public RuntimeConfigServiceApi, public ServiceLocator::IDestroy {
public:
    explicit RuntimeConfigService(RuntimeConfigSetupData setupData) : setupData(std::move(setupData)) {}
    // Looks for the server anew: another game's local one may have ended meanwhile. Null while it doesn't answer.
    static Task<std::shared_ptr<RuntimeConfigService>> findServer();

    Config getCachedRuntimeConfig() const override { return cachedConfig; }
    bool isInMaintenanceMode() const override { return cachedConfig && cachedConfig->inMaintenanceMode; }
    Promise<Config> fetchRuntimeConfig() override;
    void destroy() override { endLife(); }

private:
    Task<Config> load();
    Task<Config> loadWithRetries();
    Task<Config> requestRuntimeConfig();

    const RuntimeConfigSetupData setupData;
    Config cachedConfig;
    std::optional<Promise<Config>> lastLoad;
};
