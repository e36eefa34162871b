// Who is whose friend, and who of them is online.
// A user's friends, as his topic shows them.
#pragma once
#include <string>

#include "engine/types/Described.h"
#include "game/features/friends/api/FriendData.h"
#include "server/core/Transaction.h"

namespace server {

struct FriendList {
    static void describe(TypeDescription<FriendList>& type);
    static constexpr const char* kind = "friends";
    std::string id;
    FriendData data;
    OrderedSet<std::string> invited;  // by their ids on a social network
};

bool areFriends(Transaction& tx, const std::string& userId, const std::string& otherId);

}  // namespace server
