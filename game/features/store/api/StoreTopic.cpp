/*
 * Registers the store message as a named variant of ApplicationMessage, with its item list as the
 * one described field.
 */
#include "game/features/store/api/StoreTopic.h"

#include "engine/types/TypeDescription.h"

void StoreItemsUpdatedMessage::describe(TypeDescription<StoreItemsUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("StoreItemsUpdatedMessage")
        .field("storeItems", &StoreItemsUpdatedMessage::storeItems);
}
