/*
 * Shows the prizes and the choice between two shots. afterLoad takes the load data and picks a
 * look: collecting if the last shot hit a ring, otherwise playing, buying or watching a video.
 * didShow then either plays the award or reports at once that nothing is left to show. The counts
 * in the load data date from the opening, whereas won rings and video limits are read from the
 * current user. Playing and quitting both go through leaveBy, which dismisses the modal before
 * calling back.
 */
#include "game/features/luckyshot/screens/LuckyShotModalController.h"

#include "engine/async/Wait.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"

// ---- LuckyShotRewardWidget ----

void LuckyShotRewardWidget::describe(TypeDescription<LuckyShotRewardWidget>& type) {
    type.name("LuckyShotRewardWidget")
        .base<Component>()
        .field("rewardImages", &LuckyShotRewardWidget::rewardImages)
        .field("coinPile", &LuckyShotRewardWidget::coinPile);
}

// Fills the cells with the reward first and its cases after it. The list is cut or padded to the
// number of cells: with three cells, one coin reward and one case, the third cell gets an empty
// pointer; a fourth prize would be dropped.
void LuckyShotRewardWidget::SetData(const LuckyShotRewardItemDefn& reward, bool claimed) {
    DisplayRewards shown = reward.reward ? RewardUtil::GetRewards(*reward.reward) : DisplayRewards();
    for (const std::string& id : reward.rewardIds)
        shown.push_back(
            std::make_shared<CaseReward>(id, RewardUtil::nullableBagTypeFromRewardId(id).value_or(BagType::platinum)));
    shown.resize(rewardImages.size());
    for (std::size_t cell = 0; cell < shown.size(); ++cell) {
        rewardImages[cell]->setData(shown[cell]);
        const auto* const currency = dynamic_cast<const CurrencyReward*>(shown[cell].get());
        // Raised after setData, so that the ring's own coin pile replaces the picture for virtual
        // currency. Other prizes keep theirs.
        if (coinPile && currency && currency->currencyType == CurrencyType::Virtual)
            rewardImages[cell]->onSetSprite.raise(coinPile);
    }
    showState(claimed ? "claimed" : "");
}

void LuckyShotRewardWidget::showState(const std::string& look) {
    for (const auto& image : rewardImages) image->getComponent<Looks>()->setLook(look);
}

// A shot may have won cases without a main item; an empty item then stands in, and the cases are
// passed separately.
Promise<> LuckyShotRewardWidget::playAwardAnimation(const LuckyShotReward& currentReward) {
    return PoolUIUtil::playAwardAnimations(
        rewardImages, currentReward.rewardedItem.value_or(RewardedItem()),
        {.rewardedBagItems = currentReward.rewardedBagItems, .location = "corvane-shot"});
}

// ---- LuckyShotModalController ----

using Modal = LuckyShotModalController;

// The operations are bound by these names, private methods included, so a handler without a caller
// in the class is still in use.
void LuckyShotModalController::describe(TypeDescription<LuckyShotModalController>& type) {
    type.name("LuckyShotModalController")
        .base<UIScreen>()
        .field("screens", &Modal::screens, required)
        .field("shotsRemainingText", &Modal::shotsRemainingText, required)
        .field("shotsRemainingLabel", &Modal::shotsRemainingLabel, required)
        .field("purchaseShotsText", &Modal::purchaseShotsText, required)
        .field("rewardItems", &Modal::rewardItems)
        .field("watchVideoButtonController", &Modal::watchVideoButtonController, required)
        .field("onRingLit", &Modal::onRingLit)
        .operation("handleOnPlay", &Modal::handleOnPlay)
        .operation("handleOnQuit", &Modal::handleOnQuit)
        .operation("handleOnPurchase", &Modal::handleOnPurchase)
        .operation("onClickingNoThanksBtn", &Modal::onClickingNoThanksBtn)
        .operation("onClickingWatchAnAdForFreeShotBtn", &Modal::onClickingWatchAnAdForFreeShotBtn);
}

