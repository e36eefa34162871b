// The public face of players: name, picture and club.
#pragma once
#include "game/core/events/EventHubChannel.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/accounts/AuthCredentials.h"

// Of the hub: the player's own profile has come or changed.
struct CurrentUserSocialInfoUpdatedEvent : EventHubEvent {
    std::shared_ptr<SocialUserInfo> socialUserInfo;  // may be none
    NetworkIdentity networkIdentity;                 // of this login
};

class SocialUserServiceApi {
public:
    using OwnInfo = std::pair<std::shared_ptr<SocialUserInfo>, NetworkIdentity>;

    virtual ~SocialUserServiceApi() = default;
    virtual Promise<OwnInfo> getMySocialUserInfo() = 0;
};
