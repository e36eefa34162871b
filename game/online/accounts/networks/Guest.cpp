/*
 * Keeps a guest's token in the sign-in records and hands it out as his login. The first login()
 * without a stored token takes the device's id and saves it, and a GuestCredentialsUpdatedEvent
 * puts another token in its place. The auth provider gives the same token as user id and as
 * secret.
 */
#include "game/online/accounts/networks/Guest.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/Rejected.h"
#include "game/online/accounts/AuthEvents.h"
#include "game/online/accounts/SignInRecords.h"

namespace {

constexpr const char* tokenKey = "GUEST_CREDENTIALS";
constexpr const char* firstTokenKey = "ORIGINAL_GUEST_CREDENTIALS";
constexpr const char* unsupported = "Unsupported network ANONYMOUS_DEVICE";

}  // namespace

GuestService::GuestService() {
    subscribe<GuestCredentialsUpdatedEvent>([this](const auto& event) { setGuestCredentials(event.token); });
}

GuestAuthInfo GuestService::login() {
    if (std::string stored = readSignInRecord(tokenKey); !stored.empty()) {
        logInfo("getGuestCredentials using oldDeviceToken");
        return {std::move(stored)};
    }
    logInfo("getGuestCredentials using editorHashString");
    setGuestCredentials(application().facts.deviceId);
    return {application().facts.deviceId};
}

void GuestService::setGuestCredentials(const std::string& token) {
    // Read before it is overwritten, so that the first token ever replaced is kept under its own
    // key. If A is stored and B and then C arrive, C is the current token and A the kept one.
    const std::string before = readSignInRecord(tokenKey);
    if (!before.empty() && readSignInRecord(firstTokenKey).empty()) writeSignInRecord(firstTokenKey, before);
    writeSignInRecord(tokenKey, token);
    preferences().save();
}

// Only looks. isLoggedIn() goes through login() and so creates a token where there was none.
bool GuestService::hasGuestCredentials() const { return preferences().has(tokenKey); }

bool GuestAuthProvider::isLoggedIn(const std::string& networkUserId) const {
    return service<GuestServiceApi>().isLoggedIn(networkUserId);
}

Promise<LoginResult> GuestAuthProvider::login(const std::optional<std::string>&, bool) {
    const std::string token = service<GuestServiceApi>().login().authToken;
    return Promise<LoginResult>::resolved(LoginResult::of({networkType(), token, token}));
}

Promise<NetworkUserInfo> GuestAuthProvider::getNetworkUserInfo() { return rejectedWith<NetworkUserInfo>(unsupported); }

Promise<AuthCredentials> GuestAuthProvider::getLoggedInCredentials(const NetworkIdentity&) {
    return rejectedWith<AuthCredentials>(unsupported);
}
