// What the player may ask about his friendships, and his invitations. The outcome comes as a push on the topic.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/ClientCommand.h"

// Defines the commands for friendships and invitations, each pairing a parameter type with a
// result type. The command types add only inherited constructors, so what sets two commands with
// equal parameters apart is their type. Most answer with this result, in which an absent exception
// means that the server raised no objection.
struct FriendCommandResult {
    static void describe(TypeDescription<FriendCommandResult>& type);
    std::optional<ServiceException> exception;
};

// Sending, cancelling and accepting need no more than the other player's id.
struct FriendParams {
    static void describe(TypeDescription<FriendParams>& type);
    std::string friendId;
};
struct SendFriendRequestCommand : ClientCommand<FriendParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct CancelFriendRequestCommand : ClientCommand<FriendParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct AcceptFriendRequestCommand : ClientCommand<FriendParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// For the two ways of turning someone away: declining his request and ending a friendship.
struct PartWithFriendParams {
    static void describe(TypeDescription<PartWithFriendParams>& type);
    std::string friendId;
    // Blocking has to be asked for; by default the two only part.
    bool block = false;
};
struct DeclineFriendRequestCommand : ClientCommand<PartWithFriendParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct RemoveFriendCommand : ClientCommand<PartWithFriendParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Takes no parameters, as it concerns the whole list, and has no block option like the removal of
// a single friend.
struct RemoveAllFriendsCommand : ClientCommand<Empty, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct UnblockFriendRequestParams {
    static void describe(TypeDescription<UnblockFriendRequestParams>& type);
    std::string friendId;
    // Left empty when no social network account is meant; the user id beside it belongs to this
    // network.
    std::optional<SNID> socialNetworkId;
    std::string socialNetworkUserId;
};
// Its result is Empty, so unlike most of the others it has no exception field to report a refusal
// in.
struct UnblockFriendRequestCommand : ClientCommand<UnblockFriendRequestParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct AddNetworkFriendsParams {
    static void describe(TypeDescription<AddNetworkFriendsParams>& type);
    // User ids grouped by network, so one command can carry friends from several networks.
    OrderedMap<SNID, std::vector<std::string>> networkFriends;
};
struct AddNetworkFriendsCommand : ClientCommand<AddNetworkFriendsParams, FriendCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Names no command kind and so gets the default of ClientCommand, as do the two referral commands
// below.
struct SendAppInviteCommand : ClientCommand<Empty, Empty> {
    using ClientCommand::ClientCommand;
};

struct ConsumeFriendReferralCodeParams {
    static void describe(TypeDescription<ConsumeFriendReferralCodeParams>& type);
    std::string referralCode;
};
struct ConsumeFriendReferralCodeCommand : ClientCommand<ConsumeFriendReferralCodeParams, FriendCommandResult> {
    using ClientCommand::ClientCommand;
};

struct ReferUsersParams {
    static void describe(TypeDescription<ReferUsersParams>& type);
    std::vector<std::string> userIdsReferred;
};
// Carries several users at once and, like the app invitation, returns no details.
struct ReferUsersCommand : ClientCommand<ReferUsersParams, Empty> {
    using ClientCommand::ClientCommand;
};
