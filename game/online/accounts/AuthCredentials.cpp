/*
 * Gives the SNID values and the fields of both structs their names as text, for code that works
 * from type descriptions.
 */
#include "game/online/accounts/AuthCredentials.h"

#include "engine/types/EnumName.h"

// All nine values are listed, and a new one needs its entry here too.
void describe(EnumDescription<SNID>& type) {
    using enum SNID;
    type.value("ANONYMOUS_DEVICE", ANONYMOUS_DEVICE)
        .value("FACEBOOK", FACEBOOK)
        .value("GOOGLE", GOOGLE)
        .value("SMS", SMS)
        .value("APPLE", APPLE)
        .value("USER_REFERRAL_CODE", USER_REFERRAL_CODE)
        .value("GAME_CENTER", GAME_CENTER)
        .value("RECOVERY_CODE", RECOVERY_CODE)
        .value("APPLE_LEGACY", APPLE_LEGACY);
}

void AuthCredentials::describe(TypeDescription<AuthCredentials>& type) {
    type.field("networkId", &AuthCredentials::networkId)
        .field("networkUserId", &AuthCredentials::networkUserId)
        .field("token", &AuthCredentials::token);
}

std::string AuthCredentials::networkName() const { return enumName(networkId); }

// The same two facts as in AuthCredentials go by other field names here, so the two structs are
// not interchangeable in written form.
void NetworkIdentity::describe(TypeDescription<NetworkIdentity>& type) {
    type.field("socialNetworkId", &NetworkIdentity::socialNetworkId)
        .field("socialNetworkUserId", &NetworkIdentity::socialNetworkUserId);
}
