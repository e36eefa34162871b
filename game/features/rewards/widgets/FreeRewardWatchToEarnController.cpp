/*
 * Lays a track of rewards out over a fixed row of stops and lets the player earn the next one by
 * watching a video. `layOut` reads the track from the user's data, fills the stops and picks
 * `nextNode`, on which the label, the button and `watch` depend. A press runs `watch`, which plays
 * the video, claims the reward and shows it. The progress is not advanced here: the stops change
 * when an event reports new data. Pings refresh the timer, and the ad service's callback refreshes
 * the button.
 */
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"

#include "engine/async/Wait.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/StringExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/ads/api/AdvertisingServiceApi.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"

using Node = FreeRewardWatchToEarnItemController;
using Panel = FreeRewardWatchToEarnController;

namespace {

constexpr const char *placement = "progressiveRewards", *videoLocation = "PROGRESSIVE_REWARDS";

AdvertisingServiceApi& ads() { return service<AdvertisingServiceApi>(); }

// Can be null, so callers test it before they read from it.
const auto& currentTrack() { return currentUser()->watchAndEarnUserData->progressiveRewards.currentRewardTrack; }

// The rewards of the current track; none without one.
std::vector<std::shared_ptr<RewardItem>> rewardsOfTrack() {
    const auto data = currentGameData();
    // An id that the catalogue lacks gives no track, and thus an empty list, just as having no
    // track does. Single rewards that it lacks are left out.
    const auto track = currentTrack() ? getOrDefault(data->progressiveRewardTracks, currentTrack()->id) : nullptr;
    std::vector<std::shared_ptr<RewardItem>> rewards;
    for (const std::string& id : track ? track->rewardIds : std::vector<std::string>())
        if (const auto reward = getOrDefault(data->rewards, id)) rewards.push_back(reward);
    return rewards;
}

// A case stands for all that comes with it.
std::shared_ptr<IReward> mainRewardOf(const RewardItem& item) {
    const DisplayRewards all = RewardUtil::GetRewards(item);
    // The first case wins wherever it stands: of cash, a case and a cue ball, the case is
    // returned. Without a case it is the first reward, and null if there are none.
    for (const auto& reward : all)
        if (dynamic_cast<CaseReward*>(reward.get())) return reward;
    return all.empty() ? nullptr : all.front();
}

}  // namespace

// ---- a stop ----

void FreeRewardWatchToEarnItemController::describe(TypeDescription<FreeRewardWatchToEarnItemController>& type) {
    type.name("FreeRewardWatchToEarnItemController")
        .base<Component>()
        .field("globalRewardImage", &Node::globalRewardImage, required)
        .field("rewardQty", &Node::rewardQty, required)
        .field("stepNumber", &Node::stepNumber, required)
        .field("onLocked", &Node::onLocked)
        .field("onWatch", &Node::onWatch)
        .field("onWatched", &Node::onWatched)
        .field("wasWatched", &Node::wasWatched);
}

// Raises the event for the stop's state, then fills in number, picture, quantity and the name that
// the watch label uses. `locked` goes before `watched`.
void FreeRewardWatchToEarnItemController::setupItem(int number, bool locked, bool watched,
                                                    const RewardItem& rewardItem) {
    (locked ? onLocked : watched ? wasWatched : onWatch).raise();
    // Raised only on a change from false to true. At the first layout the optional is still empty,
    // which is not equal to false, so a stop that starts out as watched raises nothing here.
    if (std::exchange(isCompletedBefore, watched) == false && watched) onWatched.raise();
    stepNumber->setText(std::to_string(number));

    const std::shared_ptr<IReward> reward = mainRewardOf(rewardItem);
    globalRewardImage->setData(reward);
    if (const auto* const bag = dynamic_cast<CaseReward*>(reward.get())) {
        rewardQty->setText("×1");
        rewardName = "1 " + insideSentence(bag->bagName());
    } else if (const auto* const ball = dynamic_cast<CueBallItemReward*>(reward.get())) {
        const int count = ball->cueBallPack.count;
        rewardQty->setText("×" + localizedNumber(count));
        // One ball and several balls have separate texts, chosen by the plain count and not by its
        // localized form.
        rewardName = localized(count == 1 ? "freereward.ad-section.cue-ball" : "freereward.ad-section.cue-balls",
                               {{"count", localizedNumber(count)}});
    } else if (const auto* const currency = dynamic_cast<CurrencyReward*>(reward.get())) {
        rewardQty->setText(CurrencyBarController::currencyTextFormatter(currency->amount));
        rewardName = rewardQty->text() + ' ' + insideSentence(currency->currencyName());
    }
}

