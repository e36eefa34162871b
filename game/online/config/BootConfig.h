// What the game server says before anybody has signed in: switches of the sign-in, and pictures for the loading screen.
#pragma once
#include "game/online/net/ServiceRequest.h"

struct AuthConfig {
    static void describe(TypeDescription<AuthConfig>& type);

    bool secondaryFacebookAuthEnabled = false;
    bool dontAllowCreationForNewFacebookUser = false;
};

struct BootConfig {
    static void describe(TypeDescription<BootConfig>& type);

    AuthConfig authConfig;
    std::string customBootBackgroundScreen, customBootForegroundScreen;  // addresses; empty: the built-in ones
};

struct BootConfigRequest : ServiceRequest<BootConfig> {
    static constexpr const char* path = "/api/boot/config";
};
