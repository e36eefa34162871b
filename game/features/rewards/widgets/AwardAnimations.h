// Shows the player what a claim has brought: currencies fly from the cells that showed them to their counters, items
// come in a modal, and cases are opened one after the other.
//
//     const CurrencyBarPause pause;
//     const auto claimed = co_await rewards.claimGlobalRewardGrants(ids, reason);
//     co_await PoolUIUtil::playAwardAnimations({firstCell, secondCell}, claimed[0].rewardedItem);
//
// None of these promises is ever rejected.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Cancellation.h"
#include "engine/base/Ref.h"
#include "game/online/models/RewardedItem.h"

class CurrencyBarController;
class GlobalRewardImage;
class RectTransform;

// Holds the balances of a currency bar still for as long as it exists; then they run to the server's numbers.
class [[nodiscard("the pause ends with this object")]] CurrencyBarPause {
public:
    explicit CurrencyBarPause(CurrencyBarController* bar = nullptr);  // none: that of the menus, if there is one
    CurrencyBarPause(const CurrencyBarPause&) = delete;
    ~CurrencyBarPause();

private:
    Ref<CurrencyBarController> bar;
};

namespace PoolUIUtil {

constexpr const char* PLAY_CURRENCY_ANIMATIONS = "PLAY_AWARD_ANIMATIONS";  // the lock, while currencies fly

using RewardImages = std::vector<Ref<GlobalRewardImage>>;

struct AwardOptions {
    std::vector<RewardedItem> rewardedBagItems = {};  // one for each case; without them the item itself is the case's
    std::string location = {}, metaData = {};         // for analytics
    CurrencyBarController* currencyBarController = nullptr;  // in place of the menus'
    CancellationToken cancellation = {};                     // ends the caller's wait, not the show
};

Promise<> playAwardAnimations(RewardImages rewardImages, RewardedItem rewardedItem, AwardOptions options = {});

// What flies is taken out of the item. Where the currency has no counter in sight, nothing flies.
Promise<> playCurrencyAwardAnimation(GlobalRewardImage& rewardImage, RewardedItem& rewardedItem, float animDelay = 0,
                                     CurrencyBarController* currencyBarOverride = nullptr);
using CurrencyAnimation = std::function<Promise<>(RectTransform* origin, int quantity, CurrencyType type)>;
Promise<> playCurrencyAwardAnimation(std::optional<CurrencyType> currencyType, int quantity, RectTransform* originPoint,
                                     float animDelay, CurrencyAnimation animationDelegate);

// To its balance in the menus' bar, if that is in sight; without an origin from the middle of the screen.
Promise<> flyToBalance(RectTransform* origin, std::int64_t amount, CurrencyType currency);

// These show nothing for an item that holds nothing.
Promise<> playModalAnimations(RewardedItem rewardedItem, std::string locationAwarded = {}, std::string metaData = {});
Promise<> playCaseAnimation(RewardedItem bagRewardedItem, BagType bagType, std::string location,
                            std::string rewardSource);
// First those that have a cell, in the order of the cells.
Promise<> playCaseAnimations(const RewardImages& rewardImages, std::vector<RewardedItem> rewardedBagItems,
                             std::string location);

}  // namespace PoolUIUtil
