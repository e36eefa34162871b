// Names and pictures of players.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Bytes.h"
#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/ClientCommand.h"

// The answer about the player himself; it pairs his profile with the identity under which he is
// logged in.
struct GetCurrentSocialUserInfoResult {
    static void describe(TypeDescription<GetCurrentSocialUserInfoResult>& type);
    std::shared_ptr<SocialUserInfo> socialUser;
    NetworkIdentity networkIdentity;  // of this connection
};
// Empty stands for the parameters: the caller names no user. Like the other lookups it is of the
// concurrent kind, whereas the updates below are user transactions.
struct GetCurrentSocialUserInfoCommand : ClientCommand<Empty, GetCurrentSocialUserInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetSocialUserInfoParams {
    static void describe(TypeDescription<GetSocialUserInfoParams>& type);
    std::vector<std::string> userIds;
};
struct GetSocialUserInfoResult {
    // A constant of the class and not described, so it is no field of the result.
    static constexpr const char* formerPlayer = "Former player";  // the name of everybody whose account is gone

    static void describe(TypeDescription<GetSocialUserInfoResult>& type);
    // SocialUserInfo leaves its own userId out of JSON, so the key is what ties an entry to its
    // player.
    OrderedMap<std::string, std::shared_ptr<SocialUserInfo>> socialUsers;
};
struct GetSocialUserInfoCommand
    : ClientCommand<GetSocialUserInfoParams, GetSocialUserInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetFriendUserIdsParams {
    static void describe(TypeDescription<GetFriendUserIdsParams>& type);
    // Says to which network the ids below belong. It starts value-initialized, so the caller has
    // to set it for the ids to mean anything.
    SNID snid{};
    std::vector<std::string> friendNetworkUserIds;
};
struct GetFriendUserIdsResult {
    static void describe(TypeDescription<GetFriendUserIdsResult>& type);
    // From the network's user id to ours.
    OrderedMap<std::string, std::string> friendUserIds;
};
struct GetFriendUserIdsCommand
    : ClientCommand<GetFriendUserIdsParams, GetFriendUserIdsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The common answer of the three updates. A failure can travel inside it, so look at the exception
// before using the info, which is a pointer and may be null.
struct UpdatedSocialInfoResult {
    static void describe(TypeDescription<UpdatedSocialInfoResult>& type);
    std::optional<ServiceException> exception;
    std::shared_ptr<SocialUserInfo> updatedSocialInfo;
    NetworkIdentity networkIdentity;
};

struct UpdateUserNameParams {
    static void describe(TypeDescription<UpdateUserNameParams>& type);
    std::string name;
};
struct UpdateUserNameCommand
    : ClientCommand<UpdateUserNameParams, UpdatedSocialInfoResult, CommandKind::userTransaction> {
    using ClientCommand::ClientCommand;
};

// Both members are optional, and leaving both empty is a request of its own: it removes the
// player's picture.
struct UpdateUserProfileImageParams {
    static void describe(TypeDescription<UpdateUserProfileImageParams>& type);
    std::optional<Bytes> pngBytes;
    std::optional<std::string> stockImage;
};
struct UpdateUserProfileImageCommand
    : ClientCommand<UpdateUserProfileImageParams, UpdatedSocialInfoResult, CommandKind::userTransaction> {
    using ClientCommand::ClientCommand;
};

// Changes name and picture in one transaction. The name is a plain string and thus is part of each
// request, while picture and hash may be left out.
struct UpdateUserSocialsParams {
    static void describe(TypeDescription<UpdateUserSocialsParams>& type);
    std::string userName;
    std::optional<Bytes> pngBytes;
    std::optional<Bytes> imageHash;
};
struct UpdateUserSocialsCommand
    : ClientCommand<UpdateUserSocialsParams, UpdatedSocialInfoResult, CommandKind::userTransaction> {
    using ClientCommand::ClientCommand;
};
