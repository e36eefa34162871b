// What a user's record holds of purchases that are under way.
#include "engine/types/TypeDescription.h"
#include "game/features/store/api/PurchaseContext.h"
#include "game/features/store/api/WebStorePurchaseGrant.h"
#include "game/online/models/StoreItemDefn.h"

// The map sits one level down under its own key, so a product's id is found at "context" and then
// "firstPartyId".
void PurchaseContext::describe(TypeDescription<PurchaseContext>& type) {
    type.field("context", &PurchaseContext::context);
}

// The time, price and transaction are kept beside the item's id, so they don't depend on the
// item's definition.
void WebStorePurchaseItem::describe(TypeDescription<WebStorePurchaseItem>& type) {
    using Record = WebStorePurchaseItem;
    type.field("storeItemId", &Record::storeItemId)
        .field("purchaseTime", &Record::purchaseTime)
        .field("currencyCode", &Record::currencyCode)
        .field("localPrice", &Record::localPrice)
        .field("localPriceValue", &Record::localPriceValue)
        .field("transactionId", &Record::transactionId);
}

// Carries the whole item definition next to the purchase, which itself holds just the item's id.
void WebStorePurchaseGrant::describe(TypeDescription<WebStorePurchaseGrant>& type) {
    type.field("id", &WebStorePurchaseGrant::id)
        .field("purchaseItem", &WebStorePurchaseGrant::purchaseItem)
        .field("storeItemDefn", &WebStorePurchaseGrant::storeItemDefn);
}
