/*
 * Runs the store screen: it fills the rows from the store service, scrolls to what was asked for,
 * and takes a purchase from the press on a card to the reveal of its rewards. Events do not
 * rebuild the rows directly but set updateScheduled, which onFrame acts on when no purchase is
 * under way. Two requests can wait on the screen: opening, with which it was loaded, and detour,
 * which serve puts in while it is already open. Each may hold a promise that is resolved once the
 * player can pay, or rejected when the request is dropped. isAttemptingPurchase lets one purchase
 * run at a time and also holds back rebuilding and closing.
 */
#include "game/features/store/screens/StoreScreenController.h"

#include "engine/app/Application.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/MultiRewardClaimer.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/store/screens/PurchaseModals.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/features/store/screens/StoreSections.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

namespace {

constexpr float scrollSeconds = 0.5f;

// The first parameter of a store link is looked up here; processDeepLink sends an unknown word to
// the special offers.
const std::map<std::string_view, StoreSection> sectionOfLink = {
    {"cases", StoreSection::BAGS},       {"cue_ball", StoreSection::CUE_BALLS}, {"coins", StoreSection::COINS},
    {"deals", StoreSection::DAILY_CUES}, {"gems", StoreSection::PREMIUM},       {"tickets", StoreSection::TICKETS}};

UILayer& popups() { return layerOf(LayerType::Popups); }

StoreItems visibleItems(const char* storeItemType, bool isUnlocked = true) {
    // A locked feature gives an empty list, not an early return, so that its row is still updated
    // and loses its old cards.
    StoreItems items = isUnlocked ? storeService().getItemsByStoreType(storeItemType) : StoreItems();
    std::erase_if(items, [](const auto& item) { return item->metadata.hidden; });
    return items;
}

// The smallest pack stands for its ball.
StoreItems onePackForEachBall(StoreItems packs) {
    std::set<std::string> balls;
    // Of "a.1", "a.5" and "b.1" the first and last stay. The test of the ending comes first, so a
    // larger pack never enters its ball in the set and cannot push out the small one. A second
    // ".1" pack for the same ball is dropped.
    std::erase_if(packs, [&](const auto& pack) {
        return !pack->storeItemId.ends_with(".1") || !balls.insert(pack->metadata.items.at(0).cueBallId).second;
    });
    return packs;
}

// The items by which the season's pass can be bought now.
std::vector<std::string> passItemIds() {
    const auto& entry = currentUser()->rewardSeason->activeEntry;
    // Nothing is for sale without an active season and its config, once the pass is bought, or
    // while the feature is locked.
    if (!entry || !entry->config || entry->boughtSeasonPass || !isFeatureUnlocked(CueSchoolUnlock::StoreKrellPass))
        return {};
    std::vector ids{entry->config->passPriceStoreItemId};
    if (service<RewardSeasonServiceApi>().isEligibleForBundlePurchase())
        ids.push_back(entry->config->passPriceBonusStoreItemId);
    // Ids that the store does not know are dropped. If none is left, showSeasonPass hides the
    // offer and gotoItem does not match it.
    std::erase_if(ids, [](const std::string& id) { return !storeService().getItemDefn(id); });
    return ids;
}

void openCueBallPacks(const StoreItemDefn& pack) {
    const auto ball = inventoryService().getCueBallProgressionItem(pack.metadata.items.at(0).cueBallId);
    // The ball's refill type chooses the modal: unlimited balls get the standard one, others the
    // one that can also equip.
    openModal(ball->refillType == RefillType::unlimited ? TemplatePaths::CueBallPurchaseModalStandard
                                                        : TemplatePaths::CueBallPurchaseEquipModal,
              CueBallPurchaseLoadData{ball});
}

// getCurrencyInNeed returns what is still lacking, so empty means enough. A request that names no
// currency is never satisfied, which keeps the store open after ordinary purchases.
bool isSatisfied(const StoreLoadData& request) {
    return request.currencyInNeed && FlowManager::getCurrencyInNeed({*request.currencyInNeed}).empty();
}

// Does nothing for a request without a promise, so callers can pass an empty one without testing
// it.
void giveUp(StoreLoadData request) {
    if (request.purchasePromise)
        request.purchasePromise->reject(std::make_exception_ptr(NonFatalException("User Canceled purchase")));
}

// Tells who has asked whether the player can pay now.
void settle(StoreLoadData request) {
    if (!isSatisfied(request)) return giveUp(std::move(request));
    if (request.purchasePromise) request.purchasePromise->resolve(nullptr);
}

}  // namespace

