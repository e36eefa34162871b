// The store as each user sees it: the shelf, with the rewards of his highest tour.
#include "game/features/store/api/StoreTopic.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/User.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

std::shared_ptr<StoreItemDefn> offerOf(const Catalogue& catalogue, const StoreData::Item& item, int tour) {
    const auto offer = std::make_shared<StoreItemDefn>();
    offer->id = offer->storeItemId = item.id;
    if (item.cost.currency == CurrencyType::RealMoney) offer->firstPartyId = item.id;
    offer->storeItemType = item.type;
    offer->preSaleCosts = {item.cost};
    offer->purchaseLimit = item.purchaseLimit;
    offer->metadata.hidden = item.type == "hidden";
    for (const std::string& pattern : item.rewardIds) offer->rewardIds.push_back(catalogue.reward(pattern, tour).id);
    if (!offer->rewardIds.empty()) offer->rewardId = offer->rewardIds.front();
    return offer;
}

TopicState storeTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<StoreItemsUpdatedMessage>();
    const int tour = highestTour(user);
    for (const StoreData::Item& item : tx.catalogue().data<StoreData>().shelf)
        message->storeItems.push_back(offerOf(tx.catalogue(), item, tour));
    return {message};
}

}  // namespace

void addStore(Routes& routes) { routes.topic("store", storeTopic); }

}  // namespace server
