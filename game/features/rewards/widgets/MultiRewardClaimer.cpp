/*
 * Shows a list of rewards one after the other, each in a popup that must close before the next one
 * opens. The constructors prepare the list: ids from the store item are put in, empty rewards are
 * dropped and cases moved to the end. `run` hands copies to a coroutine, which therefore does not
 * need the claimer to stay alive.
 */
#include "game/features/rewards/widgets/MultiRewardClaimer.h"

#include "engine/async/Task.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLock.h"

namespace {

std::vector<RewardedItem> underIds(std::vector<RewardedItem> items, const std::vector<std::string>& ids) {
    // Pairs by position, and items beyond the shorter list keep their ids. This must come before
    // the sorting, since the id decides whether an item is a case.
    for (std::size_t i = 0; i < std::min(items.size(), ids.size()); ++i) items[i].id = ids[i];
    return items;
}

ViewPromise openReveal(UIManager& ui, const RewardedItem& item, const std::string& featuredOfferId) {
    const std::optional<BagType> bagType = RewardUtil::nullableBagTypeFromRewardId(item.id);
    // An id without a bag type is no case and gets the plain modal.
    if (!bagType)
        return ui.loadViewIntoLayer(TemplatePaths::PurchasedItemModal, LayerType::Popups,
                                    PurchasedItemLoadData{item, localized("purchase.items-purchased-title")});
    const std::string source = featuredOfferId.empty() ? "store" : "featured-offer";
    return ui.loadViewIntoLayer(TemplatePaths::OpenMysteryRewards, LayerType::Popups,
                                OpenMysteryRewardsLoadData{bagType, {}, {item}, source, source, featuredOfferId});
}

Task<> showInTurn(std::vector<RewardedItem> rewards, std::string featuredOfferId, Ref<UIManager> ui) {
    for (const RewardedItem& item : rewards) {
        // Checked before each item, as the UI may have gone while the last popup was open.
        if (!ui) co_return;
        try {
            InputLock lock(MultiRewardClaimer::betweenModalsLock);
            const Ref<UIView> view = co_await openReveal(*ui, item, featuredOfferId);
            // The lock covers the gap until the popup is there. Held any longer, it would keep the
            // player from closing what is awaited next.
            lock.release();
            if (view) co_await view->closed();
        } catch (const Exception&) {  // it is his all the same, and the next one may still show
        }
    }
}

}  // namespace

MultiRewardClaimer::MultiRewardClaimer(const StoreItemDefn& storeItemDefn, std::vector<RewardedItem> rewardedItems,
                                       std::string featuredOfferId)
    : MultiRewardClaimer(underIds(std::move(rewardedItems), storeItemDefn.rewardIds), std::move(featuredOfferId)) {}

MultiRewardClaimer::MultiRewardClaimer(std::vector<RewardedItem> rewardedItems, std::string featuredOfferId)
    : rewards(std::move(rewardedItems)), featuredOfferId(std::move(featuredOfferId)) {
    std::erase_if(rewards, [](const RewardedItem& item) { return item.getNumberOfRewards() == 0; });
    // Case A, cash, case B, cue becomes cash, cue, case A, case B: the order within both groups is
    // kept.
    std::ranges::stable_partition(
        rewards, [](const RewardedItem& item) { return !RewardUtil::nullableBagTypeFromRewardId(item.id); });
}

Promise<> MultiRewardClaimer::run() const { return showInTurn(rewards, featuredOfferId, UIManager::instance()); }
