// New credentials after a sign-in, none after a sign-out. On the hub. The connection opens with the first ones.
#pragma once
#include "game/core/events/EventHubChannel.h"
#include "game/online/accounts/AuthCredentials.h"

struct AuthCredentialsUpdatedEvent : EventHubEvent {
    std::optional<AuthCredentials> authCredentials;
};
