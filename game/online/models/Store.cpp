// What can be bought, and what the player has bought.
#include "game/online/models/Store.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/core/preferences/PlayerPreferences.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/ImageCdn.h"
#include "game/online/models/InterstitialItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/StoreItemDefn.h"

void CurrencyPrice::describe(TypeDescription<CurrencyPrice>& type) {
    type.field("price", &CurrencyPrice::price).field("currency", &CurrencyPrice::currency);
}

// Both times are optional, and saleItemInDate treats a missing one as an open end.
void SaleItemDefn::describe(TypeDescription<SaleItemDefn>& type) {
    type.field("percentOff", &SaleItemDefn::percentOff)
        .field("percentMore", &SaleItemDefn::percentMore)
        .field("startTime", &SaleItemDefn::startTime)
        .field("endTime", &SaleItemDefn::endTime);
}

// The base class registers itself as a variant too, so a plain item has a type name just as a
// daily cue has. The JSON key "costs" goes to preSaleCosts; the member costs is derived from it by
// afterRead and applySaleData and is not registered, nor are the two sale flags.
void StoreItemDefn::describe(TypeDescription<StoreItemDefn>& type) {
    type.variantOf<StoreItemDefn>("StoreItemDefn")
        .field("id", &StoreItemDefn::id)
        .field("firstPartyId", &StoreItemDefn::firstPartyId)
        .field("storeItemId", &StoreItemDefn::storeItemId)
        .field("storeItemType", &StoreItemDefn::storeItemType)
        .field("preSaleCosts", &StoreItemDefn::preSaleCosts, jsonName("costs"))
        .field("rewardId", &StoreItemDefn::rewardId)
        .field("rewardIds", &StoreItemDefn::rewardIds)
        .field("metadata", &StoreItemDefn::metadata)
        .field("rewardInstance", &StoreItemDefn::rewardInstance)
        .field("expirationDT", &StoreItemDefn::expirationDT)
        .field("purchaseLimit", &StoreItemDefn::purchaseLimit)
        .field("saleItem", &StoreItemDefn::saleItem)
        .afterRead(&StoreItemDefn::afterRead);
}

// origHidden has no entry here, because afterRead fills it from hidden.
void StoreItemDefn::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("items", &MetaData::items)
        .field("itemWidth", &MetaData::itemWidth)
        .field("itemTitleColor", &MetaData::itemTitleColor)
        .field("itemQuantityColor", &MetaData::itemQuantityColor)
        .field("timerTitleColor", &MetaData::timerTitleColor)
        .field("timerColor", &MetaData::timerColor)
        .field("hidden", &MetaData::hidden)
        .field("iconImageUrl", &MetaData::iconImageUrl)
        .field("headerImageUrl", &MetaData::headerImageUrl)
        .field("foregroundImageUrl", &MetaData::foregroundImageUrl)
        .field("stickerLabel", &MetaData::stickerLabel)
        .field("stickerColor", &MetaData::stickerColor)
        .field("specialOfferGroup", &MetaData::specialOfferGroup)
        .field("specialOfferGroupOrder", &MetaData::specialOfferGroupOrder)
        .field("titleLoc", &MetaData::titleLoc)
        .field("descLoc", &MetaData::descLoc)
        .field("badgeLoc", &MetaData::badgeLoc);
}

void StoreItemDefn::MetaData::ItemInfo::describe(TypeDescription<ItemInfo>& type) {
    type.field("itemType", &ItemInfo::itemType)
        .field("cueBallId", &ItemInfo::cueBallId)
        .field("quantity", &ItemInfo::quantity)
        .field("bagType", &ItemInfo::bagType)
        .field("tableId", &ItemInfo::tableId)
        .field("useMaxTour", &ItemInfo::useMaxTour)
        .field("tour", &ItemInfo::tour);
}

// These strings are the names the values have in the data, so an enumerator may be renamed in the
// code as long as its string stays the same.
void describe(EnumDescription<StoreItemDefn::MetaData::ItemInfo::ItemType>& type) {
    using enum StoreItemDefn::MetaData::ItemInfo::ItemType;
    type.value("Cues", Cues)
        .value("CueBalls", CueBalls)
        .value("Virtual", Virtual)
        .value("Premium", Premium)
        .value("Tickets", Tickets)
        .value("TicketsH2H", TicketsH2H)
        .value("TicketsBattle", TicketsBattle)
        .value("TicketsTournament", TicketsTournament)
        .value("RewardSeasonPoints", RewardSeasonPoints)
        .value("CheckpointChallengeToken", CheckpointChallengeToken)
        .value("LuckyShots", LuckyShots)
        .value("Table", Table);
}

