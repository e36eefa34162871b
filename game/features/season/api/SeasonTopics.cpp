/*
 * Tells the type system how to read the two pushed messages: each is a variant of
 * ApplicationMessage under its own type name, with one field for the new data.
 */
#include "game/features/season/api/SeasonTopics.h"

#include "engine/types/TypeDescription.h"

void RewardSeasonDataUpdatedMessage::describe(TypeDescription<RewardSeasonDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("RewardSeasonDataUpdatedMessage")
        .field("updatedRewardSeasonData", &RewardSeasonDataUpdatedMessage::updatedRewardSeasonData);
}

void AchievementDataUpdatedMessage::describe(TypeDescription<AchievementDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("AchievementDataUpdatedMessage")
        .field("updatedAchievementData", &AchievementDataUpdatedMessage::updatedAchievementData);
}
