// Something bought in the web store, waiting to be claimed in the game.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct StoreItemDefn;

struct WebStorePurchaseItem {
    static void describe(TypeDescription<WebStorePurchaseItem>& type);
    std::string storeItemId;
    std::optional<Instant> purchaseTime;
    std::string currencyCode, localPrice, localPriceValue, transactionId;
};

struct WebStorePurchaseGrant {
    static void describe(TypeDescription<WebStorePurchaseGrant>& type);
    std::string id;
    WebStorePurchaseItem purchaseItem;
    std::shared_ptr<StoreItemDefn> storeItemDefn;
};
