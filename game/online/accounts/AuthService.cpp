/*
 * Signs the player in through one of several network providers and remembers it between runs. The
 * stored `authState` has the selected network and the login history; `authCredentials` is what
 * subscribers of the hub are told. A login that succeeds goes through `takeLogin`, which sets
 * both, while logout and revocation clear the selection but not the whole history. Linking gets
 * the provider's proof of an identity first, sends it in a command, and keeps the server's list of
 * linked identities for later questions.
 */
#include "game/online/accounts/AuthService.h"

#include "engine/preferences/Preferences.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/accounts/AuthCredentialsUpdatedEvent.h"
#include "game/online/accounts/AuthEvents.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/SignInRecords.h"
#include "game/online/config/BootServiceApi.h"
#include "game/online/net/RequestServiceApi.h"

namespace {

constexpr const char* noProvider = "No auth network selected";

// A refusal comes inside an ordinary result. Thrown from a `then` handler, it rejects the promise
// that the caller holds.
void throwIfRefused(const std::optional<ServiceException>& refusal) {
    if (refusal) throw NonFatalException(refusal->message);
}

}  // namespace

bool AuthServiceApi::isSecuredIdentity(const NetworkIdentity& identity) {
    using enum SNID;
    // Guests, referral codes, GAME_CENTER and APPLE_LEGACY don't count. This list is for linked
    // identities; for the selected network the provider's `isSecuredAccountType` decides.
    constexpr SNID validSecuredIdentities[] = {FACEBOOK, APPLE, GOOGLE, SMS, RECOVERY_CODE};
    return std::ranges::count(validSecuredIdentities, identity.socialNetworkId) > 0;
}

AuthService::AuthService(AuthServiceSetupData setupData) : setupData(std::move(setupData)) {
    // A late subscriber is told of credentials only if there are some; a sign-out is not replayed.
    publishes<AuthCredentialsUpdatedEvent>([this] {
        return authCredentials ? std::optional(AuthCredentialsUpdatedEvent{{}, authCredentials}) : std::nullopt;
    });
    subscribe<CurrentUserSocialInfoUpdatedEvent>([this](const auto& event) { takeProfile(event); });
    subscribe<AuthCredentialsRevokedEvent>([this](const auto& event) { forgetRevoked(event); });
    // Must come before the read in the next line, or a state that is still under the old key would
    // be missed.
    moveOldAuthState();
    authState = tryFromJson<AuthState>(readSignInRecord(getAuthStateKey())).value_or(AuthState());
}

Promise<> AuthService::init() {
    return getAuthConfig().then(*this, [this](const AuthConfig& config) {
        // The bus delivers inside this call, so listeners have the configuration before the first
        // provider starts.
        announce(AuthServiceConfiguredEvent{config});
        std::vector<Promise<>> starts;
        for (const auto& provider : setupData.providers) starts.push_back(provider->init());
        return all(starts);
    });
}

Promise<AuthConfig> AuthService::getAuthConfig() {
    // The promise is kept, not only its value, so callers who come before the answer share one
    // request.
    if (!pendingAuthConfig)
        pendingAuthConfig = service<BootServiceApi>().getBootConfig().then(
            *this, [](const BootConfig& config) { return config.authConfig; });
    return *pendingAuthConfig;
}

// ---- the stored state ----

void AuthService::moveOldAuthState() const {
    const std::string old = readSignInRecord(setupData.oldAuthStateKey);
    if (old.empty()) return;
    // A record under the new key wins over the old one. The old one is deleted in both cases, so
    // the next start returns at the test for empty.
    if (readSignInRecord(getAuthStateKey()).empty()) writeSignInRecord(getAuthStateKey(), old);
    preferences().deleteKey(setupData.oldAuthStateKey);
    preferences().save();
}

// At once: a desktop game is often ended without a pause, and would come back as somebody else.
void AuthService::saveAuthState() const {
    writeSignInRecord(getAuthStateKey(), toJson(authState, signInRecordJson));
    preferences().save();
}

