/*
 * Signs players in with Facebook through one of two layers: one that works with the device's
 * Facebook service, and a backup that reuses a token from the login history. The first
 * AuthServiceConfiguredEvent settles which layer is used, and calls on the service before that
 * throw. The auth provider turns the layer's user into credentials. A login passes only after the
 * auth configuration has been asked whether new accounts are forbidden, and if so, whether this
 * user would need one.
 */
#include "game/online/accounts/networks/Facebook.h"

#include "game/core/errors/Rejected.h"
#include "game/online/accounts/AuthEvents.h"
#include "game/online/accounts/networks/DeviceFacebookService.h"

namespace {

// For when the network itself can't be used: it signs in again with the game server's token of an earlier login, and
// knows no friends.
class BackupFacebookService : public FacebookLayer {
public:
    Promise<> init() override { return Promise<>::resolved(); }
    bool isLoggedIn(const std::optional<std::string>&) const override { return authInfo.has_value(); }
    void logout() override { authInfo.reset(); }
    FBAuthInfo getLoggedInUser() override { return authInfo.value_or(FBAuthInfo()); }

    // Takes the first Facebook entry of the history that has a secondary token. That token then
    // stands as the auth token too, so credentialsOf() needs no special case for this layer. If no
    // entry fits, the promise is rejected and authInfo stays as it was.
    Promise<FBAuthInfo> login() override {
        for (const LoginInfo& entry : service<AuthServiceApi>().getAuthState().loginHistory) {
            if (entry.network != SNID::FACEBOOK || !entry.secondaryToken) continue;
            authInfo = FBAuthInfo{entry.networkUserId, *entry.secondaryToken, "", entry.secondaryToken};
            return Promise<FBAuthInfo>::resolved(*authInfo);
        }
        return Promise<FBAuthInfo>::rejected(std::make_exception_ptr(facebookLoginError("No valid FB logins found")));
    }

    Promise<std::string> getImageUrl(const std::string&) override { return Promise<std::string>::resolved(""); }
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override {
        return Promise<FacebookSocialUser>::resolved({id});
    }
    Promise<Users> getUserFriends() override { return Promise<Users>::resolved({}); }
    Promise<Users> getMyInvitableFriends() override { return Promise<Users>::resolved({}); }
    Promise<Ids> inviteFriends(const std::optional<Users>&) override { return Promise<Ids>::resolved({}); }
    void logAppEvent(SocialAppEvent) override {}

private:
    std::optional<FBAuthInfo> authInfo;
};

AuthCredentials credentialsOf(const FBAuthInfo& user) { return {SNID::FACEBOOK, user.userId, user.authToken}; }

}  // namespace

// ---- FacebookService ----

FacebookService::FacebookService() {
    // The first event decides for good. Later ones find impl set and return, so a changed
    // configuration can't swap the layer and lose the login it holds.
    subscribe<AuthServiceConfiguredEvent>([this](const AuthServiceConfiguredEvent& event) {
        if (impl) return;
        if (event.authConfig.secondaryFacebookAuthEnabled)
            impl = makeOwner<BackupFacebookService>();
        else
            impl = makeOwner<DeviceFacebookService>();
    });
}

void FacebookService::destroy() {
    if (impl) impl->destroy();
    FeatureService::destroy();
}

FacebookLayer& FacebookService::layer() const {
    if (!impl) throw Exception("FacebookServiceApi not configured by AuthService");
    return *impl;
}

// ---- FacebookAuthProvider ----

Promise<LoginResult> FacebookAuthProvider::login(const std::optional<std::string>&, bool) {
    return facebook().login().then(*this, [this](const FBAuthInfo& user) {
        return checkLoginAllowed({credentialsOf(user), user.userId, user.secondaryToken});
    });
}

Promise<LoginResult> FacebookAuthProvider::checkLoginAllowed(const LoginResult& result) {
    // Asks about the identity only when the configuration forbids new accounts; otherwise the
    // answer is false without a request. The result is captured by value because the caller's
    // reference may be gone when the promises go on.
    const auto wouldBeForbidden = [result](const AuthConfig& config) {
        if (!config.dontAllowCreationForNewFacebookUser) return Promise<bool>::resolved(false);
        return service<AuthServiceApi>().checkNetworkIdentityAvailable(SNID::FACEBOOK, result.networkUserId);
    };
    // An identity that is still available belongs to no account yet, so signing in with it would
    // create one.
    return service<AuthServiceApi>().getAuthConfig().then(*this, wouldBeForbidden).then(*this, [result](bool isNew) {
        if (isNew) throw AuthNotAllowedException("New account creation for Facebook is not allowed");
        return result;
    });
}

Promise<> FacebookAuthProvider::logout() {
    facebook().logout();
    return Promise<>::resolved();
}

Promise<NetworkUserInfo> FacebookAuthProvider::getNetworkUserInfo() {
    // Goes through the whole login, so a user who isn't allowed to sign in is rejected here too,
    // before his profile is asked for.
    return login({}, false)
        .then(*this, [](const LoginResult& result) { return facebook().getSocialUser(result.networkUserId); })
        .then(*this, [this](const FacebookSocialUser& user) {
            return withAvailability({user.socialId, user.fullName, user.imageUrl});
        });
}

Promise<AuthCredentials> FacebookAuthProvider::getLoggedInCredentials(const NetworkIdentity& identity) {
    if (!isLoggedIn(identity.socialNetworkUserId))
        return rejectedWith<AuthCredentials>("Not logged into Facebook or mismatch in requested Facebook user ID");
    return Promise<AuthCredentials>::resolved(credentialsOf(facebook().getLoggedInUser()));
}
