/*
 * Ties the members of the campaign commands' parameters and result to the text names that describe
 * them. Each describe function hands its members to the type description by pointer, and the
 * update kinds are listed the same way by value. A member or kind that is added in the header
 * stays undescribed until it gets an entry here.
 */
#include "game/features/campaign/api/CampaignCommands.h"

#include "engine/types/TypeDescription.h"

void ChallengeResult::describe(TypeDescription<ChallengeResult>& type) {
    type.field("exception", &ChallengeResult::exception);
}

void PlayChallengeParams::describe(TypeDescription<PlayChallengeParams>& type) {
    type.field("challengeId", &PlayChallengeParams::challengeId);
}

// A free function, since an enum can't have a static describe of its own as the structs do.
void describe(EnumDescription<ChallengeUpdateType>& type) {
    using enum ChallengeUpdateType;
    type.value("challengeComplete", challengeComplete)
        .value("aimOrCueBallUpdated", aimOrCueBallUpdated)
        .value("saveProgress", saveProgress)
        .value("resumeChallenge", resumeChallenge);
}

void UpdateActiveChallengeParams::describe(TypeDescription<UpdateActiveChallengeParams>& type) {
    type.field("updateType", &UpdateActiveChallengeParams::updateType)
        .field("progressData", &UpdateActiveChallengeParams::progressData)
        .field("shotStats", &UpdateActiveChallengeParams::shotStats)
        .field("starsEarned", &UpdateActiveChallengeParams::starsEarned)
        .field("consumedCueBallId", &UpdateActiveChallengeParams::consumedCueBallId)
        .field("attemptId", &UpdateActiveChallengeParams::attemptId);
}
