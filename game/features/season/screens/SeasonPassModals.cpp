/*
 * Sells the season's pass in a modal and shows a mission's progress in a toast. On loading, the
 * modal takes the season from the player's data, fills in the prices from the store and lets the
 * periodic ping keep its buttons in step with the season's end. Both buy buttons lead to
 * onPurchaseConfirmed(), with isBuying as the guard that they and updateButtons() share. The toast
 * is filled by onShow(), after which run() alone times its stay and keeps the flag that
 * getIsShowing() reports.
 */
#include "game/features/season/screens/SeasonPassModals.h"

#include "engine/async/Wait.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/lists/TweenSlider.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Modal = SeasonPassPurchaseController;

RewardSeasonServiceApi& seasons() { return service<RewardSeasonServiceApi>(); }

// An item that the store doesn't know gives the text "unavailable" instead of a price.
std::string priceOf(const std::shared_ptr<StoreItemDefn>& item) {
    return item ? StoreUIUtil::getStoreItemButtonText(*item, true) : localized("missions.label.unavailable");
}

// Counts the stages from the bundle's first reward alone. A missing item, an empty list or an
// unknown reward gives 0, so the label then reads "+0".
int stagesIn(const std::shared_ptr<StoreItemDefn>& bundle) {
    if (!bundle || bundle->rewardIds.empty()) return 0;
    const auto reward = service<RewardServiceApi>().rewardItemFromRewardId(bundle->rewardIds.front());
    return reward ? reward->rewardSeasonStageUnlocks : 0;
}

// The factor is made into text first and passed as itemMult, which lets each translation place it
// where it belongs.
std::string perkText(const char* key, float factor) {
    return localized(key, {{"itemMult", formatText("{0}x", factor)}});
}

}  // namespace

void SeasonPassPurchaseController::describe(TypeDescription<SeasonPassPurchaseController>& type) {
    type.name("SeasonPassPurchaseController")
        .base<UIScreen>()
        .field("backgroundImage", &Modal::backgroundImage, required)
        .field("backgroundLogoImage", &Modal::backgroundLogoImage, required)
        .field("logoImage", &Modal::logoImage, required)
        .field("titleLabel", &Modal::titleLabel, required)
        .field("pinBagPerkDescriptionLabel", &Modal::pinBagPerkDescriptionLabel, required)
        .field("bagOpenPerkDescriptionLabel", &Modal::bagOpenPerkDescriptionLabel, required)
        .field("bundleDescriptionLabel", &Modal::bundleDescriptionLabel, required)
        .field("rankBoostText", &Modal::rankBoostText, required)
        .field("standardButtonPriceLabel", &Modal::standardButtonPriceLabel, required)
        .field("bundledButtonPriceLabel", &Modal::bundledButtonPriceLabel, required)
        .field("standardPurchaseButton", &Modal::standardPurchaseButton, required)
        .field("bundledPurchaseButton", &Modal::bundledPurchaseButton, required)
        .operation("onPurchase", &Modal::onPurchase)
        .operation("onBundlePurchase", &Modal::onBundlePurchase)
        .operation("onInformationalPressed", &Modal::onInformationalPressed);
}

void SeasonPassPurchaseController::afterLoad() {
    UIScreen::afterLoad();
    const auto& entry = loadData<std::shared_ptr<RewardSeasonUserData>>()->activeEntry;
    // Stops the loading here, because the other methods read season without testing it.
    if (!entry || !entry->config) throw Exception("no season runs whose pass could be sold");
    // Shared ownership keeps this configuration alive while the modal is open, so the player buys
    // for the season he was shown even if his active entry changes meanwhile.
    season = entry->config;
    titleLabel->setText(season->localizedTitle());
    backgroundImage->showOrDefault(season->metadata.headerImageUrl);
    backgroundLogoImage->showOrDefault(season->metadata.headerLogoImageUrl);
    logoImage->showOrDefault(season->metadata.logoImageUrl);
    pinBagPerkDescriptionLabel->setText(
        perkText("rewardSeason.purchase.perk-fastComplete", seasons().getPinPerkMult()));
    bagOpenPerkDescriptionLabel->setText(
        perkText("rewardSeason.purchase.perk-fastTimers", seasons().getOpenBagPerkMult()));

    const auto bundle = storeService().getItemDefn(season->passPriceBonusStoreItemId);
    const std::string stages = std::to_string(stagesIn(bundle));
    standardButtonPriceLabel->setText(priceOf(storeService().getItemDefn(season->passPriceStoreItemId)));
    bundledButtonPriceLabel->setText(priceOf(bundle));
    rankBoostText->setText("+" + stages);
    bundleDescriptionLabel->setText(localized("rewardSeason.bundle-description", {{"rank", stages}}));
    // The season can end while the modal is open, so the buttons are checked again at each ping.
    // The direct call after it sets them before the first ping comes.
    subscribe<PeriodicPingEvent>([this](const auto&) { updateButtons(); });
    updateButtons();
}

