// What the server pushes about friends.
#pragma once
#include <memory>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/friends/api/FriendData.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// Defines the topic on which the server pushes news of friends, and its two messages. This one
// brings the whole friend record, the other who is connected, in which mode and when last seen.
struct FriendDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<FriendDataUpdatedMessage>& type);
    std::shared_ptr<FriendData> updatedFriendData;
};

struct FriendPresenceUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<FriendPresenceUpdatedMessage>& type);
    struct PresenceInfo {
        static void describe(TypeDescription<PresenceInfo>& type);
        // A user counts as offline until an entry says otherwise.
        bool connected = false;
        std::string mode;
        Instant lastSeen;
    };
    OrderedMap<std::string, PresenceInfo> updatedPresenceInfo;
};

struct FriendTopic : GameServerTopic {
    // The name selects the channel, so it has to match the one the server uses.
    explicit FriendTopic(ServerProxy& proxy) : GameServerTopic(proxy, "friend") {}
};
