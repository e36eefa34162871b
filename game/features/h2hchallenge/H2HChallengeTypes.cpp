/*
 * Registers the challenge's message, topic, commands and components in a single call, so that the
 * rest of the program needs to know only this one function.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"
#include "game/features/h2hchallenge/screens/H2HChallengeModalController.h"
#include "game/features/h2hchallenge/screens/H2HChallengeToasters.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeBanner.h"
#include "game/features/h2hchallenge/widgets/H2HChallengePointMultiplierController.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeProgressController.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeTabController.h"

// A new command, message or component of the challenge needs its line here. The topic goes through
// registerTopic, all the others through registerType. Plain records such as H2HChallengeStage have
// a describe() too but no line here, as they are described as fields of other types.
void registerH2HChallengeTypes() {
    registerType<H2HChallengeDataUpdatedMessage>();
    registerTopic<H2HChallengeTopic>();
    registerType<ClaimH2HChallengeStageRewardCommand>();
    registerType<ResetH2HChallengeMultiplierCommand>();
    registerType<H2HChallengeBanner>();
    registerType<H2HChallengeModalController>();
    registerType<H2HChallengeMultiplierUpdateToaster>();
    registerType<H2HChallengeObjectiveController>();
    registerType<H2HChallengePointMultiplierController>();
    registerType<H2HChallengeProgressController>();
    registerType<H2HChallengeProgressUpdateToaster>();
    registerType<H2HChallengeRewardController>();
    registerType<H2HChallengeRewardItemController>();
    registerType<H2HChallengeTabController>();
}
