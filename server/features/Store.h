// What the store tells the other features.
#pragma once
#include <string>
#include <string_view>
#include <vector>

struct User;

namespace server {

// He has paid, and has got the item's rewards: for what else an item stands for, as a pass or an entry.
struct ItemPurchased {
    User& user;
    std::string storeItemId;
};

// An item whose id is `prefix` and a price stands for an entry at that price.
void keepPaidEntry(const ItemPurchased& event, std::string_view prefix, std::vector<float>& paidEntries);

}  // namespace server
