// The public face of players: name, picture and club.
#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/data/Bytes.h"
#include "game/core/events/EventHubChannel.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/accounts/AuthCredentials.h"

// The player's own profile has come or changed. On the hub.
struct CurrentUserSocialInfoUpdatedEvent : EventHubEvent {
    std::shared_ptr<SocialUserInfo> socialUserInfo;  // may be none
    NetworkIdentity networkIdentity;                 // of this login
};

class SocialUserServiceApi {
public:
    using Info = std::shared_ptr<SocialUserInfo>;
    using OwnInfo = std::pair<Info, NetworkIdentity>;
    using UserIds = OrderedMap<std::string, std::string>;

    virtual ~SocialUserServiceApi() = default;
    virtual Promise<OwnInfo> getMySocialUserInfo() = 0;
    // Shared with the cache: screens ask `UserInfoManager` instead.
    virtual Promise<Info> getSocialUserInfo(const std::string& userId) = 0;
    // Fetches a whole list, without the pause that gathers single ones. It always resolves, and they are at hand then.
    virtual Promise<> fetchSocialUserInfos(const std::vector<std::string>& userIds) = 0;
    virtual void invalidateSocialUserInfo(const std::string& userId) = 0;

    // These three are rejected with the server's code, such as INVALID_PROFANE. No picture at all removes his.
    virtual Promise<Info> updateUserName(const std::string& name) = 0;
    virtual Promise<Info> updateUserProfileImage(std::optional<Bytes> pngBytes,
                                                 std::optional<std::string> stockImage) = 0;
    virtual Promise<Info> updateUserNameAndProfileImage(const std::string& name, std::optional<Bytes> pngBytes,
                                                        std::optional<Bytes> imageHash) = 0;

    // From the ids of a network's users to ours.
    virtual Promise<UserIds> getFriendUserIds(SNID networkId, std::vector<std::string> socialNetworkUserIds) = 0;
};
