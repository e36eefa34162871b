// Fetches the remote configuration before the login, and takes each later one that the server pushes.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/config/VantelServiceApi.h"

struct VantelTopic : GameServerTopic {
    explicit VantelTopic(ServerProxy& proxy) : GameServerTopic(proxy, "vantel") {}
};

class VantelService : public FeatureService, public VantelServiceApi {
public:
    VantelService();

    void publishVantelUpdatedEvent() override;
    std::optional<VantelConfigs> getCachedFilteredConfigs() const override { return configs; }
    Promise<VantelConfigs> getFilteredConfigs() override;
    Promise<> fetchConfigsPreAuthenticated() override;

private:
    void replaceConfigs(VantelConfigs given);

    std::optional<VantelConfigs> configs;
    Promise<> arrived;
    std::optional<Promise<>> fetch;
};
