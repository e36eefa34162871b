/*
 * Turns grants and already given items into a queue of reward parts and feeds them to the stage.
 * Loading shows an estimated count and starts `fillQueue`, which claims the grants and then
 * corrects the count. From then on taps take one part each after the lid's delay, or `onOpenAll`
 * takes all that are left. Currency from grants is also kept in `gains`, while `balances` holds
 * the pause on the currency bar until the screen has closed and the coins have flown.
 */
#include "game/features/rewards/screens/OpenMysteryRewardsModalController.h"

#include "engine/graphics/Camera.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/screens/OpenCaseSceneManager.h"
#include "game/features/rewards/screens/RewardAnalytics.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/flow/GameAssetManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/ui/framework/UIManager.h"

static constexpr float lidSeconds = 0.2f;

// An estimate from before the claim. Only grants of a case state a number: two of them with 3 and
// 2 rewards beside a grant of another kind give 5.
static int numberOfRewardsIn(const RewardGrants& grants) {
    int count = 0;
    for (const auto& grant : grants)
        if (const auto* const ofCase = dynamic_cast<MysteryBoxRewardGrant*>(grant.get()))
            count += ofCase->numberOfRewards;
    return count;
}

// Currencies fly from where the case has stood, and the balances run up as they arrive.
static Task<> flyHome(std::vector<RewardPart::Currency> gains,
                      [[maybe_unused]] std::shared_ptr<CurrencyBarPause> untilTheyLand, Ref<UIView> stage) {
    // The pause is only held, not used: as a parameter it lives as long as this coroutine, so the
    // bar is released when the flights are over. `allSettled` waits for failed flights too.
    if (stage) co_await stage->closed();
    std::vector<Promise<>> flights;
    for (const auto& [currency, count] : gains)
        if (currency == CurrencyType::Virtual || currency == CurrencyType::Premium)
            flights.push_back(PoolUIUtil::flyToBalance(nullptr, count, currency));
    co_await allSettled(flights);
}

void OpenMysteryRewardsModalController::describe(TypeDescription<OpenMysteryRewardsModalController>& type) {
    using C = OpenMysteryRewardsModalController;
    type.name("OpenMysteryRewardsModalController")
        .base<UIScreen>()
        .field("stage", &C::stage, required)
        .operation("onChestTapped", &C::onChestTapped)
        .operation("onOpenAll", &C::onOpenAll)
        .operation("onExitPressed", &C::onExitPressed);
}

void OpenMysteryRewardsModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<OpenMysteryRewardsLoadData>();
    stage->setBagType(data.mysteryBagType);
    stage->setItemsReceived(numberOfRewardsIn(data.rewardGrants));
    // Made before the claim starts, so that the new balance doesn't show early. Items given
    // without grants need no pause.
    if (!data.rewardGrants.empty()) balances = std::make_shared<CurrencyBarPause>();
    RewardAnalytics::reportGivenItems(data);
    fillQueue().forget();
}

// The stage hides the menus' table, which takes as long to draw as the stage itself.
void OpenMysteryRewardsModalController::didShow() {
    UIScreen::didShow();
    const auto* const table = CustomTablesSceneManager::instance();
    Camera* const camera = table ? table->tableCamera() : nullptr;
    // A camera that is already off is left alone, so this screen won't switch on what it didn't
    // switch off.
    if (!camera || !camera->enabled() || loadState() != LoadState::DONE_LOADING) return;
    camera->setEnabled(false);
    // Tied to the loaded life of the screen, so the table comes back by whichever way the screen
    // ends.
    whileLoaded().lifeToken().onCancel(*camera, [camera] { camera->setEnabled(true); });
}

