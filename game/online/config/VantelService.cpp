/*
 * Keeps the newest remote configuration and hands it on as an event. The sign-in's request and the
 * server's push both end in `replaceConfigs`, which stores the entries, publishes them and
 * releases those who wait. The event also offers the lookup by key and the choice of variants by
 * channel.
 */
#include "game/online/config/VantelService.h"

#include <algorithm>

#include "game/online/net/RequestServiceApi.h"

const VantelConfig& VantelUpdatedEvent::operator[](const std::string& key) const {
    // Static, since a reference to it is returned and must outlive the call.
    static const VantelConfig missing;
    const auto found = configs.find(key);
    return found == configs.end() ? missing : found->second;
}

std::vector<VantelConfig> VantelUpdatedEvent::getDataListForChannels(const VantelConfig& config,
                                                                     const std::vector<std::string>& channels) {
    std::vector<VantelConfig> variants;
    for (const VantelConfig& variant : config.subConfigs)
        if (std::ranges::find_first_of(variant.channels, channels) != variant.channels.end())
            variants.push_back(variant);
    return variants;
}

std::optional<VantelConfig> VantelUpdatedEvent::getDataForChannels(const VantelConfig& config,
                                                                   const std::vector<std::string>& channels) {
    const std::vector<VantelConfig> variants = getDataListForChannels(config, channels);
    // Two matching variants give none, just as no match does.
    return variants.size() == 1 ? std::optional(variants.front()) : std::nullopt;
}

VantelService::VantelService() {
    publishes<VantelUpdatedEvent>(
        [this] { return configs ? std::optional(VantelUpdatedEvent{{}, *configs}) : std::nullopt; });
    onPush<VantelTopic, VantelConfigUpdatedMessage>(
        [this](const auto& message) { replaceConfigs(message.vantelConfigs); });
}

void VantelService::publishVantelUpdatedEvent() { republish<VantelUpdatedEvent>(); }

Promise<VantelConfigs> VantelService::getFilteredConfigs() {
    // The dereference relies on `replaceConfigs` filling `configs` before it resolves `arrived`.
    return arrived.then(*this, [this] { return *configs; });
}

Promise<> VantelService::fetchConfigsPreAuthenticated() {
    if (configs) return Promise<>::resolved();
    // Callers during a running request share its promise.
    if (!fetch) {
        fetch = service<RequestServiceApi>()
                    .sendRequest(VantelConfigRequest())
                    .then(*this, [this](const VantelConfigs& given) { replaceConfigs(given); });
    }
    return *fetch;
}

void VantelService::replaceConfigs(VantelConfigs given) {
    configs = std::move(given);
    // Subscribers get the new entries before the waiting promises are resolved.
    publishVantelUpdatedEvent();
    arrived.resolve();
}
