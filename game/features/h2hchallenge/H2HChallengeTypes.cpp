#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"

void registerH2HChallengeTypes() {
    registerType<H2HChallengeDataUpdatedMessage>();
    registerTopic<H2HChallengeTopic>();
}