Task<> OpenMysteryRewardsModalController::fillQueue() {
    try {
        co_await claimGrants();
    } catch (const Exception&) {
        // The stage shows the failure, and the queue isn't filled further. The way out still
        // works.
        if (isAlive()) stage->setFailed();
        co_return;
    }
    if (!isAlive()) co_return;
    // Items are merged first, so that they are split into parts once as a whole. They follow the
    // claimed ones in the queue and add nothing to `gains`.
    RewardedItem given;
    for (const RewardedItem& item : loadData<OpenMysteryRewardsLoadData>().rewardedItems)
        RewardUtil::aggregateRewardedItem(given, item);
    enqueue(given);
    stage->setItemsReceived(countRewards());
    showRemaining();
}

// Without the prize that a video would bring.
int OpenMysteryRewardsModalController::countRewards() const {
    return static_cast<int>(
        std::ranges::count_if(queue, [](const RewardPart& part) { return !part.as<RewardPart::Prize>(); }));
}

void OpenMysteryRewardsModalController::showRemaining() { stage->setRewardsRemaining(countRewards(), queue.empty()); }

Task<> OpenMysteryRewardsModalController::claimGrants() {
    // A copy, because it is used again after the wait for the claim.
    const OpenMysteryRewardsLoadData data = loadData<OpenMysteryRewardsLoadData>();
    if (data.rewardGrants.empty()) co_return;
    std::vector<std::int64_t> ids;
    for (const auto& grant : data.rewardGrants) ids.push_back(grant->grantId);
    RewardServiceApi& rewards = service<RewardServiceApi>();
    // All grants go in one request, under the reason of the first.
    for (const ClaimedRewardGrant& claimed :
         co_await rewards.claimGlobalRewardGrants(ids, data.rewardGrants.front()->reason)) {
        enqueue(claimed.rewardedItem);
        for (const RewardPart& part : RewardPart::allOf(claimed.rewardedItem))
            if (const auto* const currency = part.as<RewardPart::Currency>()) gains.push_back(*currency);
        RewardAnalytics::reportOpened(data, claimed.rewardedItem);
    }
}

void OpenMysteryRewardsModalController::enqueue(const RewardedItem& item) {
    std::ranges::copy(RewardPart::allOf(item), std::back_inserter(queue));
    // Tables start to download as soon as they are known; nothing here waits for them.
    for (const TablePack& pack : item.tablePacks)
        if (!pack.table.empty()) GameAssetManager::instance()->downloadTableIfNeeded(pack.table).done();
}

void OpenMysteryRewardsModalController::onChestTapped() {
    // Each waiting tap has claimed a card. With 2 parts left, two quick taps are taken and a third
    // is ignored; while the queue is still empty every tap is.
    if (tapsUnderWay >= std::ssize(queue)) return;
    ++tapsUnderWay;
    stage->playOpenCaseAnim();
    delayedCall(whileLoaded(), lidSeconds, [this] { revealNext(); });
}

void OpenMysteryRewardsModalController::revealNext() {
    // Lowered before the check, so the number returns to 0 even when the queue was emptied during
    // the delay.
    --tapsUnderWay;
    if (queue.empty()) return;  // he has opened all meanwhile
    // Revealed before the pop, since the stage gets a reference to the entry in the queue.
    stage->revealItem(queue.front());
    queue.pop_front();
    showRemaining();
}

void OpenMysteryRewardsModalController::onOpenAll() {
    if (queue.empty()) return;
    stage->revealAll({queue.begin(), queue.end()});
    // Taps still waiting for the lid then find an empty queue and reveal nothing twice.
    queue.clear();
    showRemaining();
}

void OpenMysteryRewardsModalController::onExitPressed() {
    if (const auto& done = loadData<OpenMysteryRewardsLoadData>().donePromise) done->resolve(true);
    // Both members are emptied by the exchange, so a second call can't send the same coins again.
    // Without grants there is no pause and nothing flies.
    if (balances) flyHome(std::exchange(gains, {}), std::exchange(balances, nullptr), this).forget();
    dismiss();
}

Promise<> OpenMysteryRewardsModalController::onBackButton() {
    // Ignored until loading is done. After that it leaves directly, past whatever the stage still
    // had to show as unlocked.
    if (loadState() == LoadState::DONE_LOADING) onExitPressed();
    return Promise<>::resolved();
}
