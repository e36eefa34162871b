// The server pushes the running lucky shot.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/features/luckyshot/api/LuckyShotData.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// The event data comes as a shared pointer, the same form in which LuckyShotDataUpdatedEvent
// carries it on the bus.
struct LuckyShotDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<LuckyShotDataUpdatedMessage>& type);
    std::shared_ptr<LuckyShotData> updatedLuckyShotData;
};

// Fixes the topic's name, so whoever creates it supplies the proxy alone.
struct LuckyShotTopic : GameServerTopic {
    explicit LuckyShotTopic(ServerProxy& proxy) : GameServerTopic(proxy, "luckyshot") {}
};
