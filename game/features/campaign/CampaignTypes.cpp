/*
 * Makes the campaign's commands known to the type registry, with one call for each type.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignCommands.h"

void registerCampaignTypes() {
    registerType<PlayChallengeCommand>();
    registerType<UpdateActiveChallengeCommand>();
    registerType<ForfeitChallengeCommand>();
    registerType<ConsumeRewindCommand>();
}
