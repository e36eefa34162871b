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
