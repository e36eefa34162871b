// The server pushes news and messages of the day, and says when there is new content to download.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/online/models/MessageItem.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct MessagesUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<MessagesUpdatedMessage>& type);
    OrderedMap<std::string, std::shared_ptr<MessageItem>> updatedMessages;  // those that are new or changed
    std::vector<std::string> orderedIds;                                    // of all
};

struct DLCManifestUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<DLCManifestUpdatedMessage>& type);
};

struct MessagingTopic : GameServerTopic {
    explicit MessagingTopic(ServerProxy& proxy) : GameServerTopic(proxy, "messaging") {}
};
