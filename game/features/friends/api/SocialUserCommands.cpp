/*
 * Registers the parameter and result types of the social user commands with the type description,
 * member by member, each under a string name. Those strings stand apart from the C++ names:
 * renaming a member changes nothing outside, while changing a string changes the described format.
 * A member without a field call stays unknown to the description. No field here is marked
 * required.
 */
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

void GetFriendUserIdsParams::describe(TypeDescription<GetFriendUserIdsParams>& type) {
    type.field("snid", &GetFriendUserIdsParams::snid)
        .field("friendNetworkUserIds", &GetFriendUserIdsParams::friendNetworkUserIds);
}

void GetFriendUserIdsResult::describe(TypeDescription<GetFriendUserIdsResult>& type) {
    type.field("friendUserIds", &GetFriendUserIdsResult::friendUserIds);
}

void UpdatedSocialInfoResult::describe(TypeDescription<UpdatedSocialInfoResult>& type) {
    // Three update commands answer with this type, so a changed name here touches all of them.
    type.field("exception", &UpdatedSocialInfoResult::exception)
        .field("updatedSocialInfo", &UpdatedSocialInfoResult::updatedSocialInfo)
        .field("networkIdentity", &UpdatedSocialInfoResult::networkIdentity);
}

void UpdateUserNameParams::describe(TypeDescription<UpdateUserNameParams>& type) {
    type.field("name", &UpdateUserNameParams::name);
}

void UpdateUserProfileImageParams::describe(TypeDescription<UpdateUserProfileImageParams>& type) {
    // Two separate optionals: the bytes of an own picture, or the name of a stock one.
    type.field("pngBytes", &UpdateUserProfileImageParams::pngBytes)
        .field("stockImage", &UpdateUserProfileImageParams::stockImage);
}

void UpdateUserSocialsParams::describe(TypeDescription<UpdateUserSocialsParams>& type) {
    // The name goes under "userName" here but under "name" in UpdateUserNameParams, so the two are
    // not interchangeable.
    type.field("userName", &UpdateUserSocialsParams::userName)
        .field("pngBytes", &UpdateUserSocialsParams::pngBytes)
        .field("imageHash", &UpdateUserSocialsParams::imageHash);
}
