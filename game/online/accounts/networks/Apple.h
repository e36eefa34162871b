// Sign in with Apple. This platform doesn't offer it: every login fails, and the game's list has no provider for it.
#pragma once
#include "game/core/errors/Rejected.h"
#include "game/online/accounts/AuthProvider.h"

class AppleSignInServiceApi {
public:
    // Static, so it can be asked before there is any service, for instance to decide whether to
    // offer the button.
    static bool isAppleSigninSupported() { return false; }

    virtual ~AppleSignInServiceApi() = default;
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId) = 0;
    virtual std::optional<LoginResult> getLoggedInUserInfo() const = 0;
};

class AppleSignInService : public FeatureService, public AppleSignInServiceApi {
public:
    // Fails through the promise and doesn't throw, so callers need just their usual failure
    // handler. The requested user id makes no difference.
    Promise<LoginResult> login(const std::optional<std::string>&) override {
        return rejectedWith<LoginResult>("Apple sign-in not supported");
    }
    // No login can succeed, so there is none to hold.
    std::optional<LoginResult> getLoggedInUserInfo() const override { return std::nullopt; }
};

class AppleSignInAuthProvider : public HeldLoginProvider {
public:
    AppleSignInAuthProvider() : HeldLoginProvider("Not signed in with Apple or mismatch in requested Apple user ID") {}
    SNID networkType() const override { return SNID::APPLE; }
    // The second argument is ignored. The service is reached through its interface, and its
    // rejection passes to the caller unchanged.
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId, bool) override {
        return service<AppleSignInServiceApi>().login(networkUserId);
    }

private:
    std::optional<LoginResult> heldLogin() const override { return loginHeldBy<AppleSignInServiceApi>(); }
};
