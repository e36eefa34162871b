// The server pushes the running and the finished checkpoint challenges.
#pragma once
#include <memory>

#include "engine/types/Described.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// The pointer is null until a read fills it, so a receiver must be ready for a message without
// data.
struct CheckpointChallengeDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<CheckpointChallengeDataUpdatedMessage>& type);
    std::shared_ptr<CheckpointChallengeData> updatedCheckpointChallengeData;
};

// Ties the topic's name to the given proxy; the name has to match the server's exactly, all in
// lower case.
struct CheckpointChallengeTopic : GameServerTopic {
    explicit CheckpointChallengeTopic(ServerProxy& proxy) : GameServerTopic(proxy, "checkpointchallenge") {}
};
