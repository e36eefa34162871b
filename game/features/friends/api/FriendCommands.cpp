/*
 * Lists the fields of the friend commands' parameters and of their common result. Commands with
 * the same needs share a parameter type, so a field changed here can change several commands at
 * once.
 */
#include "game/features/friends/api/FriendCommands.h"

#include "engine/types/TypeDescription.h"

void FriendCommandResult::describe(TypeDescription<FriendCommandResult>& type) {
    type.field("exception", &FriendCommandResult::exception);
}

// Used by sending, cancelling and accepting a request.
void FriendParams::describe(TypeDescription<FriendParams>& type) { type.field("friendId", &FriendParams::friendId); }

void PartWithFriendParams::describe(TypeDescription<PartWithFriendParams>& type) {
    // Declining a request and removing a friend both use this pair.
    type.field("friendId", &PartWithFriendParams::friendId).field("block", &PartWithFriendParams::block);
}

void UnblockFriendRequestParams::describe(TypeDescription<UnblockFriendRequestParams>& type) {
    // A user can be given here by friend id and also by an account on a social network.
    type.field("friendId", &UnblockFriendRequestParams::friendId)
        .field("socialNetworkId", &UnblockFriendRequestParams::socialNetworkId)
        .field("socialNetworkUserId", &UnblockFriendRequestParams::socialNetworkUserId);
}

void AddNetworkFriendsParams::describe(TypeDescription<AddNetworkFriendsParams>& type) {
    type.field("networkFriends", &AddNetworkFriendsParams::networkFriends);
}

void ConsumeFriendReferralCodeParams::describe(TypeDescription<ConsumeFriendReferralCodeParams>& type) {
    type.field("referralCode", &ConsumeFriendReferralCodeParams::referralCode);
}

void ReferUsersParams::describe(TypeDescription<ReferUsersParams>& type) {
    type.field("userIdsReferred", &ReferUsersParams::userIdsReferred);
}
