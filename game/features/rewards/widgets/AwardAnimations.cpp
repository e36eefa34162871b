/*
 * Plays the show that follows an award: currencies fly to their counters, then modals present
 * packs and other items, then cases open one after another. The steps share one RewardedItem and
 * take out of it what they have shown, so that later steps present just the rest. Nearly all steps
 * are coroutines wrapped by whateverHappens(), so a failed step is logged and the show goes on.
 * The public functions return promises that can be waited for or ignored.
 */
#include "game/features/rewards/widgets/AwardAnimations.h"

#include "engine/async/Task.h"
#include "engine/async/Wait.h"
#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "engine/scene/RectTransform.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/IAwardCounter.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"

static CurrencyBarController* barOrMenus(CurrencyBarController* bar) {
    // The caller's own bar comes first, then the menus' bar; the result is null when there is
    // neither.
    const HudController* const hud = HudController::current();
    return bar || !hud ? bar : hud->currencyBarController.get();
}

CurrencyBarPause::CurrencyBarPause(CurrencyBarController* own) : bar(barOrMenus(own)) {
    // The bar is chosen once, in the constructor, so the destructor enables the same one even if
    // the HUD has changed in between.
    if (bar) bar->disableUIUpdates();
}

CurrencyBarPause::~CurrencyBarPause() {
    if (bar) bar->enableUIUpdates();
}

