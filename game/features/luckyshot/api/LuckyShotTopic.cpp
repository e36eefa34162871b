/*
 * Describes the pushed message as a named variant of ApplicationMessage, with the event data as
 * its one field.
 */
#include "game/features/luckyshot/api/LuckyShotTopic.h"

#include "engine/types/TypeDescription.h"

void LuckyShotDataUpdatedMessage::describe(TypeDescription<LuckyShotDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("LuckyShotDataUpdatedMessage")
        .field("updatedLuckyShotData", &LuckyShotDataUpdatedMessage::updatedLuckyShotData);
}