void StoreScreenController::describe(TypeDescription<StoreScreenController>& type) {
    using C = StoreScreenController;
    // ownCurrencyBar is not required: currencyBar falls back to the bar of the HUD.
    type.name("StoreScreenController")
        .base<UIScreen>()
        .field("ownCurrencyBar", &C::ownCurrencyBar)
        .field("scrollRect", &C::scrollRect, required)
        .field("specialOffers", &C::specialOffers, required)
        .field("seasonPassOffer", &C::seasonPassOffer, required)
        .field("dailyCueSection", &C::dailyCueSection, required)
        .field("bagSection", &C::bagSection, required)
        .field("cueBallSection", &C::cueBallSection, required)
        .field("premiumSection", &C::premiumSection, required)
        .field("coinSection", &C::coinSection, required)
        .field("ticketSection", &C::ticketSection, required)
        .field("dailyTimerLabel", &C::dailyTimerLabel, required)
        .field("watchAndEarnController", &C::watchAndEarnController, required);
}

// ---- its life ----

void StoreScreenController::afterLoad() {
    UIScreen::afterLoad();
    // A copy, since didHide empties opening while the load data stays as it was.
    if (const auto* const request = optionalLoadData<StoreLoadData>()) opening = *request;
    // doPurchase leaves this set when the visit ends during a payment, so a new visit must clear
    // it or nothing could be bought.
    isAttemptingPurchase = false;
    // As a popup the store lies over another screen, whose table and HUD tab must stay as they
    // are.
    if (layer.get() != &popups()) {
        if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
        HudController::setMainMenuHudNavigationTab(NavBarController::storeTab);
    }
    updateItems();
    watchAndEarnController->Init(WatchToEarnLocation::GAME_STORE);
    auto& purchases = service<PurchaseServiceApi>();
    // When purchases for real money are not possible yet, the inventory is asked for and the rows
    // are drawn again after the answer.
    if (!purchases.canAllowRealMoneyPurchase())
        purchases.queryInventory().done(whileLoaded(), [this] { updateScheduled = true; });

    // Only sets the flag, so several events in one frame cost one rebuild.
    const auto scheduleUpdateItems = [this](const auto&) { updateScheduled = true; };
    subscribe<StoreUserItemsUpdatedEvent>(scheduleUpdateItems);
    subscribe<StoreUserDataUpdatedEvent>(scheduleUpdateItems);
    subscribe<InventoryCuesUpdatedEvent>(scheduleUpdateItems);
    subscribe<UserRewardSeasonDataUpdatedEvent>(scheduleUpdateItems);
    subscribe<PeriodicPingEvent>([this](const auto&) { updateTimer(); });
    application().onPause.add(whileLoaded(), [this](bool isPaused) {
        if (!isPaused) onResume();
    });
    postAnalytics(AnalyticsName::SCREEN_START, {{AnalyticsKey::LOCATION, AnalyticsWord::STORE},
                                                {AnalyticsKey::ITEM_ID, GameAnalyticsConstants::Screen::MAIN_STORE},
                                                {AnalyticsKey::SCREEN, GameAnalyticsConstants::Screen::MAIN_STORE}});
}

void StoreScreenController::didShow() {
    UIScreen::didShow();
    // The item goes before the section. If no row has the item, for example because it is no
    // longer sold, the section is used.
    const bool hasFoundItem = opening.startingStoreId && gotoItem(*opening.startingStoreId);
    if (!hasFoundItem && opening.startingSection) gotoSection(*opening.startingSection);
    // A screen opened with a request must stay at the place asked for, so a link counts only
    // without one.
    if (!optionalLoadData<StoreLoadData>()) processDeepLink();
    postEnterMenu(AnalyticsWord::STORE);
}

void StoreScreenController::onFrame() {
    // During a purchase the flag stays set and the rebuild waits, so the cards are not refilled
    // while one is being animated. It runs on a later frame, after the purchase has ended.
    if (updateScheduled && !isAttemptingPurchase && loadState() == LoadState::DONE_LOADING) updateItems();
}

void StoreScreenController::beginUnload(ViewPromise unloadPromise) {
    UIScreen::beginUnload(unloadPromise);
    // The detour is rejected already here; the opening request is settled in didHide, where it may
    // still turn out to be satisfied.
    endDetour();
}

void StoreScreenController::didHide() {
    UIScreen::didHide();
    // Emptied before the promise is answered, so whatever the answer sets off finds no request
    // here and it is not answered twice.
    settle(std::exchange(opening, {}));
}

