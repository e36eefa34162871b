#include "game/features/store/widgets/StoreUIUtil.h"

#include "engine/data/NumberText.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/store/api/PurchaseServiceApi.h"

namespace StoreUIUtil {

std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled) {
    return formatText(R"({0} <sprite name="{1}{2}">)", currencyPrice.price,
                      getSpriteByCurrencyType(currencyPrice.currency), isDisabled ? "_disabled" : "");
}

std::string getCurrencyText(const CurrencyPrice& cost, const StoreItemDefn* storeItem) {
    const auto* const purchases = ServiceLocator::safeGetService<PurchaseServiceApi>();
    if (cost.currency != CurrencyType::RealMoney || !storeItem || !purchases) return ::getCurrencyText(cost);
    return ::getCurrencyText(cost,
                             purchases->getCulturalItemPriceLabel(storeItem->firstPartyId, storeItem->firstPrice()));
}

std::string getStoreItemButtonText(const StoreItemDefn& storeItem, bool discountedPrice) {
    if (storeItem.storeItemType == "cueBallPack") return localized("common.buy");
    std::string text;
    for (const CurrencyPrice& cost : discountedPrice ? storeItem.costs : storeItem.preSaleCosts)
        text += getCurrencyText(cost, &storeItem);
    return text;
}

int getNonSaleItemQuantity(const StoreItemDefn& storeItem, StoreItemDefn::MetaData::ItemInfo::ItemType itemType) {
    int sum = 0;
    for (const auto& item : storeItem.metadata.items)
        if (item.itemType == itemType) sum += item.quantity;
    return sum;
}

bool hasQuantityMetadata(const StoreItemDefn& storeItem) {
    return !storeItem.metadata.items.empty() && storeItem.metadata.items.front().quantity > 0;
}

int calculateDisplayQuantity(StoreItemDefn& storeItem) {
    const int quantity = storeItem.metadata.items.empty() ? 0 : storeItem.metadata.items.front().quantity;
    storeItem.applySaleData(TimeUtil::now());
    return storeItem.hasAdditionalReward ? static_cast<int>((storeItem.saleItem->percentMore / 100.0 + 1) * quantity)
                                         : quantity;
}

}  // namespace StoreUIUtil
