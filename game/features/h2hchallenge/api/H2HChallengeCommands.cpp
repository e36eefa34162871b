/*
 * Ties the fields of the challenge commands to their names in the data, which must stay as they
 * are even if a C++ member is renamed.
 */
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"

#include "engine/types/TypeDescription.h"

void ClaimH2HChallengeStageRewardParams::describe(TypeDescription<ClaimH2HChallengeStageRewardParams>& type) {
    type.field("h2hChallengeId", &ClaimH2HChallengeStageRewardParams::h2hChallengeId)
        .field("h2hChallengeStageId", &ClaimH2HChallengeStageRewardParams::h2hChallengeStageId);
}

void ClaimH2HChallengeStageRewardResult::describe(TypeDescription<ClaimH2HChallengeStageRewardResult>& type) {
    type.field("h2hChallengeReward", &ClaimH2HChallengeStageRewardResult::h2hChallengeReward);
}

// There is no counterpart for parameters, since the reset command is sent with Empty.
void ResetH2HChallengeMultiplierResult::describe(TypeDescription<ResetH2HChallengeMultiplierResult>& type) {
    type.field("exception", &ResetH2HChallengeMultiplierResult::exception);
}