void AuthService::resetAuthState() {
    preferences().deleteKey(getAuthStateKey());
    preferences().save();
}

// The history stays, so `tryAutoLogin` can still tell a player who logged out from one who never
// logged in.
void AuthService::clearSelection() {
    authState.selectedNetwork.reset();
    saveAuthState();
}

void AuthService::forgetLogins(const std::function<bool(const LoginInfo&)>& isForgotten) {
    std::erase_if(authState.loginHistory, isForgotten);
    saveAuthState();
}

void AuthService::takeProfile(const CurrentUserSocialInfoUpdatedEvent& event) {
    for (LoginInfo& entry : authState.loginHistory)
        if (entry.identity() == event.networkIdentity) entry.socialUserInfo = event.socialUserInfo;
    saveAuthState();
}

void AuthService::forgetRevoked(const AuthCredentialsRevokedEvent& event) {
    const auto isRevoked = [&](const LoginInfo& entry) { return event.networkIdentityPredicate(entry.identity()); };
    // Has to be found out before `forgetLogins`, which erases the very entries that are looked at
    // here.
    const bool hitsSelection = std::ranges::any_of(authState.loginHistory, [&](const LoginInfo& entry) {
        return entry.network == authState.selectedNetwork && isRevoked(entry);
    });
    forgetLogins(isRevoked);
    // Revoked logins of a network that isn't selected just leave the history; the game reloads
    // only when the player's current choice is hit.
    if (!hitsSelection) return;
    clearSelection();
    setupData.reloadNextFrame("");
}

// Needs both an entry in the history and a provider that says this user is still logged in;
// otherwise null.
std::shared_ptr<SocialUserInfo> AuthService::getAuthenticatedSocialUserInfo(SNID network) const {
    const AuthProvider* const provider = getProvider(network);
    for (const LoginInfo& entry : authState.loginHistory)
        if (provider && entry.network == network && provider->isLoggedIn(entry.networkUserId))
            return entry.socialUserInfo;
    return nullptr;
}

// ---- in and out ----

AuthProvider* AuthService::getProvider(std::optional<SNID> network) const {
    // An empty optional equals no network type, so without a selection the result is null.
    for (const auto& provider : setupData.providers)
        if (provider->networkType() == network) return provider.get();
    return nullptr;
}

Promise<LoginResult> AuthService::loginWithProvider(SNID network, const std::optional<std::string>& networkUserId) {
    AuthProvider* const provider = getProvider(network);
    if (!provider) return rejectedWith<LoginResult>("Unsupported network: " + enumName(network));
    // Inside a chain, so that what a provider throws at once rejects too.
    return Promise<>::resolved().then(*this, [=] { return provider->login(networkUserId, true); });
}

// The hub delivers the event later, so by the time subscribers hear of it the selection and the
// history are up to date as well.
void AuthService::takeLogin(const LoginResult& result) {
    updateAuthCredentials(result.primaryCredentials);
    authState.updateWithSuccessfulLogin(result);
    saveAuthState();
}

void AuthService::updateAuthCredentials(std::optional<AuthCredentials> credentials) {
    authCredentials = std::move(credentials);
    publish(AuthCredentialsUpdatedEvent{{}, authCredentials});
}

Promise<> AuthService::login(SNID network, std::optional<std::string> networkUserId) {
    return loginWithProvider(network, networkUserId).then(*this, [this](const LoginResult& result) {
        takeLogin(result);
    });
}

Promise<std::optional<LoginResult>> AuthService::loginAndCheckAvailability(SNID network,
                                                                           FinalizeLoginDelegate finalize) {
    return loginWithProvider(network, {}).then(*this, [=, this](const LoginResult& result) {
        // Nothing is taken over until `finalize` has agreed, for it may be told that the identity
        // belongs to an account already. If it declines, credentials and stored state are as
        // before and the result is none.
        return checkNetworkIdentityAvailable(network, result.networkUserId)
            .then(*this, finalize)
            .then(*this, [this, result](bool goesOn) -> std::optional<LoginResult> {
                if (!goesOn) return std::nullopt;
                takeLogin(result);
                return result;
            });
    });
}

