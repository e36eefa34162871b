/*
 * Registers what the friends feature exchanges with the server: commands about users, friendships
 * and reports, the messages that are pushed, and the topic.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/AddFlaggedContentCommand.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/FriendData.h"
#include "game/features/friends/api/FriendTopic.h"
#include "game/features/friends/api/SocialUserCommands.h"

void registerFriendsTypes() {
    registerType<GetCurrentSocialUserInfoCommand>();
    registerType<GetFriendUserIdsCommand>();
    registerType<GetSocialUserInfoCommand>();
    registerType<UpdateUserNameCommand>();
    registerType<UpdateUserProfileImageCommand>();
    registerType<UpdateUserSocialsCommand>();
    // These two are the variants of FriendData::Message, told apart by the names given in their
    // describe methods.
    registerType<FriendData::SentFriendRequestMessage>();
    registerType<FriendData::ReceivedFriendRequestMessage>();
    registerType<FriendDataUpdatedMessage>();
    registerType<FriendPresenceUpdatedMessage>();
    // The topic has its own registration call, as it is a channel built on a ServerProxy and
    // describes no fields.
    registerTopic<FriendTopic>();
    registerType<SendFriendRequestCommand>();
    registerType<CancelFriendRequestCommand>();
    registerType<AcceptFriendRequestCommand>();
    registerType<DeclineFriendRequestCommand>();
    registerType<RemoveFriendCommand>();
    registerType<RemoveAllFriendsCommand>();
    registerType<UnblockFriendRequestCommand>();
    registerType<AddNetworkFriendsCommand>();
    registerType<SendAppInviteCommand>();
    registerType<ConsumeFriendReferralCodeCommand>();
    registerType<ReferUsersCommand>();
    registerType<AddFlaggedContentCommand>();
}
