/*
 * Decides whether the season's pass can be sold and opens the purchase modal. Both functions read
 * the current user's active entry afresh, so a user must be present.
 */
#include "game/features/season/widgets/SeasonPassOffer.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

bool isSeasonPassForSale() {
    const auto& entry = currentUser()->rewardSeason->activeEntry;
    // The order matters: entry and configuration are checked before the store item's id is read
    // from them.
    return entry && entry->config && !entry->boughtSeasonPass &&
           service<StoreServiceApi>().getItemDefn(entry->config->passPriceStoreItemId);
}

void offerSeasonPass() {
    const auto& season = currentUser()->rewardSeason;
    // offerSeasonPass doesn't ask the store again, unlike isSeasonPassForSale.
    if (!season->activeEntry || !season->activeEntry->config)
        showPurchaseError();
    else if (season->activeEntry->boughtSeasonPass)
        tellPlayer("rewardSeason.message.already-purchased-pass", "common.alert").done();
    else
        openModal(TemplatePaths::SeasonPassPurchaseScreen, season);
}