Promise<AutoLoginResponse> AuthService::tryAutoLogin() {
    using enum AutoLoginResponse::Code;
    const std::vector<LoginInfo>& history = authState.loginHistory;
    // With nothing selected, an empty history gives NEVER_LOGGED_IN and one with entries gives
    // LOGGED_OUT. Neither is a failure.
    if (!authState.selectedNetwork)
        return Promise<AutoLoginResponse>::resolved({history.empty() ? NEVER_LOGGED_IN : LOGGED_OUT});

    const SNID network = *authState.selectedNetwork;
    // The first entry of the network is used, so the order of the history decides which user comes
    // back.
    const auto latest = std::ranges::find(history, network, &LoginInfo::network);
    // Happens, for example, when GOOGLE is selected and `disconnectFromNetwork` has erased its
    // entries. Clearing the selection makes this reject once; the next call answers LOGGED_OUT or
    // NEVER_LOGGED_IN.
    if (latest == history.end()) {
        clearSelection();
        return rejectedWith<AutoLoginResponse>(
            "Previous login credentials don't match current state; rejecting auto-login");
    }
    return login(network, latest->networkUserId).then(*this, [network] {
        return AutoLoginResponse{LOGGED_IN, network};
    });
}

// The provider is looked up before the selection is cleared, since it is found by that selection.
// The selection is gone at once, even if the provider's logout fails later. Only with `autoReload`
// are the credentials withdrawn and the game reloaded, and that waits for the provider.
Promise<> AuthService::logout(bool autoReload) {
    AuthProvider* const provider = getProvider(authState.selectedNetwork);
    const Promise<> left = provider ? provider->logout() : Promise<>::resolved();
    clearSelection();
    if (!autoReload) return left;
    return left.then(*this, [this] {
        updateAuthCredentials(std::nullopt);
        setupData.reloadNextFrame("manual logout");
    });
}

// A stored selection alone is not active: without credentials the answer is none.
std::optional<SNID> AuthService::getActiveNetworkId() const {
    return authCredentials ? authState.selectedNetwork : std::nullopt;
}

// ---- linking ----

Promise<NetworkUserInfo> AuthService::getNetworkUserInfo(SNID network) {
    AuthProvider* const provider = getProvider(network);
    return provider ? provider->getNetworkUserInfo() : rejectedWith<NetworkUserInfo>(noProvider);
}

Promise<AuthCredentials> AuthService::getLoggedInCredentials(const NetworkIdentity& identity) {
    AuthProvider* const provider = getProvider(identity.socialNetworkId);
    return provider ? provider->getLoggedInCredentials(identity) : rejectedWith<AuthCredentials>(noProvider);
}

Promise<> AuthService::connectToNetwork(const NetworkIdentity& identity) {
    // An entry whose network has no provider is not taken for a guest and stays in the history.
    const auto isGuest = [this](const LoginInfo& entry) {
        const AuthProvider* const provider = getProvider(entry.network);
        return provider && !provider->isSecuredAccountType();
    };
    // Links, then logs in, then forgets the guest. The order matters: if the link or the login
    // fails, the later steps don't run and the guest's login is still in the history.
    return getConnectedNetworkIdentities()
        .then(*this,
              [=, this](const std::vector<NetworkIdentity>& linked) {
                  // An identity that is linked already skips the command and goes straight to the
                  // login.
                  return std::ranges::count(linked, identity) > 0 ? Promise<>::resolved() : linkOnServer(identity);
              })
        .then(*this, [=, this] { return login(identity.socialNetworkId, identity.socialNetworkUserId); })
        .then(*this, [=, this] { forgetLogins(isGuest); });
}

Promise<> AuthService::linkOnServer(const NetworkIdentity& identity) {
    return getLoggedInCredentials(identity)
        .then(*this, [](const AuthCredentials& proof) { return runCommand(ConnectToNetworkCommand({proof})); })
        .then(*this, [this](const NetworkIdentitiesResult& result) { takeIdentities(result); });
}

