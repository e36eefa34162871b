// The server says which club has changed; what it is now must be asked for.
#pragma once
#include "engine/types/Described.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"

struct GuildUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<GuildUpdatedMessage>& type);

    std::string guildId;
};

struct GuildTopic : GameServerTopic {
    explicit GuildTopic(ServerProxy& proxy) : GameServerTopic(proxy, "guild") {}
};
