/*
 * Binds the parameters and results of the checkpoint commands to their JSON names. Parameters go
 * out with a command, and results are filled from its answer. The out-of-lives response has
 * parameters alone, so no result is described for it.
 */
#include "game/features/checkpoint/api/CheckpointCommands.h"

#include "engine/types/TypeDescription.h"

void ClaimCheckpointStageRewardParams::describe(TypeDescription<ClaimCheckpointStageRewardParams>& type) {
    type.field("checkpointChallengeId", &ClaimCheckpointStageRewardParams::checkpointChallengeId)
        .field("checkpointCohortId", &ClaimCheckpointStageRewardParams::checkpointCohortId)
        .field("checkpointStageId", &ClaimCheckpointStageRewardParams::checkpointStageId);
}

// The reward is a record with its own `describe`, so a change to what a claim gives belongs there.
void ClaimCheckpointStageRewardResult::describe(TypeDescription<ClaimCheckpointStageRewardResult>& type) {
    type.field("checkpointChallengeReward", &ClaimCheckpointStageRewardResult::checkpointChallengeReward);
}

void CheckpointChallengeOutOfLivesResponseParams::describe(
    TypeDescription<CheckpointChallengeOutOfLivesResponseParams>& type) {
    type.field("checkpointChallengeId", &CheckpointChallengeOutOfLivesResponseParams::checkpointChallengeId)
        .field("purchasedCurrency", &CheckpointChallengeOutOfLivesResponseParams::purchasedCurrency);
}

void ResetCheckpointChallengeParams::describe(TypeDescription<ResetCheckpointChallengeParams>& type) {
    type.field("checkpointChallengeId", &ResetCheckpointChallengeParams::checkpointChallengeId);
}

// A refusal arrives as data within the answer, so the sender has to read this field to notice it.
void ResetCheckpointChallengeResult::describe(TypeDescription<ResetCheckpointChallengeResult>& type) {
    type.field("exception", &ResetCheckpointChallengeResult::exception);
}
