// The server pushes the player's whole store.
#pragma once
#include <memory>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct StoreItemsUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<StoreItemsUpdatedMessage>& type);
    // Held by pointer because items can be of derived types: the daily cue modal casts one to
    // DailyCueStoreItemDefn, and a vector of plain values would cut that part off.
    std::vector<std::shared_ptr<StoreItemDefn>> storeItems;
};

struct StoreTopic : GameServerTopic {
    // Adds no behaviour to GameServerTopic; it only fixes the topic's name.
    explicit StoreTopic(ServerProxy& proxy) : GameServerTopic(proxy, "store") {}
};
