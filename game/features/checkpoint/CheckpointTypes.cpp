#include "engine/types/TypeDescription.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"
#include "game/features/checkpoint/api/CheckpointCommands.h"

void registerCheckpointTypes() {
    registerType<CheckpointChallengeDataUpdatedMessage>();
    registerTopic<CheckpointChallengeTopic>();
    registerType<ClaimCheckpointStageRewardCommand>();
    registerType<CheckpointChallengeOutOfLivesResponseCommand>();
    registerType<ResetCheckpointChallengeCommand>();
}
