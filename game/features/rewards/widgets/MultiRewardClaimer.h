// Shows all that one purchase has brought, one after the other: first what needs no opening, then each case.
//
//     co_await MultiRewardClaimer(*storeItem, result.rewardedItems).run();
#pragma once
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/online/models/RewardedItem.h"

struct StoreItemDefn;

class MultiRewardClaimer {
public:
    static constexpr const char* betweenModalsLock = "BETWEEN_MODALS_LOCK";

    // The n-th item belongs to the store item's n-th reward id; one without such an id goes by its own.
    MultiRewardClaimer(const StoreItemDefn& storeItemDefn, std::vector<RewardedItem> rewardedItems,
                       std::string featuredOfferId = {});
    explicit MultiRewardClaimer(std::vector<RewardedItem> rewardedItems, std::string featuredOfferId = {});

    // Never rejected. The claimer needn't outlive the call.
    Promise<> run() const;

private:
    std::vector<RewardedItem> rewards;
    std::string featuredOfferId;
};