void LuckyShotModalController::afterLoad() {
    UIScreen::afterLoad();
    // Has to come before the setters below, all of which read it.
    data = loadData<LoadData>();
    watchVideoButtonController->Init(WatchToEarnLocation::LUCKY_SHOT, true, {},
                                     [self = Ref<Modal>(this)](const RewardedItem&) {
                                         if (self) self->onClaimingWatchAndEarnReward();
                                     });
    setShotsRemaining();
    setPurchaseShots();
    // Negative both for a miss and when no shot came before, so either leads straight to the
    // choice. After a hit the prizes shown are those of the shot just taken, which may be of
    // another type than the next.
    if (rewardedIndex() < 0) return invokeRelevantScreen(false);
    screens->setLook("collect");
    setRewardItems(data.CurrentReward->shotType, rewardedIndex());
}

void LuckyShotModalController::didShow() {
    UIScreen::didShow();
    // Collecting waits until the modal is visible. Without a prize the callback runs at once, as
    // the game mode holds the balances back after a miss too.
    rewardedIndex() < 0 ? data.CollectedCallback() : collect().forget();
}

void LuckyShotModalController::setShotsRemaining() {
    // Free shots hide paid ones: 2 free and 5 paid show "2" with the free plural label, 0 free and
    // 1 paid show "1" with the singular. A negative paid count shows as 0.
    const int count = data.FreeShots >= 1 ? data.FreeShots : std::max(data.PaidShots, 0);
    shotsRemainingText->setText(std::to_string(count));
    const std::string kind = data.FreeShots >= 1 ? "luckyShot.left-free" : "luckyShot.left";
    shotsRemainingLabel->setText(localized(count == 1 ? kind : kind + "-plural"));
}

void LuckyShotModalController::setPurchaseShots() {
    paidShotStoreItemDefn = storeService().getItemDefn(paidShotsStoreId);
    // Without the store item the button keeps its text, and buyShots answers a click with an
    // error.
    if (!paidShotStoreItemDefn) return;
    const int quantity = StoreUIUtil::getNonSaleItemQuantity(*paidShotStoreItemDefn,
                                                             StoreItemDefn::MetaData::ItemInfo::ItemType::LuckyShots);
    purchaseShotsText->setText(localized(
        "luckyShot.play.button-buy", {{"quantity", std::to_string(quantity)},
                                      {"price", StoreUIUtil::getStoreItemButtonText(*paidShotStoreItemDefn, true)}}));
}

// The ring that clears the target has brought all of them back: while it is collected, the others stay won.
void LuckyShotModalController::setRewardItems(LuckyShotType shotType, int rewardedRing) {
    const auto prizes = service<LuckyShotServiceApi>().getRewards();
    const std::set<int>& achieved = currentUser()->luckyShotUserData->targetIndexesAchieved;
    // Right after a hit the set should hold at least that ring, so an empty one means that the
    // target was cleared and started anew.
    const bool hasClearedTarget = rewardedRing >= 0 && achieved.empty();
    bool goesOn = true;
    for (int ring = 0; ring < std::ssize(rewardItems); ++ring) {
        const auto prize = std::ranges::find_if(prizes, [&](const auto& one) {
            return one->difficultyLevel == data.CurrentLuckyShotData->config.difficultyLevel &&
                   one->shotType == shotType && one->ringIndex == ring;
        });
        // Once false it stays false, so the first ring without a prize hides all further ones too.
        // With maxTargetRings 3, the widget for ring 3 is switched off even if a prize is defined
        // for it.
        goesOn = goesOn && prize != prizes.end() && ring < data.CurrentLuckyShotData->maxTargetRings;
        rewardItems[ring]->object().setActive(goesOn);
        if (goesOn)
            rewardItems[ring]->SetData(**prize, ring != rewardedRing && (hasClearedTarget || achieved.contains(ring)));
    }
}

