// The server pushes the running and the finished head-to-head challenges.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// Carries the challenges themselves, not the player's points. The service keeps the pointer of the
// latest push and looks up configs in it.
struct H2HChallengeDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<H2HChallengeDataUpdatedMessage>& type);
    std::shared_ptr<H2HChallengeData> updatedH2HChallengeData;
};

// Adds only the topic's name to the base; the service subscribes by this type.
struct H2HChallengeTopic : GameServerTopic {
    explicit H2HChallengeTopic(ServerProxy& proxy) : GameServerTopic(proxy, "h2hchallenge") {}
};
