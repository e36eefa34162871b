/*
 * Describes the pushed message as the variant of `ApplicationMessage` with its own name, and binds
 * its single field to JSON.
 */
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"

#include "engine/types/TypeDescription.h"

void CheckpointChallengeDataUpdatedMessage::describe(TypeDescription<CheckpointChallengeDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("CheckpointChallengeDataUpdatedMessage")
        .field("updatedCheckpointChallengeData",
               &CheckpointChallengeDataUpdatedMessage::updatedCheckpointChallengeData);
}