// Gives the daily cue its own name among the variants of StoreItemDefn, beside the two members
// that a plain item lacks.
void DailyCueStoreItemDefn::describe(TypeDescription<DailyCueStoreItemDefn>& type) {
    type.variantOf<StoreItemDefn>("DailyCueStoreItemDefn")
        .field("cueId", &DailyCueStoreItemDefn::cueId)
        .field("cardType", &DailyCueStoreItemDefn::cardType);
}

// Upper and lower case count as equal, so "Blue" and "BLUE" both give blue. Yellow is the fallback
// for an empty or unknown name as well as for "yellow" itself.
StickerColor StoreItemDefn::MetaData::getColorOfSticker() const {
    if (equalWithoutCase(stickerColor, "blue")) return StickerColor::blue;
    return equalWithoutCase(stickerColor, "orange") ? StickerColor::orange : StickerColor::yellow;
}

// Runs once the fields are filled. It keeps the value of hidden as it was read, so that a later
// change to hidden can still be compared with it or undone, and it gives costs the full prices, so
// that they can be used before applySaleData has been called.
void StoreItemDefn::afterRead() {
    metadata.origHidden = metadata.hidden;
    costs = preSaleCosts;
}

// Works out the sale state for the given moment. It starts from preSaleCosts each time, so
// repeated calls do not stack discounts, and a call after the sale has ended brings back the full
// prices. The two flags are independent: a sale may lower the price, add to the reward, or do
// both. Nothing here watches the clock, so costs and flags stay as they are until the next call.
void StoreItemDefn::applySaleData(Instant now) {
    const bool isOnSale = saleItemInDate(saleItem, now);
    // isOnSale comes first because it also proves that saleItem holds a value; the reads of
    // percentOff and percentMore rely on that.
    hasDiscountedCost = isOnSale && saleItem->percentOff >= 1;
    hasAdditionalReward = isOnSale && saleItem->percentMore > 0;
    costs = preSaleCosts;
    if (!hasDiscountedCost) return;
    for (CurrencyPrice& cost : costs) {
        if (cost.currency == CurrencyType::RealMoney) continue;  // the platform's store prices these
        // The fraction is cut off, not rounded: 999 with 25 percent off is 999 - 249.75 = 749.25,
        // which becomes 749. Dividing by -100.0 keeps the sum in floating point and makes the
        // discount negative, hence the plus sign.
        cost.price = static_cast<float>(std::trunc(cost.price + saleItem->percentOff / -100.0 * cost.price));
    }
}

// Both limits are exclusive: a sale from 10:00 to 12:00 is off at exactly 10:00 and again at
// exactly 12:00. Without either time a sale is always on, and without a sale the answer is false.
bool StoreItemDefn::saleItemInDate(const std::optional<SaleItemDefn>& sale, Instant now) {
    return sale && (!sale->startTime || now > *sale->startTime) && (!sale->endTime || now < *sale->endTime);
}

// One price in real money is enough, even among prices in other currencies. A sale changes amounts
// but not currencies, so the answer is the same before and after applySaleData.
bool StoreItemDefn::isRealMoneyItem() const {
    return firstWhere(costs, &CurrencyPrice::currency, CurrencyType::RealMoney);
}

void UserEndlessOffers::describe(TypeDescription<UserEndlessOffers>& type) {
    type.field("activeEntries", &UserEndlessOffers::activeEntries);
}

void UserEndlessOffers::EndlessOfferEntry::describe(TypeDescription<EndlessOfferEntry>& type) {
    using Record = EndlessOfferEntry;
    type.field("endlessOfferId", &Record::endlessOfferId)
        .field("itemsPurchased", &Record::itemsPurchased)
        .field("storeItemIds", &Record::storeItemIds)
        .field("startTime", &Record::startTime)
        .field("endTime", &Record::endTime)
        .field("metadata", &Record::metadata);
}

void UserEndlessOffers::EndlessOfferEntry::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("logoImageUrl", &MetaData::logoImageUrl)
        .field("backgroundImageUrl", &MetaData::backgroundImageUrl)
        .field("iconImageUrl", &MetaData::iconImageUrl);
}

