/*
 * Translates between store items and the first-party ids they are sold under. It draws on two
 * sources: the purchases noted in the user's record, read anew for each lookup that needs them,
 * and a table that is built once from the catalogue and the store's items. From item to id the
 * table is asked first; from id to item the record comes first, because several items may share
 * one id.
 */
#include "game/features/store/service/GamePurchaseServiceSetupData.h"

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"

namespace {

using Products = GamePurchaseServiceSetupData::Products;

// The products that he has set out to buy, also of offers that have ended since.
Products announcedProducts() {
    Products announced;
    const auto user = currentUser();
    if (!user) return announced;
    for (const auto& [storeItemId, purchase] : user->store->purchaseContext) {
        const std::string firstPartyId = getOrDefault(purchase.context, std::string(PurchaseContext::firstPartyIdKey));
        if (!firstPartyId.empty()) announced.set(storeItemId, firstPartyId);
    }
    return announced;
}

// Empty when none is sold as that product.
std::string firstItemOf(const Products& products, const std::string& firstPartyId) {
    const auto* const entry = firstWhere(products, &Products::Entry::second, firstPartyId);
    return entry ? entry->first : std::string();
}

// The passes run in order of precedence, since add keeps the first id an item gets: items on sale,
// then announced purchases, then ids that no item claimed. Those stand for themselves: ids a and b
// with an item "pack" sold as a give pack to a and b to b.
Products gatherProducts(std::vector<std::string> firstPartyIds, const StoreItems& items) {
    Products products;
    const auto add = [&](const std::string& storeItemId, const std::string& firstPartyId) {
        if (!products.contains(storeItemId)) products.set(storeItemId, firstPartyId);
    };
    std::erase_if(firstPartyIds, [](const std::string& id) { return id.empty() || id.starts_with("webstore."); });
    for (const std::string& id : firstPartyIds)
        for (const auto& item : items)
            if (item->isRealMoneyItem() && item->firstPartyId == id) add(item->storeItemId, id);
    for (const auto& [storeItemId, id] : announcedProducts()) add(storeItemId, id);
    for (const std::string& id : firstPartyIds)
        if (firstItemOf(products, id).empty()) add(id, id);
    return products;
}

}  // namespace

std::string GamePurchaseServiceSetupData::storeProductId(const std::string& firstPartyId) {
    return "corvanepool." + toLower(firstPartyId);
}

const Products* GamePurchaseServiceSetupData::realMoneyStoreItems() {
    // Once built, the table isn't compared with the store's items again; getFirstPartyId covers
    // later offers through the user's record.
    if (products) return &*products;
    const auto data = currentGameData();
    const auto* const store = ServiceLocator::safeGetService<StoreServiceApi>();
    if (!data || !store || store->getStoreItems().empty()) return nullptr;
    if (data->firstPartyIds.empty()) {
        const Exception missing("Missing real money firstPartyIds. Wont be able to purchase");
        logError(missing.message());
        CrashManager::sendHandledCrashReport(std::make_exception_ptr(missing));
        // The empty table is kept as well, so the report goes out once for this object, and
        // callers get an empty table instead of the null that means "not yet".
        return &products.emplace();
    }
    return &products.emplace(gatherProducts(data->firstPartyIds, store->getStoreItems()));
}

std::string GamePurchaseServiceSetupData::getFirstPartyId(const std::string& storeItemId) {
    // A non-null result means that products is filled, which is what makes the access to it valid.
    if (const std::string* const known = realMoneyStoreItems() ? products->find(storeItemId) : nullptr) return *known;
    return getOrDefault(announcedProducts(), storeItemId);
}

std::optional<PurchaseContextInfo> GamePurchaseServiceSetupData::getPurchaseContextInfo(
    const std::string& firstPartyId) const {
    const std::string storeItemId = firstItemOf(announcedProducts(), firstPartyId);
    if (storeItemId.empty()) return std::nullopt;
    const StoreServiceApi& store = service<StoreServiceApi>();
    auto item = store.getItemDefn(storeItemId);
    // The item may have left the store, so another one sold under the same id can supply the
    // price. The recorded item id is returned either way; without any definition the price is 0
    // and the last field false.
    if (!item) item = firstWhere(store.getStoreItems(), &StoreItemDefn::firstPartyId, firstPartyId);
    return PurchaseContextInfo{storeItemId, item ? item->firstPrice() : 0, item != nullptr};
}

std::string GamePurchaseServiceSetupData::getStoreItemIdFromPurchaseId(const std::string& firstPartyId) {
    const std::string announced = firstItemOf(announcedProducts(), firstPartyId);
    // The table is consulted only if the record names no item. While it can't be built yet, the
    // result is empty.
    return announced.empty() && realMoneyStoreItems() ? firstItemOf(*products, firstPartyId) : announced;
}

bool GamePurchaseServiceSetupData::isOrderProcessed(const std::string& orderId) const {
    const auto user = currentUser();
    return user && user->store->receiptIds.contains(orderId);
}
