// The login that every new player has: the device's own token is his id and his secret in one.
#pragma once
#include "game/online/accounts/AuthProvider.h"

struct GuestAuthInfo {
    std::string authToken;
};

class GuestServiceApi {
public:
    virtual ~GuestServiceApi() = default;
    virtual bool isLoggedIn(const std::string& networkUserId) = 0;
    virtual GuestAuthInfo login() = 0;  // makes the token if there is none
    virtual void setGuestCredentials(const std::string& token) = 0;
    virtual bool hasGuestCredentials() const = 0;
};

class GuestService : public FeatureService, public GuestServiceApi {
public:
    GuestService();
    bool isLoggedIn(const std::string& networkUserId) override { return login().authToken == networkUserId; }
    GuestAuthInfo login() override;
    void setGuestCredentials(const std::string& token) override;
    bool hasGuestCredentials() const override;
};

class GuestAuthProvider : public AuthProvider {
public:
    SNID networkType() const override { return SNID::ANONYMOUS_DEVICE; }
    bool isSecuredAccountType() const override { return false; }
    bool isLoggedIn(const std::string& networkUserId) const override;
    Promise<LoginResult> login(const std::optional<std::string>&, bool) override;
    // A guest can be neither linked nor freed: both reject.
    Promise<NetworkUserInfo> getNetworkUserInfo() override;
    Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity&) override;
};