// Lights the ring, plays the award, marks the ring as claimed and then moves on to the choice. The
// pauses run on unscaled time and are tied to the modal's being loaded.
Task<> LuckyShotModalController::collect() {
    const auto pause = [life = whileLoaded().lifeToken()](float time) {
        return seconds(time, TimeKind::unscaled, life);
    };
    // A ring beyond the last widget uses the last one: with four widgets, ring 5 is shown at
    // position 3.
    LuckyShotRewardWidget& won = *rewardItems.at(std::min<std::size_t>(rewardedIndex(), rewardItems.size() - 1));
    // Covers the 0.3 and 1.2 seconds around the lighting, and is released before the award
    // animation starts.
    InputLock lock = lockInput(luckyShotClaimRewardLockId, LockVisual::none);
    co_await pause(secondsBeforeRingLights);
    won.showState("ready");
    onRingLit.raise();
    co_await pause(secondsOfLitRing);
    lock.release();

    // The callback lets the game mode release the balances, so it must follow the animation and
    // not precede it.
    co_await won.playAwardAnimation(*data.CurrentReward).then(whileLoaded(), data.CollectedCallback);
    won.showState("claimed");
    co_await pause(secondsOfCheckmark);
    invokeRelevantScreen(false);
}

// ---- the choice ----

bool LuckyShotModalController::canDisplayWatchButton() {
    const WatchAndEarnUserData& videos = *currentUser()->watchAndEarnUserData;
    // The limit is exclusive: with a maximum of 3, the button is gone once 3 videos have been
    // watched.
    return videos.enabledOnLuckyShotScreen &&
           videos.luckyShotAdsWatched < currentGameData()->maxLuckyShotAdVideosPerEvent();
}

const char* LuckyShotModalController::getScreenToDisplay(bool canWatch, bool goToWatch) const {
    // The order matters: free shots come before everything, then a requested video, then paid
    // shots, then buying. With 0 free, 2 paid and a video available the look is "play orWatch", or
    // "watch" once the player asks for it. A request without an available video is ignored.
    if (data.FreeShots >= 1) return "play";
    if (canWatch && goToWatch) return "watch";
    if (data.PaidShots >= 1) return canWatch ? "play orWatch" : "play";
    return canWatch ? "buy orWatch" : "buy";
}

// The prizes are those of the shot that is on offer.
void LuckyShotModalController::invokeRelevantScreen(bool goToWatch) {
    const bool canWatch = canDisplayWatchButton();
    screens->setLook(getScreenToDisplay(canWatch, goToWatch));
    // A video earns a free shot, so its screen shows the free prizes. The -1 says that no ring is
    // being collected, so rings are marked by the achieved set alone.
    setRewardItems(data.FreeShots >= 1 || (canWatch && goToWatch) ? LuckyShotType::free : LuckyShotType::paid, -1);
}

void LuckyShotModalController::onClaimingWatchAndEarnReward() {
    // Reads the current user, since data.FreeShots still holds the count from when the modal
    // opened. If the free shot has not arrived, the modal stays.
    if (currentUser()->luckyShotUserData->freeShotsRemaining > 0) handleOnPlay();
}

void LuckyShotModalController::leaveBy(const std::function<void()>& way) {
    // Ignores clicks while the modal is not fully loaded.
    if (loadState() != LoadState::DONE_LOADING) return;
    dismiss();
    way();
}

// Leads straight into the shot after a successful purchase. isAlive is asked after each wait,
// because the modal may have gone in the meantime and handleOnPlay would then use a dead object.
Task<> LuckyShotModalController::buyShots() {
    if (!paidShotStoreItemDefn) co_return showPurchaseError();
    if (!co_await canPayFor(paidShotStoreItemDefn) || !isAlive()) co_return;
    // Held to the end of the function, so it spans the whole purchase.
    const InputLock lock = lockInput(LUCKY_SHOT_PURCHASE_LOCK);
    if (co_await rewardsOf(purchase(paidShotStoreItemDefn)) && isAlive()) handleOnPlay();
}
