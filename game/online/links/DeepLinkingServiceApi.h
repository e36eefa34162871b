// The one link that waits to be followed, such as "corvane://store/coins?rid=R". The screen flow opens its screen; that
// one takes the link from here for the rest, and clears it.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/core/events/EventHubChannel.h"

struct DeepLinkDescription {
    // Null for what is no link.
    static std::shared_ptr<DeepLinkDescription> fromDeepLinkString(std::string_view text);

    bool matchesCommand(std::string_view other) const { return command == other; }
    int incrementLevel() { return ++level; }
    std::string toString() const;  // store/coins
    bool operator==(const DeepLinkDescription& other) const { return command == other.command; }

    std::string command;
    std::vector<std::string> parameters;
    std::optional<std::string> referrerId;
    OrderedMap<std::string, std::string> queryParameters;
    int level = 0;  // how far it has been followed
};

struct ReferrerCodeUpdatedEvent : EventHubEvent {
    std::optional<std::string> reffererCode;
};

// A view that is told of a link to it that comes while it is open.
class IDeepLinkTarget {
public:
    virtual ~IDeepLinkTarget() = default;
    virtual void processDeepLink() = 0;
};

class DeepLinkingServiceApi {
public:
    using Link = std::shared_ptr<DeepLinkDescription>;
    virtual ~DeepLinkingServiceApi() = default;

    virtual Link getDeepLinkDescription() const = 0;
    virtual void clearDeepLink() = 0;
    virtual void setDeepLinkDescriptionFromString(const std::string& text) = 0;
    std::optional<std::string> getReferrerCode() const;
    Link deepLinkDescriptionIfMatch(std::optional<std::string_view> command) const;  // without a command: any

    // The same through the service locator.
    static Link getDeepLinkDescriptionIfMatch(std::optional<std::string_view> command);
    static void clearDeepLinkDescription();
};
