// One sign-in network, as the auth service drives it. Made by `makeOwner`.
#pragma once
#include "game/core/errors/Rejected.h"
#include "game/online/FeatureService.h"
#include "game/online/accounts/AuthServiceApi.h"

class AuthProvider : public Owner {
public:
    virtual Promise<> init() { return Promise<>::resolved(); }
    virtual SNID networkType() const = 0;
    virtual bool isSecuredAccountType() const { return true; }
    virtual bool isLoggedIn(const std::string& networkUserId) const = 0;  // asks no network
    // Without an id: whoever the network offers. With one, a stored login of that user will do.
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId, bool refreshToken) = 0;
    virtual Promise<> logout() { return Promise<>::resolved(); }
    // Signs in, and finds out whether an account owns that identity.
    virtual Promise<NetworkUserInfo> getNetworkUserInfo();
    // Rejects unless this is the user who is signed in.
    virtual Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity& identity) = 0;

protected:
    Promise<NetworkUserInfo> withAvailability(NetworkUserInfo info);
};

// For the networks whose service holds one current login.
class HeldLoginProvider : public AuthProvider {
public:
    bool isLoggedIn(const std::string& networkUserId) const override;
    Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity& identity) override;

protected:
    explicit HeldLoginProvider(const char* mismatch) : mismatch(mismatch) {}
    virtual std::optional<LoginResult> heldLogin() const = 0;

    template<class Api>
    static std::optional<LoginResult> loginHeldBy() {
        const Api* const holder = ServiceLocator::safeGetService<Api>();
        return holder ? holder->getLoggedInUserInfo() : std::nullopt;
    }

private:
    const char* mismatch;  // what is said when another user's credentials are asked for
};