void StoreScreenController::localizeText() { updateScheduled = true; }

// ---- what it shows ----

void StoreScreenController::updateItems() {
    using enum CueSchoolUnlock;
    // Cleared first: if something below asks for another update, that wish is kept for a later
    // frame.
    updateScheduled = false;
    specialOffers->updateSpecialOffersSection(visibleItems("specialOffer", isFeatureUnlocked(StoreSpecialOffers)));
    showSeasonPass();
    dailyCueSection->showItems(visibleItems("dailyCue", isFeatureUnlocked(StoreDailyCues)));
    bagSection->showItems(visibleItems("cuePack", isFeatureUnlocked(StoreCueBags)));
    cueBallSection->showItems(onePackForEachBall(visibleItems("cueBallPack", isFeatureUnlocked(CueBalls))));
    premiumSection->showItems(visibleItems("premiumPack"));
    coinSection->showItems(visibleItems("virtualPack"));
    ticketSection->showItems(visibleItems("ticketPack", service<CampaignServiceApi>().isSoloModeUnlocked()));
    // Must follow all the rows above, because filling them decides which cards there are to bind.
    for (StoreSectionController* const section : allSections()) bind(*section);
    updateTimer();
}

void StoreScreenController::showSeasonPass() {
    const bool isForSale = !passItemIds().empty();
    seasonPassOffer->object().setActive(isForSale);
    // An id in passItemIds is proof that activeEntry has a value.
    if (isForSale) seasonPassOffer->setData(*currentUser()->rewardSeason->activeEntry);
}

void StoreScreenController::bind(StoreSectionController& section) {
    // Runs after each update without piling up, since addButtonHandlers replaces the earlier
    // actions.
    for (const Ref<StoreItemController>& card : section.getItemControllers())
        card->addButtonHandlers([this](Item item) { showInfo(item); },
                                [this, card](Item item) { beginPurchase(item, card); });
}

void StoreScreenController::updateTimer() {
    const auto& cues = dailyCueSection->getItemControllers();
    // The first cue's end stands for the whole row. No cues, no end or an end in the past all lead
    // to the text that new deals are being fetched.
    const auto end = cues.empty() ? std::nullopt : cues.front()->storeItemDefn()->expirationDT;
    const Duration left = end ? end->toInstant() - TimeUtil::now() : Duration::zero();
    dailyTimerLabel->setText(left > Duration::zero() ? TimeUtilFormatter::timeRemainingFormat(left)
                                                     : localized("store.label.fetching-deals"));
}

// ---- where it stands ----

std::vector<StoreSectionController*> StoreScreenController::allSections() const {
    return scrollRect->object().getComponentsInChildren<StoreSectionController>();
}

void StoreScreenController::gotoSection(StoreSection section) {
    const auto& offers = specialOffers->sections();
    // Needs an entry for each StoreSection, since at throws for a missing one. Null marks a
    // section with no row to scroll to, as when there are no special offers.
    const std::map<StoreSection, const Component*> rows = {
        {StoreSection::DAILY_CUES, dailyCueSection.get()},
        {StoreSection::BAGS, bagSection.get()},
        {StoreSection::CUE_BALLS, cueBallSection.get()},
        {StoreSection::PREMIUM, premiumSection.get()},
        {StoreSection::COINS, coinSection.get()},
        {StoreSection::TICKETS, ticketSection.get()},
        {StoreSection::SPECIAL_OFFER, offers.empty() ? nullptr : offers.front().get()},
        {StoreSection::WATCH_AND_EARN, nullptr},
        {StoreSection::CORVANE_PASS, seasonPassOffer.get()}};
    // A row that is switched off has no place in the list, so the list stays where it is.
    if (const Component* const row = rows.at(section); row && row->object().isActiveSelf()) scrollTo(*row);
}

// Into the middle of the list, as far as that goes.
void StoreScreenController::scrollTo(const Component& section) {
    // Ends a movement still under way, which would otherwise work against the glide.
    scrollRect->stopMovement();
    // Passed on as a function, so the distance is worked out from the layout when it is called,
    // not from the one of this moment.
    const auto distance = [list = scrollRect.get(), row = Ref(&rectOf(section))] {
        // How far the row's centre lies below the top of the content.
        const float middle = list->content->rect().max().y - rectIn(*row, *list->content).center().y;
        // With a view 600 high and a range of 1000, a row centred 900 down gives 900 - 300 = 600.
        // One centred 200 down gives -100, which becomes 0, the top.
        return std::clamp(middle - lengthOf(list->view(), Axis::vertical) / 2, 0.f, list->range().y);
    };
    scrollRect->glideTo(distance, scrollSeconds);
}

