// Owns the device's current login: it chooses a network's provider, keeps the history of sign-ins and publishes the
// credentials with which the connection opens.
#pragma once
#include "game/online/accounts/AuthProvider.h"
#include "game/online/config/BootConfig.h"

struct AuthCredentialsRevokedEvent;
struct CurrentUserSocialInfoUpdatedEvent;
struct NetworkIdentitiesResult;

struct AuthServiceSetupData {
    std::vector<std::shared_ptr<AuthProvider>> providers;  // of two for one network the first serves it
    std::string oldAuthStateKey;                           // where earlier versions kept the state
    std::function<void(const std::string& message)> reloadNextFrame;
    bool isDeveloper = false;
};

class AuthService : public FeatureService, public AuthServiceApi {
public:
    static const char* getAuthStateKey() { return "AuthState"; }

    explicit AuthService(AuthServiceSetupData setupData);

    Promise<> init() override;
    Promise<AuthConfig> getAuthConfig() override;

    Promise<AutoLoginResponse> tryAutoLogin() override;
    Promise<> login(SNID network, std::optional<std::string> networkUserId = {}) override;
    Promise<std::optional<LoginResult>> loginAndCheckAvailability(SNID network,
                                                                  FinalizeLoginDelegate finalize) override;
    Promise<> logout(bool autoReload) override;

    std::optional<SNID> getActiveNetworkId() const override;
    const AuthState& getAuthState() const override { return authState; }
    void resetAuthState() override;
    std::shared_ptr<SocialUserInfo> getAuthenticatedSocialUserInfo(SNID network) const override;

    Promise<NetworkUserInfo> getNetworkUserInfo(SNID network) override;
    Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity& identity);
    Promise<> connectToNetwork(const NetworkIdentity& identity) override;
    Promise<> disconnectFromNetwork(SNID network) override;
    Promise<> freeNetworkIdentity(const NetworkIdentity& identity) override;
    Promise<std::string> getUserIdForCredentials(const NetworkIdentity& identity) override;
    Promise<bool> checkNetworkIdentityAvailable(SNID network, const std::string& networkUserId) override;

    Promise<std::vector<NetworkIdentity>> getConnectedNetworkIdentities() override;
    void updateConnectedNetworkIdentities(std::optional<std::vector<NetworkIdentity>> identities) override;
    void clearCachedConnectedNetworkIdentities() override { connectedNetworkIdentities.reset(); }
    Promise<bool> isAccountSecured() override;

    Promise<AuthCredentials> upgradeAuthCredentials(const AuthCredentials& credentials) override;
    Promise<AuthCredentials> generateTestJwt(const NetworkIdentity& identity) override;

private:
    void moveOldAuthState() const;
    void saveAuthState() const;
    void clearSelection();
    void forgetLogins(const std::function<bool(const LoginInfo&)>& isForgotten);
    void takeProfile(const CurrentUserSocialInfoUpdatedEvent& event);
    void forgetRevoked(const AuthCredentialsRevokedEvent& event);

    AuthProvider* getProvider(std::optional<SNID> network) const;
    Promise<LoginResult> loginWithProvider(SNID network, const std::optional<std::string>& networkUserId);
    void takeLogin(const LoginResult& result);
    void updateAuthCredentials(std::optional<AuthCredentials> credentials);

    Promise<> linkOnServer(const NetworkIdentity& identity);
    void takeIdentities(const NetworkIdentitiesResult& result);

    const AuthServiceSetupData setupData;
    AuthState authState;
    std::optional<AuthCredentials> authCredentials;
    std::optional<Promise<AuthConfig>> pendingAuthConfig;
    std::optional<std::vector<NetworkIdentity>> connectedNetworkIdentities;
};
