/*
 * Registers the challenge message as a variant of ApplicationMessage and binds its one field to a
 * name.
 */
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"

#include "engine/types/TypeDescription.h"

void H2HChallengeDataUpdatedMessage::describe(TypeDescription<H2HChallengeDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("H2HChallengeDataUpdatedMessage")
        .field("updatedH2HChallengeData", &H2HChallengeDataUpdatedMessage::updatedH2HChallengeData);
}
