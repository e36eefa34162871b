// The remote configuration. Its readers subscribe to `VantelUpdatedEvent` and take the keys that they know.
#pragma once
#include "game/core/events/EventHubChannel.h"
#include "game/online/config/VantelConfig.h"

struct VantelUpdatedEvent : EventHubEvent {
    // An entry that is missing reads as false, empty and 0.
    const VantelConfig& operator[](const std::string& key) const;

    // The variants that are meant for one of these channels; the one variant, when there is just one.
    static std::vector<VantelConfig> getDataListForChannels(const VantelConfig& config,
                                                            const std::vector<std::string>& channels);
    static std::optional<VantelConfig> getDataForChannels(const VantelConfig& config,
                                                          const std::vector<std::string>& channels);

    VantelConfigs configs;
};

class VantelServiceApi {
public:
    virtual ~VantelServiceApi() = default;

    virtual void publishVantelUpdatedEvent() = 0;  // makes every reader look at its keys again
    virtual std::optional<VantelConfigs> getCachedFilteredConfigs() const = 0;
    virtual Promise<VantelConfigs> getFilteredConfigs() = 0;  // waits until there are any, without limit
    // For the sign-in. One request until the next reload, and none when a push was quicker.
    virtual Promise<> fetchConfigsPreAuthenticated() = 0;
};
