// After the login the server says that the leagues which have ended are settled.
#pragma once
#include "engine/types/Described.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct LeagueProcessingCompletedMessage : ApplicationMessage {
    static void describe(TypeDescription<LeagueProcessingCompletedMessage>& type);
};

struct LeagueTopic : GameServerTopic {
    explicit LeagueTopic(ServerProxy& proxy) : GameServerTopic(proxy, "league") {}
};
