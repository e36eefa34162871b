/*
 * Decides by time left whether an offer is advertised. One with both a start and an end runs to
 * that end, and any other lasts as long as its longest-lasting item on show. The game data does
 * the final choosing, given shouldShowOffer as its test and two unlock flags.
 */
#include "game/features/store/widgets/FeaturedOffers.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"

bool shouldShowStoreItemDefn(const StoreItemDefn* item) {
    if (!item || item->storeItemType != "specialOffer" || !item->expirationDT) return false;
    if (item->metadata.hidden && currentUser()->store->offers.contains(item->storeItemId)) return false;
    return item->expirationDT->toInstant() > TimeUtil::now();
}

Duration offerDuration(const FeaturedOffer& offer) {
    const Instant now = TimeUtil::now();
    // Negative once the end has passed; shouldShowOffer treats that like zero.
    if (offer.startTime && offer.endTime)
        return offer.isSeasonPass && !isSeasonPassForSale() ? Duration::zero() : *offer.endTime - now;
    // Starting from now gives zero when no item is on show. Items that end in 2 and 5 hours give 5
    // hours.
    Instant latest = now;
    for (const std::string& id : offer.storeItemIds) {
        const auto item = service<StoreServiceApi>().getItemDefn(id);
        if (shouldShowStoreItemDefn(item.get())) latest = std::max(latest, item->expirationDT->toInstant());
    }
    return latest - now;
}

bool shouldShowOffer(const FeaturedOffer& offer) {
    // An offer whose start is exactly now still counts as yet to come.
    const bool isYetToCome = offer.startTime && offer.endTime && *offer.startTime >= TimeUtil::now();
    return !isYetToCome && offerDuration(offer) > Duration::zero();
}

std::vector<std::shared_ptr<FeaturedOffer>> activeFeaturedOffers() {
    return currentGameData()->getActiveFeaturedOffers(
        *currentUser(), isFeatureUnlocked(CueSchoolUnlock::StoreKrellPass),
        isFeatureUnlocked(CueSchoolUnlock::StoreSpecialOffers), shouldShowOffer);
}
