// Where a player waits for those whom he has challenged.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct UserLobby {
    static void describe(TypeDescription<UserLobby>& type);
    virtual ~UserLobby() = default;

    std::string id, creatorUserId;
    Instant createTime;
    OrderedMap<std::string, std::string> matchTokens;  // by user id
    OrderedMap<std::string, std::string> gameStates;   // what each user who has put it off is doing
    OrderedSet<std::string> rejectedUserIds;
    bool locked = false;
    bool isNew = true;  // not in JSON: false once an update of it has come
};

struct FriendMatchLobby : UserLobby {
    static void describe(TypeDescription<FriendMatchLobby>& type);
    std::string friendUserId, matchConfigId;
    std::string matchId;  // empty until the match is made
};
