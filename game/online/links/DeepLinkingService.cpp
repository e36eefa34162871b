/*
 * Takes in link text, turns it into the one pending link and announces the referrer code. Text
 * that arrives before the service exists is parked in a static slot, which the constructor empties
 * before it considers the launch link.
 */
#include "game/online/links/DeepLinkingService.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"

static PerRun<std::optional<std::string>> earlySetDeepLinkString;

DeepLinkingService::DeepLinkingService() {
    // Declared before anything else because the launch link branch below already publishes this
    // event.
    publishes<ReferrerCodeUpdatedEvent>();
    if (const auto early = std::exchange(*earlySetDeepLinkString, std::nullopt)) {
        logInfo("DeepLinkingService: setting deep link from earlySetDeepLinkString");
        pending = DeepLinkDescription::fromDeepLinkString(*early);
    } else if (const std::string native = getNativeLinkUrl(); !native.empty()) {
        logInfo("DeepLinkingService: setting deep link from getNativeLinkUrl");
        setDeepLinkDescriptionFromString(native);
    } else {
        logInfo("DeepLinkingService: no deep link info");
    }
}

void DeepLinkingService::setDeepLinkMaybeWayTooEarly(const std::string& text) {
    if (auto* const service = ServiceLocator::safeGetService<DeepLinkingServiceApi>())
        service->setDeepLinkDescriptionFromString(text);
    else
        *earlySetDeepLinkString = text;
}

std::string DeepLinkingService::getNativeLinkUrl() { return std::exchange(application().facts.launchLink, ""); }

void DeepLinkingService::setDeepLinkDescriptionFromString(const std::string& text) {
    pending = DeepLinkDescription::fromDeepLinkString(text);
    // `pending` has to be set first, as `getReferrerCode` reads it. Text that is no link publishes
    // an empty code.
    publish(ReferrerCodeUpdatedEvent{{}, getReferrerCode()});
}
