/*
 * Holds what sign-in providers have in common: looking up who the player is on a network, and
 * answering from a login that is already held.
 */
#include "game/online/accounts/AuthProvider.h"

#include "game/core/errors/Rejected.h"

Promise<NetworkUserInfo> AuthProvider::getNetworkUserInfo() {
    // Only the id is known from a login, so name and picture are left at their defaults.
    return login({}, true).then(*this,
                                [this](const LoginResult& result) { return withAvailability({result.networkUserId}); });
}

Promise<NetworkUserInfo> AuthProvider::withAvailability(NetworkUserInfo info) {
    const Promise<bool> asked = service<AuthServiceApi>().checkNetworkIdentityAvailable(networkType(), info.socialId);
    return asked.then(*this, [info](bool available) {
        return NetworkUserInfo{info.socialId, info.fullName, info.imageUrl, available};
    });
}

bool HeldLoginProvider::isLoggedIn(const std::string& networkUserId) const {
    const std::optional<LoginResult> held = heldLogin();
    return held && held->networkUserId == networkUserId;
}

Promise<AuthCredentials> HeldLoginProvider::getLoggedInCredentials(const NetworkIdentity& identity) {
    // Past this test a login is held and belongs to that user, which is why the optional can be
    // opened below.
    if (!isLoggedIn(identity.socialNetworkUserId)) return rejectedWith<AuthCredentials>(mismatch);
    return Promise<AuthCredentials>::resolved(heldLogin()->primaryCredentials);
}
