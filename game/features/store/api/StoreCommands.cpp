/*
 * Gives the type system the names of the fields that the purchase commands send and receive. Each
 * describe pairs a name with a member of the struct in the header, so a member that is added there
 * has to be added here as well. PrePurchaseItemCommand has no result of its own, so only its
 * params appear.
 */
#include "game/features/store/api/StoreCommands.h"

#include "engine/types/TypeDescription.h"

void PurchaseItemParams::describe(TypeDescription<PurchaseItemParams>& type) {
    type.field("itemId", &PurchaseItemParams::itemId)
        .field("currency", &PurchaseItemParams::currency)
        .field("price", &PurchaseItemParams::price);
}

// Success and failure share this one description; errorCode tells them apart.
void PurchaseItemResult::describe(TypeDescription<PurchaseItemResult>& type) {
    type.field("rewardedItems", &PurchaseItemResult::rewardedItems)
        .field("newPrice", &PurchaseItemResult::newPrice)
        .field("storeItems", &PurchaseItemResult::storeItems)
        .field("errorCode", &PurchaseItemResult::errorCode);
}

// The context is a described struct itself, so its map is nested under "purchaseContext" and not
// merged with the item's id.
void PrePurchaseItemParams::describe(TypeDescription<PrePurchaseItemParams>& type) {
    type.field("storeItemId", &PrePurchaseItemParams::storeItemId)
        .field("purchaseContext", &PrePurchaseItemParams::purchaseContext);
}

// The last three fields are the ones LocalPrice holds, laid flat beside the receipt.
void FulfillRealMoneyPurchasedItemParams::describe(TypeDescription<FulfillRealMoneyPurchasedItemParams>& type) {
    type.field("storeItemId", &FulfillRealMoneyPurchasedItemParams::storeItemId)
        .field("receipt", &FulfillRealMoneyPurchasedItemParams::receipt)
        .field("storeName", &FulfillRealMoneyPurchasedItemParams::storeName)
        .field("catchAndReturnNullOnAlreadyValidated",
               &FulfillRealMoneyPurchasedItemParams::catchAndReturnNullOnAlreadyValidated)
        .field("currencyCode", &FulfillRealMoneyPurchasedItemParams::currencyCode)
        .field("localPrice", &FulfillRealMoneyPurchasedItemParams::localPrice)
        .field("localPriceValue", &FulfillRealMoneyPurchasedItemParams::localPriceValue);
}

// An exception travels as a field of the answer, next to the rewards.
void FulfillRealMoneyPurchasedItemResult::describe(TypeDescription<FulfillRealMoneyPurchasedItemResult>& type) {
    type.field("rewardedItems", &FulfillRealMoneyPurchasedItemResult::rewardedItems)
        .field("exception", &FulfillRealMoneyPurchasedItemResult::exception);
}
