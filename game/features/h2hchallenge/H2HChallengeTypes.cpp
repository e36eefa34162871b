#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"

void registerH2HChallengeTypes() {
    registerType<H2HChallengeDataUpdatedMessage>();
    registerTopic<H2HChallengeTopic>();
    registerType<ClaimH2HChallengeStageRewardCommand>();
    registerType<ResetH2HChallengeMultiplierCommand>();
}
