// Facebook as a sign-in network. The service that the game sees chooses its layer when the auth configuration has come.
#pragma once
#include "game/online/accounts/AuthProvider.h"
#include "game/online/accounts/FacebookServiceApi.h"

// Joins the feature's life cycle to the Facebook interface, so that one pointer can hold either
// layer and destroy() reaches it too.
class FacebookLayer : public FeatureService, public FacebookServiceApi {};

// Forwards each call of the interface to the layer in impl. Even init() goes through layer(), so
// it too throws if it is called before the auth configuration has come.
class FacebookService : public FeatureService, public FacebookServiceApi {
public:
    FacebookService();
    void destroy() override;

    Promise<> init() override { return layer().init(); }
    bool isLoggedIn(const std::optional<std::string>& id) const override { return layer().isLoggedIn(id); }
    Promise<FBAuthInfo> login() override { return layer().login(); }
    void logout() override { layer().logout(); }
    FBAuthInfo getLoggedInUser() override { return layer().getLoggedInUser(); }
    Promise<std::string> getImageUrl(const std::string& id) override { return layer().getImageUrl(id); }
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override { return layer().getSocialUser(id); }
    Promise<Users> getUserFriends() override { return layer().getUserFriends(); }
    Promise<Users> getMyInvitableFriends() override { return layer().getMyInvitableFriends(); }
    Promise<Ids> inviteFriends(const std::optional<Users>& users) override { return layer().inviteFriends(users); }
    void logAppEvent(SocialAppEvent event) override { layer().logAppEvent(std::move(event)); }

private:
    FacebookLayer& layer() const;

    // Empty until the configuration event has been handled, and not replaced after that. A
    // reference from layer() therefore stays good as long as the service lives.
    std::shared_ptr<FacebookLayer> impl;
};

// Keeps no login of its own. Each answer comes from the registered Facebook service, so the
// provider and the game see the same user.
class FacebookAuthProvider : public AuthProvider {
public:
    Promise<> init() override { return facebook().init(); }
    SNID networkType() const override { return SNID::FACEBOOK; }
    bool isLoggedIn(const std::string& networkUserId) const override { return facebook().isLoggedIn(networkUserId); }
    Promise<LoginResult> login(const std::optional<std::string>&, bool) override;
    Promise<> logout() override;
    Promise<NetworkUserInfo> getNetworkUserInfo() override;
    Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity& identity) override;

private:
    // Looked up at each call, so the provider can be built before the service is registered.
    static FacebookServiceApi& facebook() { return service<FacebookServiceApi>(); }
    Promise<LoginResult> checkLoginAllowed(const LoginResult& result);
};
