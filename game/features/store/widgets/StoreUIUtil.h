// The words on price labels and buy buttons, and the amounts that an item of the store shows.
#pragma once
#include <string>

#include "game/online/models/StoreItemDefn.h"
#include "game/ui/widgets/CurrencyTexts.h"

namespace StoreUIUtil {

using ::getSpriteTagByCurrencyType;
inline std::string getSpriteByCurrencyType(CurrencyType currency) { return getSpriteNameByCurrencyType(currency); }

std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled);
// A price in real money is the platform's label for that item.
std::string getCurrencyText(const CurrencyPrice& cost, const StoreItemDefn* storeItem = nullptr);
// The price to pay, or the one before the sale.
std::string getStoreItemButtonText(const StoreItemDefn& storeItem, bool discountedPrice);

int getNonSaleItemQuantity(const StoreItemDefn& storeItem, StoreItemDefn::MetaData::ItemInfo::ItemType itemType);
bool hasQuantityMetadata(const StoreItemDefn& storeItem);
// How many of its first thing it brings, with what a sale adds.
int calculateDisplayQuantity(StoreItemDefn& storeItem);

// What a pack of coins, cash or tickets holds; none for any other item.
std::optional<CurrencyType> currencyOfPack(const StoreItemDefn& storeItem);
// Both of a case.
BagType bagTypeOf(const StoreItemDefn& storeItem);
int tourOf(const StoreItemDefn& storeItem);
std::string imagePathOf(const StoreItemDefn& storeItem);
std::string textIfAny(const std::string& key);  // else empty

std::string cardCountText(const DailyCueStoreItemDefn& cue);
// None of a cue that has all the cards of its last level.
int purchasesLeft(const DailyCueStoreItemDefn& cue);

void postFeaturedOfferEvent(const std::string& featuredOfferId, const std::vector<std::string>& items, int displayOrder,
                            const char* action);

}  // namespace StoreUIUtil
