// What the auth service and the sign-in networks tell each other on the bus.
#pragma once
#include <functional>

#include "game/online/accounts/AuthCredentials.h"
#include "game/online/config/BootConfig.h"

// Comes before the providers are started.
struct AuthServiceConfiguredEvent {
    AuthConfig authConfig;
};

// A network has withdrawn the credentials of these identities.
struct AuthCredentialsRevokedEvent {
    std::function<bool(const NetworkIdentity&)> networkIdentityPredicate;
};

// From now on this is the device's guest.
struct GuestCredentialsUpdatedEvent {
    std::string token;
};