bool StoreScreenController::gotoItem(const std::string& storeItemId) {
    // The pass is not a card in a section, so it is matched by its ids before the sections are
    // searched.
    if (std::ranges::count(passItemIds(), storeItemId) > 0) return scrollTo(*seasonPassOffer), true;
    for (StoreSectionController* const section : allSections()) {
        // snapToItem both looks for the item and moves its row to it; here the list follows to
        // that row.
        if (section->snapToItem(storeItemId)) return scrollTo(*section), true;
    }
    return false;
}

void StoreScreenController::serve(StoreLoadData request) {
    // Read before the request is moved away in the next statement.
    const std::optional<StoreSection> section = request.startingSection;
    // The new request is in place before the old one is rejected, so code that reacts to the
    // rejection already finds the new detour.
    giveUp(std::exchange(detour, std::move(request)));
    closeModalsAbove();
    if (section) gotoSection(*section);
}

// With no detour waiting this does nothing.
void StoreScreenController::endDetour() { giveUp(std::exchange(detour, {})); }

void StoreScreenController::closeModalsAbove() {
    // A copy, because dismissing views may change the layer's own list during the walk.
    const std::vector<Ref<UIView>> views = popups().views();
    // Goes from the top down to this screen: with A, store, B and C it closes C, then B. If the
    // store is not in this layer, nothing stops the walk and all open popups close.
    for (auto above = views.rbegin(); above != views.rend() && above->get() != this; ++above) dismissIfOpen(*above);
}

void StoreScreenController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("store");
    if (!link) return;
    // Taken out before it is used, so the same link does not move the list again at the next
    // visit.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    if (link->parameters.empty()) return;
    const auto known = sectionOfLink.find(link->parameters.front());
    gotoSection(known == sectionOfLink.end() ? StoreSection::SPECIAL_OFFER : known->second);
}

// ---- buying ----

void StoreScreenController::showInfo(const Item& item) {
    // Packs of currency are known by their currency, the others by their type. For types not named
    // here, such as dailyCue, a press shows nothing.
    if (const auto currency = StoreUIUtil::currencyOfPack(*item))
        openModal(TemplatePaths::CurrencyInfoModal,
                  CurrencyInfoLoadData{*currency, StoreUIUtil::calculateDisplayQuantity(*item)});
    else if (item->storeItemType == "cuePack")
        openModal(TemplatePaths::MysteryBagInfoModal,
                  MysteryBagInfoLoadData{StoreUIUtil::bagTypeOf(*item), StoreUIUtil::tourOf(*item), true});
    else if (item->storeItemType == "cueBallPack")
        openModal(TemplatePaths::CueBallInfoModal, CueBallInfoLoadData{item->metadata.items.at(0).cueBallId});
}

void StoreScreenController::beginPurchase(const Item& item, Ref<StoreItemController> card) {
    const auto& inNeed = detour.currencyInNeed;
    // A detour for gems survives the purchase of a gem pack, since that serves it. Buying anything
    // else means that the player has given it up, so its promise is rejected. An item that is no
    // currency pack also counts as different.
    if (!inNeed || StoreUIUtil::currencyOfPack(*item) != inNeed->currency) endDetour();
    const std::string& type = item->storeItemType;
    // Balls and cues have modals that do their own buying. Coins, cases and tickets are confirmed
    // first. The rest, such as premiumPack and specialOffer, goes straight to payment.
    if (type == "cueBallPack")
        openCueBallPacks(*item);
    else if (type == "dailyCue")
        openModal(TemplatePaths::BuyCueModal, BuyCueModalController::LoadData{item});
    else if (type == "virtualPack" || type == "cuePack" || type == "ticketPack")
        confirmPurchaseItem(item, card).forget();
    else
        doPurchase(item, card).forget();
}

Task<> StoreScreenController::confirmPurchaseItem(Item item, Ref<StoreItemController> card) {
    // A sale may have begun or ended since the card was drawn, so the modal must not show the old
    // price.
    item->applySaleData(TimeUtil::now());
    const auto buy = [store = Ref(this), item, card] {
        // The modal may call this after the store has gone, so the reference is tested.
        if (store) store->doPurchase(item, card).forget();
    };
    const Ref<UIView> view =
        co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::PurchaseConfirmationModal, LayerType::Popups,
                                                          ConfirmPurchaseModalController::LoadData{item, buy});
    // Kept because the modal does not close itself: doPurchase closes it, and payAndReveal may let
    // it play the animation.
    confirmationView = dynamic_cast<ConfirmPurchaseModalController*>(view.get());
}

