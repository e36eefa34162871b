/*
 * Ties the fields of the text subscription's request and answer to their JSON keys, which are the
 * same as the member names.
 */
#include "game/online/config/LocData.h"

#include "engine/types/TypeDescription.h"

void StartLocDataSubscriptionParams::describe(TypeDescription<StartLocDataSubscriptionParams>& type) {
    type.field("language", &StartLocDataSubscriptionParams::language)
        .field("userLocState", &StartLocDataSubscriptionParams::userLocState);
}

void StartLocDataSubscriptionResult::describe(TypeDescription<StartLocDataSubscriptionResult>& type) {
    type.field("updatedLocData", &StartLocDataSubscriptionResult::updatedLocData);
}
