/*
 * Describes the two messages pushed about friends as variants of ApplicationMessage, along with
 * the presence entry that one of them carries.
 */
#include "game/features/friends/api/FriendTopic.h"

#include "engine/types/TypeDescription.h"

void FriendDataUpdatedMessage::describe(TypeDescription<FriendDataUpdatedMessage>& type) {
    // The variant's name identifies the message among all application messages, so it has to
    // differ from the others.
    type.variantOf<ApplicationMessage>("FriendDataUpdatedMessage")
        .field("updatedFriendData", &FriendDataUpdatedMessage::updatedFriendData);
}

void FriendPresenceUpdatedMessage::describe(TypeDescription<FriendPresenceUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("FriendPresenceUpdatedMessage")
        .field("updatedPresenceInfo", &FriendPresenceUpdatedMessage::updatedPresenceInfo);
}

void FriendPresenceUpdatedMessage::PresenceInfo::describe(TypeDescription<PresenceInfo>& type) {
    type.field("connected", &PresenceInfo::connected)
        .field("mode", &PresenceInfo::mode)
        .field("lastSeen", &PresenceInfo::lastSeen);
}
