#include "game/online/accounts/IdentityCommands.h"

#include "engine/types/TypeDescription.h"

void NetworkIdentitiesResult::describe(TypeDescription<NetworkIdentitiesResult>& type) {
    type.field("exception", &NetworkIdentitiesResult::exception)
        .field("networkIdentities", &NetworkIdentitiesResult::networkIdentities);
}

void CheckNetworkIdentityParams::describe(TypeDescription<CheckNetworkIdentityParams>& type) {
    type.field("networkId", &CheckNetworkIdentityParams::networkId)
        .field("networkUserId", &CheckNetworkIdentityParams::networkUserId);
}

void CheckNetworkIdentityResult::describe(TypeDescription<CheckNetworkIdentityResult>& type) {
    type.field("available", &CheckNetworkIdentityResult::available);
}

void ConnectToNetworkParams::describe(TypeDescription<ConnectToNetworkParams>& type) {
    type.field("connectCredentials", &ConnectToNetworkParams::connectCredentials);
}

void DisconnectFromNetworkParams::describe(TypeDescription<DisconnectFromNetworkParams>& type) {
    type.field("networkId", &DisconnectFromNetworkParams::networkId);
}

void NetworkCredentialsParams::describe(TypeDescription<NetworkCredentialsParams>& type) {
    type.field("networkCredentials", &NetworkCredentialsParams::networkCredentials);
}

void FreeNetworkIdentityResult::describe(TypeDescription<FreeNetworkIdentityResult>& type) {
    type.field("exception", &FreeNetworkIdentityResult::exception);
}

void GetUserIdForCredentialsResult::describe(TypeDescription<GetUserIdForCredentialsResult>& type) {
    type.field("userId", &GetUserIdForCredentialsResult::userId);
}

void FacebookAuthTokenResult::describe(TypeDescription<FacebookAuthTokenResult>& type) {
    type.field("extendedToken", &FacebookAuthTokenResult::extendedToken)
        .field("expires", &FacebookAuthTokenResult::expires);
}
