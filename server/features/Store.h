// What the store tells the other features.
#pragma once
#include <string>

struct User;

namespace server {

// He has paid, and has got the item's rewards: for what else an item stands for, as a pass or an entry.
struct ItemPurchased {
    User& user;
    std::string storeItemId;
};

}  // namespace server
