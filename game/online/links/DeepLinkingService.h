// Keeps the link that waits, and publishes who referred the player.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/links/DeepLinkingServiceApi.h"

class DeepLinkingService : public FeatureService, public DeepLinkingServiceApi {
public:
    DeepLinkingService();

    // Without a service the text waits for the next one.
    static void setDeepLinkMaybeWayTooEarly(const std::string& text);
    // The link with which the game was started. It is handed out once, or every reload would follow it again.
    static std::string getNativeLinkUrl();

    Link getDeepLinkDescription() const override { return pending; }
    void clearDeepLink() override { pending.reset(); }
    void setDeepLinkDescriptionFromString(const std::string& text) override;

private:
    Link pending;
};