// The hook at the end runs Store::afterRead, which tidies the two lists of shared pointers.
void Store::describe(TypeDescription<Store>& type) {
    type.field("offers", &Store::offers)
        .field("endlessOffers", &Store::endlessOffers)
        .field("totalSpentInUSD", &Store::totalSpentInUSD)
        .field("totalRefundedInUSD", &Store::totalRefundedInUSD)
        .field("totalCharegebacksInUSD", &Store::totalCharegebacksInUSD, jsonName("totalChargebacksInUSD"))
        .field("totalChargebackReversalsInUSD", &Store::totalChargebackReversalsInUSD)
        .field("itemsPurchased", &Store::itemsPurchased)
        .field("dailyCuesPurchased", &Store::dailyCuesPurchased)
        .field("realMoneyPurchases", &Store::realMoneyPurchases)
        .field("timedStoreItems", &Store::timedStoreItems)
        .field("webStorePurchaseGrants", &Store::webStorePurchaseGrants)
        .field("receiptIds", &Store::receiptIds)
        .field("purchaseContext", &Store::purchaseContext)
        .afterRead(&Store::afterRead);
}

void Store::OfferState::describe(TypeDescription<OfferState>& type) {
    type.field("eligibilityState", &OfferState::eligibilityState)
        .field("timeBecameEligible", &OfferState::timeBecameEligible)
        .field("storeStartTime", &OfferState::storeStartTime)
        .field("timeBought", &OfferState::timeBought)
        .field("durationInStore", &OfferState::durationInStore);
}

// A free function, since an enum can have no members of its own; the friend declaration in
// OfferState lets it be found through the enum's type.
void describe(EnumDescription<Store::OfferState::EligibilityState>& type) {
    using enum Store::OfferState::EligibilityState;
    type.value("READY", READY).value("ACTIVE", ACTIVE).value("WAITING_FOR_RESET", WAITING_FOR_RESET);
}

void Store::RealMoneyPurchase::describe(TypeDescription<RealMoneyPurchase>& type) {
    type.field("storeItemId", &RealMoneyPurchase::storeItemId).field("date", &RealMoneyPurchase::date);
}

// This and the next two getters resolve the address through ImageCdn on each call and leave
// metadata as it was read.
std::string UserEndlessOffers::EndlessOfferEntry::logoImageUrl() const {
    return ImageCdn::urlOf(metadata.logoImageUrl);
}
std::string UserEndlessOffers::EndlessOfferEntry::backgroundImageUrl() const {
    return ImageCdn::urlOf(metadata.backgroundImageUrl);
}
std::string UserEndlessOffers::EndlessOfferEntry::iconImageUrl() const {
    return ImageCdn::urlOf(metadata.iconImageUrl);
}

// Goes by the offer's id alone, so an offer that returns under the same id still counts as viewed.
bool UserEndlessOffers::EndlessOfferEntry::isViewed() const {
    return PlayerPreferences::get().getViewedEndlessOffers().contains(endlessOfferId);
}

// One unknown item rules out the whole entry, since a chain with a gap could not be bought
// through. The result holds copies in the original order, and activeEntries stays as it is, so a
// bad entry is logged again on each call. An entry without any items passes, as no id can fail.
std::vector<UserEndlessOffers::EndlessOfferEntry> UserEndlessOffers::getValidActiveEntries(
    const std::function<bool(const std::string&)>& isDefined) const {
    std::vector<EndlessOfferEntry> valid;
    for (const EndlessOfferEntry& entry : activeEntries) {
        std::string unknown;
        bool isValid = true;
        // The exchange does two jobs: it marks the entry as invalid, and it returns true just for
        // the first unknown id, which therefore gets no comma. With b and c unknown among a, b and
        // c, the text becomes "b, c".
        for (const std::string& id : entry.storeItemIds)
            if (!isDefined(id)) unknown += (std::exchange(isValid, false) ? "" : ", ") + id;
        if (isValid) {
            valid.push_back(entry);
        } else {
            logError("EndlessOffer " + entry.endlessOfferId + " contains in-valid storeItems - " + unknown);
        }
    }
    return valid;
}

// An item without an offer state gives false, as do the states READY and WAITING_FOR_RESET.
bool Store::eligibleForContextualOffer(const std::string& storeItemId) const {
    const OfferState* const offer = offers.find(storeItemId);
    return offer && offer->isActive();
}

// Removes null entries, so that code walking these lists can use each item without a check and an
// emptiness test counts real entries.
void Store::afterRead() { dropNulls(timedStoreItems, webStorePurchaseGrants); }