// Throws before the assignment, so a refused command leaves the known list as it was.
void AuthService::takeIdentities(const NetworkIdentitiesResult& result) {
    throwIfRefused(result.exception);
    connectedNetworkIdentities = result.networkIdentities;
}

Promise<> AuthService::disconnectFromNetwork(SNID network) {
    return runCommand(DisconnectFromNetworkCommand({network})).then(*this, [=, this](const auto& result) {
        // A refusal throws here, and the logins of that network are then kept.
        takeIdentities(result);
        forgetLogins([=](const LoginInfo& entry) { return entry.network == network; });
    });
}

Promise<> AuthService::freeNetworkIdentity(const NetworkIdentity& identity) {
    return getLoggedInCredentials(identity)
        .then(*this, [](const AuthCredentials& proof) { return runCommand(FreeNetworkIdentityCommand({proof})); })
        .then(*this, [](const FreeNetworkIdentityResult& result) { throwIfRefused(result.exception); });
}

Promise<std::string> AuthService::getUserIdForCredentials(const NetworkIdentity& identity) {
    return getLoggedInCredentials(identity)
        .then(*this, [](const AuthCredentials& proof) { return runCommand(GetUserIdForCredentialsCommand({proof})); })
        .then(*this, [](const GetUserIdForCredentialsResult& result) { return result.userId; });
}

// Goes through RequestServiceApi and not `runCommand`, as `loginAndCheckAvailability` asks this
// before it has published any credentials.
Promise<bool> AuthService::checkNetworkIdentityAvailable(SNID network, const std::string& networkUserId) {
    return service<RequestServiceApi>()
        .sendRequest(CheckNetworkIdentityRequest({network, networkUserId}))
        .then(*this, [](const CheckNetworkIdentityResult& result) { return result.available; });
}

Promise<std::vector<NetworkIdentity>> AuthService::getConnectedNetworkIdentities() {
    if (connectedNetworkIdentities) return Promise<std::vector<NetworkIdentity>>::resolved(*connectedNetworkIdentities);
    return runCommand(GetConnectedNetworkIdentitiesCommand())
        .then(*this, [this](const NetworkIdentitiesResult& result) {
            // An answer without a list is passed on as an empty one, but the stored value stays
            // none, so the next call asks the server again.
            connectedNetworkIdentities = result.networkIdentities;
            return result.networkIdentities.value_or(std::vector<NetworkIdentity>());
        });
}

// Passing none makes the next question go to the server.
void AuthService::updateConnectedNetworkIdentities(std::optional<std::vector<NetworkIdentity>> identities) {
    connectedNetworkIdentities = std::move(identities);
}

Promise<bool> AuthService::isAccountSecured() {
    const AuthProvider* const provider = getProvider(authState.selectedNetwork);
    // The selected network can settle it without the server. A guest who has linked FACEBOOK fails
    // this test and is found secured by the list below.
    if (provider && provider->isSecuredAccountType()) return Promise<bool>::resolved(true);
    return getConnectedNetworkIdentities().then(*this, [](const std::vector<NetworkIdentity>& linked) {
        return std::ranges::any_of(linked, isSecuredIdentity);
    });
}

// ---- tokens ----

Promise<AuthCredentials> AuthService::upgradeAuthCredentials(const AuthCredentials& credentials) {
    // Only returns the new credentials; the service's own are not replaced here.
    return service<RequestServiceApi>().sendRequest(UpgradeTokenRequest(credentials));
}

Promise<AuthCredentials> AuthService::generateTestJwt(const NetworkIdentity& identity) {
    // Anyone else is turned down here, before a request is sent.
    if (!setupData.isDeveloper) return rejectedWith<AuthCredentials>("Test credentials are for developers only");
    return service<RequestServiceApi>().sendRequest(GenerateTestJwtRequest(identity));
}
