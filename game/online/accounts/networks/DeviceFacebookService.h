// The usual layer of the Facebook service: it drives the network's kit on the device.
#pragma once
#include "engine/device/TrackingPrompt.h"
#include "game/core/caches/Cache.h"
#include "game/online/accounts/networks/Facebook.h"

// Puts the same words in front of each reason, so login failures read alike in the logs. Being
// defined in a header, it has to be inline.
inline Exception facebookLoginError(const std::string& why) { return Exception("Facebook login error: '" + why + "'"); }

class DeviceFacebookService : public FacebookLayer {
public:
    DeviceFacebookService();

    Promise<> init() override { return facebookSdkInitPromise; }  // resolves also when the kit didn't start
    bool isLoggedIn(const std::optional<std::string>& facebookUserId) const override;
    Promise<FBAuthInfo> login() override;
    void logout() override;
    FBAuthInfo getLoggedInUser() override;

    // This and the next method answer from the caches; the load methods below run when an entry is
    // missing or too old.
    Promise<std::string> getImageUrl(const std::string& id) override { return imageUrlCache->get(id); }
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override { return socialUserCache->get(id); }
    Promise<Users> getUserFriends() override;
    // Begins at the first page with nothing found yet. It isn't cached, so each call walks through
    // the pages again.
    Promise<Users> getMyInvitableFriends() override { return loadInvitableFriends("", {}); }
    Promise<Ids> inviteFriends(const std::optional<Users>& users) override;
    void logAppEvent(SocialAppEvent event) override;

private:
    template<class V>
    using ById = std::shared_ptr<ICache<std::string, V>>;
    // Takes the loader as a member pointer, so that one builder serves all three caches. The
    // constructor calls it while setting up the members.
    template<class V>
    ById<V> cacheOf(Promise<V> (DeviceFacebookService::*load)(const std::string&));

    void onInitComplete();
    void OnAuthorizationRequestDone(TrackingStatus status);

    Promise<FBAuthInfo> fullLogin();
    Promise<FBAuthInfo> finishLogin(const std::string& loginType);

    Promise<FacebookSocialUser> loadSocialUser(const std::string& id);
    Promise<std::string> loadImageUrl(const std::string& id);
    Promise<Users> loadUserFriends(const std::string&);
    Promise<Users> loadInvitableFriends(const std::string& cursor, Users found);

    // Outlives single calls: filled from the kit's token, completed with the game server's token
    // and emptied by logout. An empty user id means that no login has been read yet.
    FBAuthInfo authInfo;
    Promise<> facebookSdkInitPromise{*this};
    std::optional<TrackingStatus> appTrackingTransparencyUsersResponse;  // waits for the kit to start
    // All three are keyed by a Facebook user id. The pointers are const, so a cache lives as long
    // as the service and is never swapped for another.
    const ById<FacebookSocialUser> socialUserCache;
    const ById<std::string> imageUrlCache;
    const ById<Users> userFriendsCache;
};