void FeaturedOffer::describe(TypeDescription<FeaturedOffer>& type) {
    type.field("id", &FeaturedOffer::id)
        .field("storeItemIds", &FeaturedOffer::storeItemIds)
        .field("link", &FeaturedOffer::link)
        .field("startTime", &FeaturedOffer::startTime)
        .field("endTime", &FeaturedOffer::endTime)
        .field("metadata", &FeaturedOffer::metadata);
}

void FeaturedOffer::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("imageUrl", &MetaData::imageUrl).field("sale", &MetaData::sale).field("tag", &MetaData::tag);
}

void FeaturedOffer::MetaData::Tag::describe(TypeDescription<Tag>& type) {
    type.field("id", &Tag::id).field("color", &Tag::color);
}

// The tag's own name wins if it has an id; otherwise the general word for a sale is shown. Length
// is measured after translation and in UTF-16 units, not bytes, so accented or non-Latin names are
// not cut early. Up to 12 units stay whole; a longer name keeps 9 and gets three dots, 12 again:
// "WINTER SPECIAL" becomes "WINTER SP...".
std::string FeaturedOffer::getFeaturedTagName() const {
    // Also guards the read of metadata.tag in the choice below.
    const bool hasOwnName = metadata.tag && !metadata.tag->id.empty();
    const std::string name =
        hasOwnName ? localized("featuredOffers.tagName-" + metadata.tag->id) : localized("common.sale");
    return utf16Length(name) > 12 ? std::string(utf16Prefix(name, 9)) + "..." : name;
}

// Decided apart from the name: a tag with an id but no colour keeps its own name and takes the
// default colour.
Color FeaturedOffer::getFeaturedTagColor() const {
    return htmlColor(metadata.tag && !metadata.tag->color.empty() ? metadata.tag->color : "#ff2b00");
}

void InterstitialItem::describe(TypeDescription<InterstitialItem>& type) {
    using Record = InterstitialItem;
    type.field("interstitialId", &Record::interstitialId)
        .field("locKey", &Record::locKey)
        .field("imageUrl", &Record::imageUrl)
        .field("version", &Record::version)
        .field("description", &Record::description);
}

// Takes over the fields of InterstitialItem but registers no variant name for itself.
void PurchaseableInterstitialItem::describe(TypeDescription<PurchaseableInterstitialItem>& type) {
    type.base<InterstitialItem>()
        .field("storeItemId", &PurchaseableInterstitialItem::storeItemId)
        .field("expirationTime", &PurchaseableInterstitialItem::expirationTime);
}

// Adds no fields; what it brings is the variant name under which it can stand in for an
// InterstitialItem, on top of the fields inherited through both bases.
void BuyNowInterstitialItem::describe(TypeDescription<BuyNowInterstitialItem>& type) {
    type.base<PurchaseableInterstitialItem>().variantOf<InterstitialItem>("BuyNowInterstitialItem");
}

// Defaulted here and not in the class, so the destruction of the members is compiled in this file.
InterstitialItem::~InterstitialItem() = default;
PurchaseableInterstitialItem::~PurchaseableInterstitialItem() = default;

// The description carries its own text as JSON, unlike the texts of BuyNowInterstitialItem, which
// are looked up by key.
std::string InterstitialItem::localizedDescription() const { return LocManager::getStringFromJson(description); }

std::string InterstitialItem::localizedImageUrl() const {
    return getLocalizedImageUrl(LocManager::instance()->currentLanguage());
}

// Fills in every "{lang}", not just the first: with "de", "a/{lang}/b_{lang}.png" becomes
// "a/de/b_de.png". An address without the mark comes back unchanged.
std::string InterstitialItem::getLocalizedImageUrl(const std::string& language) const {
    constexpr std::string_view place = "{lang}";
    std::string url = imageUrl;
    // The search goes on behind the inserted text, so what was just put in is not searched again
    // and the loop ends whatever the language string contains.
    for (std::size_t at = 0; (at = url.find(place, at)) != url.npos; at += language.size())
        url.replace(at, place.size(), language);
    return url;
}

// The three texts hang on the store item's id, not on interstitialId. For an item "x" the keys are
// "interstitial.x", "interstitial.x-desc" and "interstitial.x-badge", and all three have to exist
// in the string tables.
std::string BuyNowInterstitialItem::title() const { return localized("interstitial." + storeItemId); }
std::string BuyNowInterstitialItem::interstitialDescription() const {
    return localized("interstitial." + storeItemId + "-desc");
}
std::string BuyNowInterstitialItem::promo() const { return localized("interstitial." + storeItemId + "-badge"); }
