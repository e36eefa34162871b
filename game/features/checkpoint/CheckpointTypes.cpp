#include "engine/types/TypeDescription.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"

void registerCheckpointTypes() {
    registerType<CheckpointChallengeDataUpdatedMessage>();
    registerTopic<CheckpointChallengeTopic>();
}