Task<> StoreScreenController::doPurchase(Item item, Ref<StoreItemController> card) {
    // Taken before the first wait, so it belongs to this visit. The screen object can outlive the
    // visit, and the tests below stop an old purchase from touching a new one.
    const CancellationToken visit = whileLoaded().lifeToken();
    // When currency is lacking, the confirmation must be gone before canPayFor deals with that, or
    // it would lie over the store.
    if (!FlowManager::getCurrencyInNeed(item->costs).empty()) dismissConfirmation();
    const bool canPay = co_await canPayFor(item, {.storeView = this});
    if (!canPay || visit.isCancelled()) co_return dismissConfirmation();
    // The flag is set only if the item is not already being bought, so a refused attempt does not
    // leave it set. A second press finds it set and stops here.
    if (storeService().isBeingPurchased(item->storeItemId) || std::exchange(isAttemptingPurchase, true)) co_return;
    co_await payAndReveal(item, card);
    if (visit.isCancelled()) co_return;
    dismissConfirmation();
    // Must come before the next call, which does not close the store while the flag is set.
    isAttemptingPurchase = false;
    dismissStoreIfCurrencyInNeedIsSatisfied();
}

Task<> StoreScreenController::payAndReveal(Item item, Ref<StoreItemController> card) {
    const bool cashFlies = item->storeItemType == "premiumPack" && currencyBar();
    std::optional<CurrencyBarPause> pause;
    // Taken before the payment and held to the end of the method, so that the bar does not show
    // the new amount before the cash has flown there.
    if (cashFlies) pause.emplace(currencyBar());
    // A member, not a local, so that onResume can release it while checkOut is still waiting.
    purchaseLock = lockInput(PURCHASE_LOCK);
    const auto rewards = co_await checkOut(item);
    purchaseLock.release();
    updateScheduled |= !rewards;  // he may have paid all the same
    // Without rewards there is nothing to reveal, and after the wait the screen itself may be
    // gone.
    if (!rewards || !isAlive()) co_return;

    // Cash flies from its card and other currency packs from the confirmation. Everything else,
    // and cash whose card has gone, is revealed by the claimer.
    if (cashFlies && card) {
        const InputLock lock = lockInput(PoolUIUtil::PLAY_CURRENCY_ANIMATIONS, LockVisual::none);
        co_await card->startCurrencyAnimation(*rewards, *currencyBar());
    } else if (confirmationView && StoreUIUtil::currencyOfPack(*item)) {
        co_await confirmationView->playAnimationAndDismiss();
    } else {
        co_await MultiRewardClaimer(*item, *rewards).run();
    }
}

void StoreScreenController::dismissConfirmation() {
    // Emptied before the dismissal, so the several paths in doPurchase can all call this and only
    // the first has an effect.
    if (const auto view = std::exchange(confirmationView, {})) view->dismiss();
}

// The device's store may never answer a game that has been away. Then he can buy other things.
void StoreScreenController::onResume() {
    // Coming back without a purchase under way changes nothing.
    if (!std::exchange(isAttemptingPurchase, false)) return;
    service<PurchaseServiceApi>().clearLastPurchase();
    purchaseLock.release();
    // payAndReveal may still be waiting with its pause in force, so the bar is set going from
    // here.
    if (currencyBar()) currencyBar()->enableUIUpdates();
}

// The purchase that a detour was for comes first, and checks again.
void StoreScreenController::dismissStoreIfCurrencyInNeedIsSatisfied() {
    // Resolving the detour can start its purchase at once, which sets isAttemptingPurchase again.
    if (isSatisfied(detour)) settle(std::exchange(detour, {}));
    // The store then stays open, and the end of that purchase brings control back here. Otherwise
    // it closes, and didHide resolves the opening request.
    if (isSatisfied(opening) && !isAttemptingPurchase) dismiss();
}

CurrencyBarController* StoreScreenController::currencyBar() const {
    const HudController* const hud = HudController::current();
    // The screen's own bar goes first. Without it and without a HUD the result is null, so callers
    // must test it.
    return ownCurrencyBar || !hud ? ownCurrencyBar.get() : hud->currencyBarController.get();
}
