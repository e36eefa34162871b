/*
 * Runs a button that offers a reward for watching an ad, and fills the text of a banner. Init
 * comes first: it sets the location, from which placement, cooldown and saved time are looked up.
 * checkAds chooses the look, show raises it, and onFrame runs the countdown and asks for a new
 * display at its end. A click goes to watch, which starts the cooldown, shows the ad and claims
 * the reward if it was earned. Meanwhile isWatching holds off further clicks and arriving ads, and
 * isAwaitingAd remembers that a new ad should refresh the button.
 */
#include "game/features/rewards/widgets/WatchVideoButtonController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/ads/api/AdvertisingServiceApi.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/ViewParts.h"

using enum WatchToEarnLocation;

namespace {

constexpr std::string_view UnKnown = "UnKnown";

struct Place {
    const char* name;
    std::string_view placement;
};
// Indexed by the numeric value of WatchToEarnLocation, so the rows must keep the enum's order, and
// a new location needs its row at the same position. Rows with UnKnown have no placement, and Init
// refuses them.
constexpr Place places[] = {{"UNDEFINED", UnKnown},
                            {"MAIN_MENU", "Main-Menu"},
                            {"GAME_STORE", "store"},
                            {"SOLO_CHALLENGE", "solo"},
                            {"PROGRESSIVE_REWARDS", UnKnown},
                            {"SPEED_UP_FREE_CASE", "speedUpCase"},
                            {"SPEED_UP_MYSTERY_BOX", "speedUpMB"},
                            {"MYSTERY_BAG", "mysteryBag"},
                            {"LUCKY_SHOT", "luckyShot"},
                            {"CHECKPOINT_CHALLENGE", "sideevent"},
                            {"FORCED_AD", "forcedAd"}};

std::string nameOf(WatchToEarnLocation location) { return places[static_cast<int>(location)].name; }

AdvertisingServiceApi& ads() { return service<AdvertisingServiceApi>(); }
WatchAndEarnServiceApi& earnings() { return service<WatchAndEarnServiceApi>(); }

}  // namespace

void WatchVideoButtonController::describe(TypeDescription<WatchVideoButtonController>& type) {
    using C = WatchVideoButtonController;
    type.name("WatchVideoButtonController")
        .base<Component>()
        .field("timerTextField", &C::timerTextField)
        .field("buttonLabel", &C::buttonLabel)
        .field("onHide", &C::onHide)
        .field("onShowNotReady", &C::onShowNotReady)
        .field("onShowReady", &C::onShowReady)
        .field("onShowNotReadyNoTimer", &C::onShowNotReadyNoTimer)
        .operation("onClicked", &C::onClicked);
}

std::string WatchVideoButtonController::getPlacementName(WatchToEarnLocation location) {
    return std::string(places[static_cast<int>(location)].placement);
}

Promise<bool> WatchVideoButtonController::isAdReady(WatchToEarnLocation location) {
    if (getPlacementName(location) != UnKnown) return isAdReady(getPlacementName(location));
    return Promise<bool>::rejected(
        std::make_exception_ptr(Exception("No placement corresponding to " + nameOf(location) + " is available")));
}

Promise<bool> WatchVideoButtonController::isAdReady(const std::string& placement) {
    // A placement that isn't supported gives false at once, without asking the ad service.
    if (!earnings().isPlacementSupported(placement)) return Promise<bool>::resolved(false);
    return ads().isRewardAdReady(placement);
}

void WatchVideoButtonController::Init(WatchToEarnLocation where, bool startOn, RewardContext context, OnClaim onClaim,
                                      OnError onError) {
    // Checked before anything is stored, so a refused location leaves the button as it was.
    if (getPlacementName(where) == UnKnown)
        throw NonFatalException("Watch to earn location (" + nameOf(where) + ") wasn't found in placements.");
    location = where;
    rewardContext = std::move(context);
    onClaimCallback = std::move(onClaim);
    handleErrorCb = std::move(onError);
    isOn = startOn;
    listen();
    // Looks up the time by placement, so it has to follow the assignment of the location.
    nextWatchToEarnGameTime = nextTimeForAd();
    displayAdsAgain();
}