namespace PoolUIUtil {

namespace {

constexpr float secondsBetween = 0.6f, secondsForBars = 0.1f;
constexpr const char* guildPointsToaster = "Prefabs/Screens/ui_pool_clubs_pointAward";

// Unscaled, so the show keeps its pace when game time is slowed or stopped.
Wait after(float time) { return seconds(time, TimeKind::unscaled); }

// A show goes on whatever becomes of one of its steps.
Task<> whateverHappens(Task<> step) {
    // A cancelled step ends silently, as that is no error. Other failures go to the log, and in
    // both cases the waiting code resumes as if the step had finished.
    try {
        co_await step;
    } catch (const CancelledException&) {
    } catch (const Exception& failure) {
        logError(failure.message());
    }
}

template<class Reward>
const Reward* shownBy(const Ref<GlobalRewardImage>& image) {
    // One test for three things: the image exists, is active, and shows a reward of this type.
    // Otherwise the result is null.
    return image && image->object().isActive() ? dynamic_cast<const Reward*>(image->getCurrentReward().get()) : nullptr;
}

Ref<UIView> viewThatCounts(CurrencyType currency) {
    const UIManager* const ui = UIManager::instance();
    if (!ui) return {};
    // The current screen is asked before the guild points toaster, so it wins if both count this
    // currency. A missing view fails the cast and is skipped.
    for (UIView* const view : {ui->getUILayer(LayerType::Screen)->getCurrentView(),
                               ui->getUILayer(LayerType::Notification)->getCachedView(guildPointsToaster)}) {
        const auto* const counter = dynamic_cast<IAwardCounter*>(view);
        if (counter && counter->countedCurrency() == currency) return view;
    }
    return {};
}

bool isOnCurrencyBar(CurrencyType currency) {
    using enum CurrencyType;
    // Other currencies have no flight to the bar, and without a counting view they get no
    // animation.
    return currency == Premium || currency == Virtual || currency == Tickets || currency == TicketsH2H ||
           currency == TicketsTournament || currency == CheckpointChallengeToken || currency == LuckyShots;
}

// Empty where nothing counts it.
CurrencyAnimation flightOf(CurrencyType currency, Ref<CurrencyBarController> bar) {
    // A view that counts the currency itself is preferred to the bar. Both lambdas test their
    // target again when called, because a delay may lie between choosing it and the flight; if it
    // has gone, the flight counts as done.
    if (const Ref<UIView> view = viewThatCounts(currency))
        return [view](RectTransform* origin, int quantity, CurrencyType) {
            return view ? dynamic_cast<IAwardCounter&>(*view).playAward(origin, quantity) : Promise<>::resolved();
        };
    if (!bar || !isOnCurrencyBar(currency)) return {};
    return [bar](RectTransform* origin, int quantity, CurrencyType type) {
        return bar ? bar->animateCurrencyUI(origin, quantity, type) : Promise<>::resolved();
    };
}

// Parameters are taken by value because the coroutine outlives the call: references to the
// caller's variables could dangle after the delay.
Task<> flyAfter(float delay, CurrencyAnimation flight, Ref<RectTransform> origin, int quantity, CurrencyType currency) {
    co_await after(delay);
    co_await flight(origin.get(), quantity, currency);
}

template<class Pack>
void movePack(const Pack& shown, std::string Pack::* id, std::vector<Pack>& from, std::vector<Pack>& to) {
    // Count and id must both match, the id without regard to case. One call moves one pack, so two
    // images of the same pack take two; with no match nothing changes.
    const auto found = std::ranges::find_if(
        from, [&](const Pack& pack) { return pack.count == shown.count && equalIgnoringCase(pack.*id, shown.*id); });
    if (found == from.end()) return;
    to.push_back(*found);
    from.erase(found);
}

// Splits the item in two: with two different cue packs and an image of one, that one is returned
// and the other stays in item for the later modal.
RewardedItem takeShownPacks(const RewardImages& images, RewardedItem& item) {
    RewardedItem taken;
    for (const auto& image : images) {
        if (const auto* const ball = shownBy<CueBallItemReward>(image))
            movePack(ball->cueBallPack, &CueBallCardPack::cueBall, item.cueBallCardPacks, taken.cueBallCardPacks);
        if (const auto* const cue = shownBy<CueItemReward>(image))
            movePack(cue->cuePack, &CueCardPack::cue, item.cueCardPacks, taken.cueCardPacks);
        if (const auto* const table = shownBy<TableItemReward>(image))
            movePack(table->tablePack, &TablePack::table, item.tablePacks, taken.tablePacks);
    }
    return taken;
}

// The menus' bars, if they were hidden and now show the balances alone.
Ref<HudController> bringInCurrencyBar() {
    HudController* const hud = HudController::current();
    // Empty also when the HUD is already showing, so the caller later hides just what was brought
    // in here.
    if (!hud || hud->isShowingHud()) return {};
    hud->showBackButton(false);
    hud->showProfile(false);
    hud->showNavigation(false);
    hud->showHud(true);
    return hud;
}

Task<> playRewardAnimations(RewardImages images, RewardedItem item, AwardOptions options) {
    const Ref<CurrencyBarController> bar = options.currencyBarController;
    // Held while the currencies fly and released before the modals, which would otherwise open
    // under the lock.
    InputLock lock(PLAY_CURRENCY_ANIMATIONS, LockVisual::none);
    const Ref<HudController> borrowedHud = bringInCurrencyBar();
    co_await after(borrowedHud ? secondsForBars : 0);

    std::vector<Promise<>> flights;
    for (const auto& image : images) {
        // Counts flights and not images, so other rewards leave no gap: the first three currencies
        // start at 0, 0.6 and 1.2 seconds.
        const float delay = static_cast<float>(flights.size()) * secondsBetween;
        // The call lowers the amount in item right away, before its delay, so after this loop item
        // holds what no image has accounted for.
        if (shownBy<CurrencyReward>(image))
            flights.push_back(playCurrencyAwardAnimation(*image, item, delay, bar.get()));
    }
    // Read before the wait below, since it depends on which images are active now.
    const RewardedItem packs = takeShownPacks(images, item);
    std::optional<BagType> shownCase;
    for (const auto& image : images)
        if (const auto* const bag = shownBy<CaseReward>(image)) shownCase = bag->bagType;
    co_await allSettled(flights);
    lock.release();

    // Packs seen on the images are presented first, while a borrowed HUD is still up; it is hidden
    // before the rest is shown.
    co_await playModalAnimations(packs, options.location, options.metaData);
    if (borrowedHud) borrowedHud->showHud(false);
    co_await after(borrowedHud ? secondsForBars : 0);
    // Without separate bag items, what is left in item is taken as the content of the shown case.
    // Otherwise the rest gets a modal and the bags are opened in turn.
    if (shownCase && options.rewardedBagItems.empty()) {
        co_await playCaseAnimation(item, *shownCase, options.location, options.location);
    } else {
        co_await playModalAnimations(item, options.location, options.metaData);
        co_await playCaseAnimations(images, options.rewardedBagItems, options.location);
    }
}

// A promise of the interface: a reload cuts the show off, and whoever still waits for it ends then.
Promise<> untilOver(Promise<> show, const CancellationToken& cancellation) {
    UIManager& ui = *UIManager::instance();
    const Promise<> over(ui);
    // Runs at the show's end or on cancellation. Cancelling just frees whoever waits; nothing here
    // stops the show itself.
    const auto end = [over] { over.resolve(); };
    show.done(ui, end);
    cancellation.onCancel(ui, end);
    return over;
}

Task<> showModal(std::string path, Box data, float pauseAfterwards) {
    co_await runModal(path, data);
    if (pauseAfterwards > 0) co_await after(pauseAfterwards);
}

// The vector is a parameter by value, so the bags live as long as the coroutine. Each opening is
// awaited, so two cases are not on screen together.
Task<> openInTurn(std::vector<RewardedItem> bags, std::string location) {
    for (const RewardedItem& bag : bags)
        co_await playCaseAnimation(bag, RewardUtil::bagTypeFromRewardId(bag.id), location, "");
}

}  // namespace

Promise<> playAwardAnimations(RewardImages rewardImages, RewardedItem rewardedItem, AwardOptions options) {
    // options is copied and not moved, because the same call also reads options.cancellation and
    // the order in which arguments are evaluated is not fixed.
    return untilOver(whateverHappens(playRewardAnimations(std::move(rewardImages), std::move(rewardedItem), options)),
                     options.cancellation);
}

Promise<> playCurrencyAwardAnimation(GlobalRewardImage& rewardImage, RewardedItem& rewardedItem, float animDelay,
                                     CurrencyBarController* currencyBarOverride) {
    const auto* const shown = dynamic_cast<const CurrencyReward*>(rewardImage.getCurrentReward().get());
    const CurrencyAnimation flight = shown ? flightOf(shown->currencyType, barOrMenus(currencyBarOverride)) : nullptr;
    if (!flight) return Promise<>::resolved();
    // Finds the row of this currency and follows its member pointer, so left refers to the
    // matching amount inside rewardedItem. The table must have a row for any currency that can
    // fly.
    int& left = rewardedItem.*
                std::ranges::find(RewardUtil::currencyFields, shown->currencyType, &RewardUtil::CurrencyField::currency)
                    ->amount;
    // An image showing 500 with 300 left flies 300 and leaves 0; a second image of that currency
    // then gets 0 and resolves at once.
    const int quantity = std::min(shown->amount, left);
    left -= quantity;
    return playCurrencyAwardAnimation(shown->currencyType, quantity, rewardImage.getComponent<RectTransform>(),
                                      animDelay, flight);
}

Promise<> playCurrencyAwardAnimation(std::optional<CurrencyType> currencyType, int quantity, RectTransform* originPoint,
                                     float animDelay, CurrencyAnimation animationDelegate) {
    if (!currencyType || quantity <= 0) return Promise<>::resolved();
    return whateverHappens(flyAfter(animDelay, std::move(animationDelegate), originPoint, quantity, *currencyType));
}

Promise<> flyToBalance(RectTransform* origin, std::int64_t amount, CurrencyType currency) {
    const HudController* const hud = HudController::current();
    if (!hud || !hud->isShowingHud() || amount <= 0) return Promise<>::resolved();
    // Without an origin the flight starts from the popups layer.
    if (!origin) origin = layerOf(LayerType::Popups).getComponent<RectTransform>();
    // Waiting through allSettled() lets the returned promise end normally even if the flight
    // fails.
    return allSettled(std::vector{hud->currencyBarController->animateCurrencyUI(origin, amount, currency)});
}

Promise<> playModalAnimations(RewardedItem rewardedItem, std::string locationAwarded, std::string metaData) {
    // Nothing left means no empty modal, so callers can pass remainders without checking them.
    if (rewardedItem.getNumberOfRewards() == 0) return Promise<>::resolved();
    const PurchasedItemLoadData data{
        .rewardItem = rewardedItem, .locationAwarded = locationAwarded, .metaData = metaData};
    return whateverHappens(showModal(TemplatePaths::PurchasedItemModal, data, 0));
}

Promise<> playCaseAnimation(RewardedItem bagRewardedItem, BagType bagType, std::string location,
                            std::string rewardSource) {
    if (bagRewardedItem.getNumberOfRewards() == 0) return Promise<>::resolved();
    const OpenMysteryRewardsLoadData data{.mysteryBagType = bagType,
                                          .rewardedItems = {bagRewardedItem},
                                          .locationOpened = location,
                                          .rewardSource = rewardSource};
    // The pause of 0.6 seconds after the modal separates one case from the next when several are
    // opened.
    return whateverHappens(showModal(TemplatePaths::OpenMysteryRewards, data, secondsBetween));
}

Promise<> playCaseAnimations(const RewardImages& rewardImages, std::vector<RewardedItem> rewardedBagItems,
                             std::string location) {
    // Bags before this position already match the order of the images; those from here on still
    // wait for a place.
    auto unplaced = rewardedBagItems.begin();
    for (const auto& image : rewardImages) {
        const auto* const shown = shownBy<CaseReward>(image);
        if (!shown) continue;
        const auto own = std::find_if(unplaced, rewardedBagItems.end(), [shown](const RewardedItem& bag) {
            return bag.id.find(shown->id) != std::string::npos;
        });
        // Moves the found bag to the front of the rest and keeps the others in order. Bags A, B, C
        // with images of C and A become C, A, B; bags without an image come last.
        if (own != rewardedBagItems.end()) unplaced = std::rotate(unplaced, own, own + 1);
    }
    return openInTurn(std::move(rewardedBagItems), std::move(location));
}

}  // namespace PoolUIUtil
