// Signs the player in and out, by whichever network he uses, and links networks to his account. The credentials
// themselves arrive as AuthCredentialsUpdatedEvent.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/accounts/AuthState.h"

struct AuthConfig;

// The sign-in must not go on: this network may open no new account.
class AuthNotAllowedException : public Exception {
public:
    using Exception::Exception;
};

struct AutoLoginResponse {
    enum class Code { LOGGED_IN, NEVER_LOGGED_IN, LOGGED_OUT };
    Code code{};
    std::optional<SNID> snid = {};  // only with LOGGED_IN
};

class AuthServiceApi {
public:
    // Told whether going on would open a new account; answers whether to go on.
    using FinalizeLoginDelegate = std::function<Promise<bool>(bool available)>;
    // Whether an account with such an identity outlives the device.
    static bool isSecuredIdentity(const NetworkIdentity& identity);

    virtual ~AuthServiceApi() = default;

    virtual Promise<> init() = 0;
    virtual Promise<AuthConfig> getAuthConfig() = 0;

    // ---- in and out ----

    virtual Promise<AutoLoginResponse> tryAutoLogin() = 0;
    // Without an id: whoever the network offers.
    virtual Promise<> login(SNID network, std::optional<std::string> networkUserId = {}) = 0;
    // None, and nothing changed, when `finalize` said no.
    virtual Promise<std::optional<LoginResult>> loginAndCheckAvailability(SNID network,
                                                                          FinalizeLoginDelegate finalize) = 0;
    virtual Promise<> logout(bool autoReload) = 0;

    virtual std::optional<SNID> getActiveNetworkId() const = 0;
    virtual const AuthState& getAuthState() const = 0;
    virtual void resetAuthState() = 0;  // the stored one; the next start knows nobody
    // The stored profile of whoever is signed in with that network; may be null.
    virtual std::shared_ptr<SocialUserInfo> getAuthenticatedSocialUserInfo(SNID network) const = 0;

    // ---- linking. What the server refuses rejects with a `NonFatalException`. ----

    // Signs in with the network alone, so that its identity can be linked, looked up or freed.
    virtual Promise<NetworkUserInfo> getNetworkUserInfo(SNID network) = 0;
    virtual Promise<> connectToNetwork(const NetworkIdentity& identity) = 0;  // it also becomes the current login
    virtual Promise<> disconnectFromNetwork(SNID network) = 0;
    virtual Promise<> freeNetworkIdentity(const NetworkIdentity& identity) = 0;  // takes it from another account
    virtual Promise<std::string> getUserIdForCredentials(const NetworkIdentity& identity) = 0;
    virtual Promise<bool> checkNetworkIdentityAvailable(SNID network, const std::string& networkUserId) = 0;

    virtual Promise<std::vector<NetworkIdentity>> getConnectedNetworkIdentities() = 0;
    virtual void updateConnectedNetworkIdentities(std::optional<std::vector<NetworkIdentity>> identities) = 0;
    virtual void clearCachedConnectedNetworkIdentities() = 0;
    virtual Promise<bool> isAccountSecured() = 0;

    // ---- tokens ----

    // A network's proof, such as a typed code, for credentials of the game server.
    virtual Promise<AuthCredentials> upgradeAuthCredentials(const AuthCredentials& credentials) = 0;
    // Credentials without any proof: only for developers, and only if their server grants them.
    virtual Promise<AuthCredentials> generateTestJwt(const NetworkIdentity& identity) = 0;
};