// ---- the track ----

void FreeRewardWatchToEarnController::describe(TypeDescription<FreeRewardWatchToEarnController>& type) {
    type.name("FreeRewardWatchToEarnController")
        .base<Component>()
        .field("rewardItems", &Panel::rewardItems)
        .field("timer", &Panel::timer, required)
        .field("watchButton", &Panel::watchButton, required)
        .field("watchLabel", &Panel::watchLabel, required)
        .field("rail", &Panel::rail, required)
        .operation("onWatchBtn", &Panel::onWatchBtn);
}

Promise<bool> FreeRewardWatchToEarnController::areAdsAvailable() {
    // The ad service has to validate first; otherwise the answer is no, without asking whether an
    // ad is ready.
    return ads().validate() ? WatchVideoButtonController::isAdReady(placement) : Promise<bool>::resolved(false);
}

bool FreeRewardWatchToEarnController::canDisplayAds(bool displayOnlyIfNotWatchedAllAds) {
    const auto count = std::ssize(rewardsOfTrack());
    // A count above zero also proves that there is a current track, so the order of the tests
    // protects the dereference. With five rewards and a next index of 5, the answer is yes for
    // false and no for true.
    return count > 0 && (!displayOnlyIfNotWatchedAllAds || currentTrack()->nextToClaimIndex < count);
}

void FreeRewardWatchToEarnController::setup(CurrencyBarController* hud) {
    customCurrencyBarController = hud;
    // The subscriptions are made for this component, and the first layout follows at once, without
    // waiting for an event.
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
    EventHub::instance()->subscribe<WatchAndEarnDataUpdatedEvent>(*this, [this](const auto&) { layOut(); });
    ads().registerCallback(*this, [this] { updateButton(); });
    layOut();
}

// A short track keeps the first stop and the last ones. A long one moves on with the player.
void FreeRewardWatchToEarnController::layOut() {
    object().setActive(canDisplayAds(false));
    if (!canDisplayAds(false)) return;
    const auto rewards = rewardsOfTrack();
    const int stops = static_cast<int>(rewardItems.size()), next = currentTrack()->nextToClaimIndex;
    // Eight rewards on five stops give a surplus of 3 and no unused stops. Three rewards give a
    // surplus of -2, hence two unused ones.
    const int surplus = static_cast<int>(rewards.size()) - stops, unused = std::max(0, -surplus);
    // The window moves so that the next reward sits on the last stop, and halts at the end of the
    // track. With eight rewards on five stops, next 2 gives first 0, next 5 gives 1 (indices 1 to
    // 5), and next 8 is held at 3.
    const int first = std::clamp(next - stops + 1, 0, std::max(0, surplus));
    // Stays empty when no stop holds the next index, which disables the button and selects the
    // label for a finished track.
    nextNode = {};
    for (int stop = 0; stop < stops; ++stop) {
        // The unused stops are those right after the first. With three rewards on five stops,
        // stops 0, 3 and 4 are used, for indices 0, 1 and 2.
        const bool isUsed = stop == 0 || stop > unused;
        rewardItems[stop]->object().setActive(isUsed);
        if (!isUsed) continue;
        const int index = first + (stop == 0 ? 0 : stop - unused);
        rewardItems[stop]->setupItem(index + 1, index > next, index < next, *rewards[index]);
        if (index == next) nextNode = rewardItems[stop];
    }
    // Counts the steps between used stops: five of them have four gaps, so a next reward two stops
    // from the first gives 0.5. With a single used stop there is no gap, and the lower bound of 1
    // prevents a division by zero.
    rail->setValue(static_cast<float>(next - first) / static_cast<float>(std::max(1, stops - unused - 1)));
    watchLabel->setText(nextNode ? localized("freereward.ad-section.watch", {{"reward", nextNode->description()}})
                                 : localized("freereward.ad-section.all-watched"));
    updateTimer();
    updateButton();
}

