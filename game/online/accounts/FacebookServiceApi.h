// The player on Facebook: his login, his friends, invitations, and what the game reports there. Every call throws until
// the auth service has its configuration.
#pragma once
#include <optional>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/device/SocialNetwork.h"

struct FBAuthInfo {
    std::string userId = "", authToken = "", expirationTimeStamp = "";
    std::optional<std::string> secondaryToken = {};  // the game server's token for this user
};

struct FacebookSocialUser {
    std::string socialId, fullName = "", imageUrl = "";
};

class FacebookServiceApi {
public:
    using Users = std::vector<FacebookSocialUser>;
    using Ids = std::vector<std::string>;

    virtual ~FacebookServiceApi() = default;

    virtual Promise<> init() = 0;
    virtual bool isLoggedIn(const std::optional<std::string>& facebookUserId) const = 0;  // without an id: anybody
    virtual Promise<FBAuthInfo> login() = 0;  // a `NonFatalException` when he cancels
    virtual void logout() = 0;
    virtual FBAuthInfo getLoggedInUser() = 0;

    // Each is kept for an hour.
    virtual Promise<std::string> getImageUrl(const std::string& facebookId) = 0;
    virtual Promise<FacebookSocialUser> getSocialUser(const std::string& facebookId) = 0;
    virtual Promise<Users> getUserFriends() = 0;
    virtual Promise<Users> getMyInvitableFriends() = 0;

    // Resolves with the people who were invited; rejects when nobody was. Without users he picks them.
    virtual Promise<Ids> inviteFriends(const std::optional<Users>& users = {}) = 0;

    virtual void logAppEvent(SocialAppEvent event) = 0;
    void appEventAchievedLevel(int level);
    void appEventActivatedApp();
    void appEventCompletedTutorial(const std::string& tutorial);
    void appEventUnlockedAchievement(const std::string& achievement);
    void appEventSpentCredits(float credits, const std::string& description);
};
