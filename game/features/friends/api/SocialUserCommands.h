// Names and pictures of players.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/ClientCommand.h"

struct GetCurrentSocialUserInfoResult {
    static void describe(TypeDescription<GetCurrentSocialUserInfoResult>& type);
    std::shared_ptr<SocialUserInfo> socialUser;
    NetworkIdentity networkIdentity;  // of this connection
};
struct GetCurrentSocialUserInfoCommand : ClientCommand<Empty, GetCurrentSocialUserInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetSocialUserInfoParams {
    static void describe(TypeDescription<GetSocialUserInfoParams>& type);
    std::vector<std::string> userIds;
};
struct GetSocialUserInfoResult {
    static void describe(TypeDescription<GetSocialUserInfoResult>& type);
    OrderedMap<std::string, std::shared_ptr<SocialUserInfo>> socialUsers;
};
struct GetSocialUserInfoCommand
    : ClientCommand<GetSocialUserInfoParams, GetSocialUserInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
