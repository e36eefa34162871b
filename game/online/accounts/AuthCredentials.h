// Who somebody is on a sign-in network, and how he proves it to the game server.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"

enum class SNID {
    ANONYMOUS_DEVICE = 0,
    FACEBOOK = 1,
    GOOGLE = 3,
    SMS = 6,
    APPLE = 8,
    USER_REFERRAL_CODE = 9,
    GAME_CENTER = 10,
    RECOVERY_CODE = 11,
    APPLE_LEGACY = 12
};
void describe(EnumDescription<SNID>& type);

struct AuthCredentials {
    static void describe(TypeDescription<AuthCredentials>& type);
    std::string networkName() const;  // as the headers spell it
    bool operator==(const AuthCredentials&) const = default;

    SNID networkId = SNID::ANONYMOUS_DEVICE;
    std::optional<std::string> networkUserId;  // none until the server has named the user, as with a phone number
    std::string token;
};

struct NetworkIdentity {
    static void describe(TypeDescription<NetworkIdentity>& type);
    bool operator==(const NetworkIdentity&) const = default;

    SNID socialNetworkId = SNID::ANONYMOUS_DEVICE;
    std::string socialNetworkUserId;
};