void WatchVideoButtonController::listen() {
    // Init may be called again; the exchange keeps the handlers from being added twice.
    if (std::exchange(isListening, true)) return;
    EventBusRef::instance()->eventBus().subscribe<TutorialFinishedEvent>(*this,
                                                                         [this](const auto&) { displayAdsAgain(); });
    ads().registerCallback(*this, [this] {
        // The order of the test matters: while an ad is being watched the flag isn't used up.
        // Otherwise one wait leads to one refresh, however many ads arrive.
        if (!isWatching && std::exchange(isAwaitingAd, false)) displayAdsAgain();
    });
}

void WatchVideoButtonController::Hide() {
    // Cleared first, so that a checkAds still waiting for its answer hides the button instead of
    // showing it again.
    isOn = false;
    show(onHide);
}

void WatchVideoButtonController::disableVideoButton() { show(hasCooldown() ? onShowNotReady : onShowNotReadyNoTimer); }

void WatchVideoButtonController::setButtonLabel(std::string text) { setText(buttonLabel, std::move(text)); }

void WatchVideoButtonController::setNextAvailableInstant(std::optional<Instant> instant) {
    // Setting the same instant again does nothing, which spares a needless refresh.
    if (std::exchange(nextAvailableTimeInstant, instant) == instant) return;
    nextWatchToEarnGameTime = nextTimeForAd();
    displayAdsAgain();
}

// An instant set from outside wins over the time saved for this placement; with neither, the
// answer is now, which means no wait.
Instant WatchVideoButtonController::nextTimeForAd() const {
    return nextAvailableTimeInstant.value_or(getOrDefault(currentUser()->watchAndEarnUserData->nextAvailableTimes,
                                                          getPlacementName(location), TimeUtil::now()));
}

bool WatchVideoButtonController::hasCooldown() const { return location != MYSTERY_BAG && location != LUCKY_SHOT; }

// Asks about ads only if the button is on and the tutorial is finished. isOn is tested again after
// the wait, as Hide may have come meanwhile. A running cooldown goes before readiness: with 5
// minutes left the countdown shows even if an ad is ready.
Task<> WatchVideoButtonController::checkAds() {
    const bool isWanted = isOn && PoolFTUEManager::isTutorialFinished();
    const bool isReady = isWanted && co_await isAdReady();
    if (!isAlive()) co_return;
    if (!isWanted || !isOn)
        show(onHide);
    else if (hasCooldown() && nextWatchToEarnGameTime > TimeUtil::now())
        show(onShowNotReady);
    else {
        // Only set here, never cleared; the callback in listen uses it up when an ad arrives.
        isAwaitingAd |= !isReady;
        show(isReady ? onShowReady : onHide);
    }
}

// The event's address tells which look is meant, and only the not-ready look with time left counts
// down. onFrame is called at once, so that the timer text is right from the start and not a frame
// late.
void WatchVideoButtonController::show(Event<>& look) {
    isCountingDown = &look == &onShowNotReady && nextWatchToEarnGameTime > TimeUtil::now();
    look.raise();
    onFrame();
}

void WatchVideoButtonController::onFrame() {
    if (!isCountingDown) return;
    const Duration left = nextWatchToEarnGameTime - TimeUtil::now();
    setText(timerTextField, TimeUtilFormatter::timeRemainingFormat(left));
    if (left > Duration::zero()) return;
    // Cleared before the refresh, so that the end is handled once and not on each later frame.
    isCountingDown = false;
    displayAdsAgain();
}

void WatchVideoButtonController::onClicked() {
    if (isOn && !isWatching) watch().forget();
}

// With a timeout of 300 the next ad is due 300 seconds from now, unless an instant was set from
// outside. The time is also written to the user's data, where nextTimeForAd finds it when Init
// runs again.
void WatchVideoButtonController::startCooldown() {
    const std::string placement = getPlacementName(location);
    const auto cooldown = Duration::fromSeconds(static_cast<double>(earnings().getTimeoutForPlacement(placement)));
    nextWatchToEarnGameTime = nextAvailableTimeInstant.value_or(TimeUtil::now() + cooldown);
    currentUser()->watchAndEarnUserData->nextAvailableTimes.set(placement, nextWatchToEarnGameTime);
    disableVideoButton();
}

