#include "game/features/friends/api/SocialUserCommands.h"

#include "engine/types/TypeDescription.h"

void GetCurrentSocialUserInfoResult::describe(TypeDescription<GetCurrentSocialUserInfoResult>& type) {
    type.field("socialUser", &GetCurrentSocialUserInfoResult::socialUser)
        .field("networkIdentity", &GetCurrentSocialUserInfoResult::networkIdentity);
}

void GetSocialUserInfoParams::describe(TypeDescription<GetSocialUserInfoParams>& type) {
    type.field("userIds", &GetSocialUserInfoParams::userIds);
}

void GetSocialUserInfoResult::describe(TypeDescription<GetSocialUserInfoResult>& type) {
    type.field("socialUsers", &GetSocialUserInfoResult::socialUsers);
}
