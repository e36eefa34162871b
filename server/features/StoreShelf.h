// The store as each user sees it: the shelf with the rewards of his highest tour, the day's cues and his offers.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/online/models/StoreItemDefn.h"
#include "server/core/Transaction.h"

namespace server {

using Shelf = std::vector<std::shared_ptr<StoreItemDefn>>;

Shelf shelfOf(Transaction& tx, const User& user);
// What is sold under this product's id, also when it has left his store; null for any other id.
std::shared_ptr<StoreItemDefn> productOf(Transaction& tx, const User& user, const std::string& firstPartyId);

// Whether his limits allow one more of an item of his shelf, it is its turn, and he has a use for it.
bool mayBuy(Transaction& tx, const User& user, const StoreItemDefn& item);
// Counts it against those limits.
void notePurchase(Transaction& tx, User& user, const StoreItemDefn& item);

// Notes an order of the device's store or the web store. False when it was noted before, for whomever.
bool redeemOrder(Transaction& tx, const std::string& orderId);

}  // namespace server