Task<> WatchVideoButtonController::watch() {
    using enum AdResult::RESULT_CODE;
    const InputLock lock(*this, WATCH_VIDEO_BUTTON_CONTROLLER_LOCK);
    const Instant startAdTime = TimeUtil::now();
    isWatching = isAwaitingAd = true;
    // The cooldown starts before the ad, so a cancelled or failed one costs the wait as well.
    startCooldown();
    // Both start as an error: an exception leaves the result at that and only replaces the reason
    // with its message.
    AdResult::RESULT_CODE result = AD_ERROR;
    std::string reason = "AD_ERROR";
    try {
        result = (co_await ads().showRewardAd(getPlacementName(location) + placementSuffix)).resultCode;
    } catch (const Exception& failure) {
        reason = failure.message();
    }
    if (!isAlive()) co_return;
    const bool isEarned = result == USER_SEEN || result == USER_CLICKED_THROUGH;
    if (result == USER_CANCELLED)
        GameAnalyticsUtils::sendAnalyticsVideoReward(nameOf(location), false, "USER_CANCELLED");
    if (result == AD_ERROR) showError(reason);
    if (isEarned) co_await claimReward(startAdTime);
    isWatching = false;
    // At MAIN_MENU, say, the end of the countdown refreshes the button. MYSTERY_BAG has no
    // countdown, so a cancelled or failed ad must refresh it here, while an earned one leaves it
    // disabled. CHECKPOINT_CHALLENGE is refreshed whatever the result.
    if (isAlive() && (location == CHECKPOINT_CHALLENGE || (!hasCooldown() && !isEarned))) displayAdsAgain();
}

// startAdTime is the moment before the ad, not that of the claim. A failed claim shows the problem
// and ends here, with no animation and no callback.
Task<> WatchVideoButtonController::claimReward(Instant startAdTime) {
    const Promise<RewardedItem> claim =
        earnings().claimWatchAndEarnReward(getPlacementName(location), startAdTime, rewardContext);
    GameAnalyticsUtils::sendAnalyticsVideoReward(nameOf(location), true, "claimed_reward");
    RewardedItem won;
    try {
        won = co_await claim;
    } catch (const Exception& failure) {
        showProblem(failure);
        co_return;
    }
    // At other locations nothing is played here, and showing the reward is left to
    // onClaimCallback.
    if (location == MAIN_MENU || location == GAME_STORE || location == SOLO_CHALLENGE)
        PoolUIUtil::playModalAnimations(won);
    if (const OnClaim tell = onClaimCallback; tell && isAlive()) tell(won);
}

// The failure is logged in either case. A handler given to Init gets the finished popup in place
// of the UI manager, so nothing is opened here then.
void WatchVideoButtonController::showError(const std::string& reason) {
    GameAnalyticsUtils::sendAnalyticsVideoReward(nameOf(location), false, reason);
    GenericModalData popup{localized("common.alert"), localized("watchAndEarn.issue-with-ad-playback"), true,
                           GenericModalData::EntryMood::Neutral};
    popup.addButton("ok", localized("common.ok"));
    if (handleErrorCb) return handleErrorCb(popup);
    UIManager::instance()->openGenericPopup(std::move(popup));
}

void WatchAndEarnBannerLocalization::describe(TypeDescription<WatchAndEarnBannerLocalization>& type) {
    using C = WatchAndEarnBannerLocalization;
    type.name("WatchAndEarnBannerLocalization")
        .base<Component>()
        .field("bannerTextField", &C::bannerTextField, required)
        .field("key", &C::key);
}

// The key names a text, not a number: with the key "coins", the text of watchAndEarn.coins would
// be put in as the amount.
void WatchAndEarnBannerLocalization::onFirstFrame() {
    bannerTextField->setText(
        localized("watchAndEarn.collect-currency-description", {{"amount", localized("watchAndEarn." + key)}}));
}
