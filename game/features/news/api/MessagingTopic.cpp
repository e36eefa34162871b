/*
 * Describes the two messages of the messaging topic as variants of ApplicationMessage.
 */
#include "game/features/news/api/MessagingTopic.h"

#include "engine/types/TypeDescription.h"

void MessagesUpdatedMessage::describe(TypeDescription<MessagesUpdatedMessage>& type) {
    // A message that is in orderedIds but not in updatedMessages is unchanged, not gone.
    type.variantOf<ApplicationMessage>("MessagesUpdatedMessage")
        .field("updatedMessages", &MessagesUpdatedMessage::updatedMessages)
        .field("orderedIds", &MessagesUpdatedMessage::orderedIds);
}

void DLCManifestUpdatedMessage::describe(TypeDescription<DLCManifestUpdatedMessage>& type) {
    // Has no fields: its arrival is all it says.
    type.variantOf<ApplicationMessage>("DLCManifestUpdatedMessage");
}
