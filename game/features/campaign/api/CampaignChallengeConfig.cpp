/*
 * Gives the type system the field names and members of a challenge's configuration, its rules and
 * its saved progress. Each string is the name by which the data knows the field, so renaming a
 * member needs no change to the string.
 */
#include "game/features/campaign/api/CampaignChallengeConfig.h"

#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"

void CampaignChallengeConfig::describe(TypeDescription<CampaignChallengeConfig>& type) {
    type.field("id", &CampaignChallengeConfig::id).field("rules", &CampaignChallengeConfig::rules);
}
void CampaignChallengeConfig::Rules::describe(TypeDescription<Rules>& type) {
    type.field("star1Rule", &Rules::star1Rule)
        .field("star2Rule", &Rules::star2Rule)
        .field("star3Rule", &Rules::star3Rule)
        .field("maxShots", &Rules::maxShots)
        .field("timeLimit", &Rules::timeLimit)
        .field("validPocketIds", &Rules::validPocketIds);
}
// Resuming needs both parts: the state of play and the state of the balls.
void CampaignActiveChallenge::ProgressData::describe(TypeDescription<ProgressData>& type) {
    type.field("context", &ProgressData::context).field("ballMechStates", &ProgressData::ballMechStates);
}