void SeasonPassPurchaseController::updateButtons() {
    // Reads isBuying, so whoever changes that flag must call this afterwards, or the buttons stay
    // as they were until the next ping.
    const bool isOpen = !isBuying && season->expirationTime() > TimeUtil::gameTimeNow();
    standardPurchaseButton->setInteractable(isOpen);
    // The bundle also needs enough stages left to unlock, which can change while the modal is
    // open.
    bundledPurchaseButton->setInteractable(isOpen && seasons().isEligibleForBundlePurchase());
}

void SeasonPassPurchaseController::onPurchase() { onPurchaseConfirmed(season->passPriceStoreItemId).forget(); }
void SeasonPassPurchaseController::onBundlePurchase() {
    onPurchaseConfirmed(season->passPriceBonusStoreItemId).forget();
}

// The id is taken by value, since the coroutine goes on after its caller has returned.
Task<> SeasonPassPurchaseController::onPurchaseConfirmed(std::string storeItemId) {
    const auto item = storeService().getItemDefn(storeItemId);
    // The exchange sets the flag and tells its former value in one step, so a second press during
    // a purchase ends here. The item is tested first: if there is none, the flag stays false and
    // the buttons can still be used.
    if (!item || std::exchange(isBuying, true)) co_return;
    updateButtons();
    bool isBought = false;
    if (co_await canPayFor(item) && isAlive()) {
        // The lock ends with this block, so input is free again before the unlock screen opens or
        // the buttons come back.
        const InputLock lock = lockInput(PURCHASE_LOCK, LockVisual::none);
        isBought = (co_await rewardsOf(purchase(item))).has_value();
    }
    // The modal may have been closed during either wait; from here on its members are used.
    if (!isAlive()) co_return;
    // After a purchase isBuying stays true, which keeps the buttons off while the modal goes away.
    if (isBought) {
        dismiss();
        co_return openModal(TemplatePaths::KrellPassUnlockScreen);
    }
    // Not paid for or not bought: the player may try again.
    isBuying = false;
    updateButtons();
}

void SeasonPassPurchaseController::onInformationalPressed() {
    tellPlayer("rewardSeason.purchase.info-body", "rewardSeason.purchase.info-title").done();
}

// ---- the toast ----

void SeasonPassToaster::describe(TypeDescription<SeasonPassToaster>& type) {
    using C = SeasonPassToaster;
    type.name("SeasonPassToaster")
        .base<UIView>()
        .field("goalDescription", &C::goalDescription, required)
        .field("progressBar", &C::progressBar, required)
        .field("secondsShown", &C::secondsShown)
        .field("onShowMission", &C::onShowMission)
        .field("onHideMission", &C::onHideMission)
        .operation("onHide", &C::onHide);
}

void SeasonPassToaster::onShow(const MissionsNotificationEntry& entry) {
    const auto user = currentUser();
    const auto& config = entry.item.config;
    // An entry that comes while the toast is showing is dropped, not queued, so the caller has to
    // ask getIsShowing() first. The same happens without an active season or without the mission's
    // config.
    if (!user || !user->rewardSeason->activeEntry || !config || isShowingUIToaster) return;
    // Only a cumulative mission counts up to its required amount, say 10 for a bar that moves from
    // 3 to 4. The other types are done in one step, so their bar ends at 1.
    const int goal = config->actionType == AchievementActionType::Cumulative ? config->amountRequired : 1;
    goalDescription->setText(config->localizedDescription(*currentGameData()));
    // The bar starts at the previous progress; run() lets it fill up once the toast has moved in.
    progressBar->initFillAmount(entry.newProgress, static_cast<float>(goal), entry.previousProgress);
    run().forget();
}

// Gives the toast 0.3 s to move in, secondsShown to stay and 0.3 s to move out, 3.1 s in all with
// the default of 2.5. The flag covers both moves, so no other toast starts during them.
Task<> SeasonPassToaster::run() {
    constexpr float secondsToMove = 0.3f;
    isShowingUIToaster = true;
    onShowMission.raise();
    co_await seconds(secondsToMove, TimeKind::unscaled);
    if (!isAlive()) co_return;
    // A failed animation is ignored, so the toast still leaves at its time.
    progressBar->startFillAnim().fail(*this, [] {});
    co_await seconds(secondsShown, TimeKind::unscaled);
    if (!isAlive()) co_return;
    onHideMission.raise();
    co_await seconds(secondsToMove, TimeKind::unscaled);
    isShowingUIToaster = false;
}

void SeasonPassToaster::onHide() {
    UINotificationManager::instance()->clearAllMissionNotifications();
    onHideMission.raise();
}
