// What the screens of rewards are opened with; `co_await runModal(path, data)` ends when the player has left one.
// The modal that unlocks a case takes its slot's index, an `int`.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/features/rewards/api/RewardServiceApi.h"

// TemplatePaths::OpenMysteryRewards: a case on its stage.
struct OpenMysteryRewardsLoadData {
    std::optional<BagType> mysteryBagType = {};
    RewardGrants rewardGrants = {};                // the screen claims these
    std::vector<RewardedItem> rewardedItems = {};  // these are his already
    std::string locationOpened = {}, rewardSource = {};
    std::string analyticsMetaData = {};  // the id of the offer or the tournament
    bool sendAnalytics = true, immediatelyEarnedBag = true;
    std::optional<Promise<bool>> donePromise = {};  // resolved as he leaves
};

// TemplatePaths::PurchasedItemModal: what he has got without a case, one thing after the other.
struct PurchasedItemLoadData {
    RewardedItem rewardItem = {};
    std::string title = {};  // empty: that of an award
    std::string locationAwarded = {};
    std::string metaData = {};                      // the id of the checkpoint challenge
    std::optional<Promise<bool>> donePromise = {};  // resolved after the last item
};

// On the event bus.
struct PurchasedItemModalClosedEvent {};

// TemplatePaths::CurrencyInfoModal
struct CurrencyInfoLoadData {
    CurrencyType currencyType{};
    int amount = 0;
};

// TemplatePaths::MysteryBagInfoModal
struct MysteryBagInfoLoadData {
    BagType bagType{};
    int tour = 1;
    bool isStoreBag = false;
};

// TemplatePaths::TableInfoModal
struct TableInfoLoadData {
    std::string tableId;
    std::int64_t amount = 0;  // of its shards
};
