/*
 * Registers the two pushed messages, the messaging topic and the two messaging commands with the
 * type system.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/news/api/MessagingCommands.h"
#include "game/features/news/api/MessagingTopic.h"

void registerNewsTypes() {
    registerType<MessagesUpdatedMessage>();
    registerType<DLCManifestUpdatedMessage>();
    registerTopic<MessagingTopic>();
    registerType<UpdateMessagingStateCommand>();
    registerType<ClaimRewardMessageItemCommand>();
}