void FreeRewardWatchToEarnController::updateTimer() {
    const auto& track = currentTrack();
    // Pings also arrive while there is no track, hence the placeholder.
    timer->setText(track ? TimeUtilFormatter::timeRemainingFormat(track->startTime + track->duration.toDuration() -
                                                                  TimeUtil::now())
                         : "---");
}

void FreeRewardWatchToEarnController::updateButton() {
    // The answer may come later, so `nextNode` and `watchingAd` are read when it arrives, not when
    // it was asked for.
    areAdsAvailable().done(
        *this, [this](bool areThere) { watchButton->SetInteractable(areThere && nextNode && !watchingAd); });
}

void FreeRewardWatchToEarnController::onWatchBtn() {
    if (nextNode && !watchingAd) watch().forget();
}

Task<> FreeRewardWatchToEarnController::watch() {
    // Kept here because a layout during the video may point `nextNode` at another stop, or at
    // none.
    const Ref<Node> node = nextNode;
    const Instant startAdTime = TimeUtil::now();
    // Set before the first wait, so that another press does not start a second video. Exceptions
    // are caught below, so the flag is cleared after a failure too.
    watchingAd = true;
    updateButton();
    try {
        // Claims only after a video seen to its end, and only if the stop is still there.
        if (co_await playVideo() && node) co_await claimReward(node, startAdTime);
    } catch (const Exception& failure) {
        CrashManager::sendHandledCrashReport(std::current_exception());
        showProblem(failure);
    }
    watchingAd = false;
    if (isAlive()) updateButton();
}

// True when he has seen all of it; otherwise he has been told.
Task<bool> FreeRewardWatchToEarnController::playVideo() {
    // Stays empty if no ad was available or something threw. The player then reads that none is
    // ready, while a result other than `USER_SEEN` tells him that watching failed.
    std::optional<AdResult> result;
    try {
        co_await FlowManager::showTargetedAdsModalIfNeeded(*currentUser());
        // Ends with the try block, so input is free again before the player is told anything.
        const InputLock lock(*this, WatchVideoButtonController::WATCH_VIDEO_BUTTON_CONTROLLER_LOCK);
        if (co_await areAdsAvailable()) result = co_await ads().showRewardAd(placement);
    } catch (const Exception&) {  // as if there were none
    }
    // The component may have gone during the video; then nothing is reported or claimed.
    if (!isAlive()) co_return false;
    const bool isSeen = result && result->resultCode == AdResult::RESULT_CODE::USER_SEEN;
    if (result) GameAnalyticsUtils::sendAnalyticsVideoReward(videoLocation, isSeen, result->codeName());
    if (!isSeen)
        tellPlayer(result ? "freereward.ad-section.watch-fail" : "freereward.ad-section.not-ready", "common.alert");
    co_return isSeen;
}

Task<> FreeRewardWatchToEarnController::claimReward(Ref<Node> node, Instant startAdTime) {
    const InputLock lock(*this, claimLock, LockVisual::none);
    // Has to begin before the claim, or the counter could show the new balance before the currency
    // has flown to it. It lasts until this coroutine ends.
    const CurrencyBarPause pause(customCurrencyBarController.get());
    RewardedItem won = co_await service<WatchAndEarnServiceApi>().claimWatchAndEarnReward(placement, startAdTime, {});
    // The reward is claimed by now; without its cell there is just nowhere to show it from.
    if (!node) co_return;
    const Ref<CurrencyBarController> ownBar = customCurrencyBarController;
    if (ownBar) ownBar->display(true);
    // Takes what flies out of `won`, so the test below sees only what is left. A reward of nothing
    // but currency that has flown ends there, without a modal.
    co_await PoolUIUtil::playCurrencyAwardAnimation(*node->globalRewardImage, won, 0, ownBar.get());
    if (ownBar) ownBar->display(false);
    if (!node || won.getNumberOfRewards() == 0) co_return;
    // Neither show is awaited: it runs on while this coroutine ends and gives up its lock and the
    // pause.
    if (const auto bagType = RewardUtil::nullableBagTypeFromRewardId(won.id))
        PoolUIUtil::playCaseAnimation(won, *bagType, "cue-school-menu", "event_reward");
    else
        PoolUIUtil::playModalAnimations(won);
    co_await seconds(0.35f, TimeKind::unscaled);  // until the modal has a lock of its own
}
