// The topic of matches' events and of friends' invitations.
#pragma once
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct MatchTopic : GameServerTopic {
    explicit MatchTopic(ServerProxy& proxy) : GameServerTopic(proxy, "match") {}
};
