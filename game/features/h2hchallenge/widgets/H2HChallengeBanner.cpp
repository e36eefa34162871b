/*
 * Drives the challenge banner on a screen: it shows the points the player last saw, then plays the
 * gain up to the present ones. follow draws the first state and starts run, which waits until the
 * screen is free, plays an unseen ending, and then repeats a pass for each update until the visit
 * is cancelled. The client settings remember the seen points, the introduction and the refill
 * tooltip between visits. The update event only sets hasUpdate, so an animation is never
 * interrupted by new data.
 */
#include "game/features/h2hchallenge/widgets/H2HChallengeBanner.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/h2hchallenge/api/TemplatePaths.h"
#include "game/features/h2hchallenge/widgets/H2HChallengePointMultiplierController.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeProgressController.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/text/Timers.h"
#include "game/ui/widgets/CurrencySpawnerController.h"

namespace {

using Banner = H2HChallengeBanner;
using Entry = H2HChallengeUserData::Entry;

// Caps the effect: a gain of 5 sends 5, a gain of 300 sends 12.
constexpr int mostStars = 12;

// An entry whose config is not attached yet counts as none, so callers may use config freely.
std::optional<Entry> activeEntry() {
    const auto& entry = currentUser()->h2hChallenges->activeEntry;
    return entry && entry->cohort() ? entry : std::nullopt;
}

// Below the lowest stage that waits for its claim, so that the bar passes it again.
int seenPointsOf(const Entry& entry) {
    // Seen points of another challenge count as 0. With 40 seen of 100 and an unclaimed stage at
    // 30, the result is min(40, 29) = 29, so the bar starts just short of that stage.
    const auto& seen = currentClientSettings().lastSeenH2HChallengePoints;
    int points = seen && seen->h2hChallengeId == entry.h2hChallengeId ? std::min(seen->points, entry.points) : 0;
    for (const std::string& id : entry.rewardsAvailable)
        if (const H2HChallengeStage* const stage = entry.getStage(id))
            points = std::min(points, stage->pointsRequired - 1);
    return points;
}

// One that has ended before he saw its last points.
std::optional<Entry> unseenEnding() {
    const auto& seen = currentClientSettings().lastSeenH2HChallengePoints;
    // Only the challenge whose points were last seen is looked up; other finished ones are not
    // considered.
    const Entry* const ended =
        seen ? currentUser()->h2hChallenges->completedEntries.find(seen->h2hChallengeId) : nullptr;
    return ended && ended->cohort() && ended->points > seen->points ? std::optional(*ended) : std::nullopt;
}

bool isCovered() {
    return std::ranges::any_of(std::array{LayerType::Popups, LayerType::Splash},
                               [](LayerType type) { return layerOf(type).getCurrentView(true) != nullptr; });
}

}  // namespace

void H2HChallengeBanner::describe(TypeDescription<H2HChallengeBanner>& type) {
    type.name("H2HChallengeBanner")
        .base<Component>()
        .field("h2HChallengeProgress", &Banner::h2HChallengeProgress, required)
        .field("multiplier", &Banner::multiplier, required)
        .field("h2hChallengeTimer", &Banner::h2hChallengeTimer, required)
        .field("gainText", &Banner::gainText, required)
        .field("currencySpawner", &Banner::currencySpawner, required)
        .field("refillTag", &Banner::refillTag, required)
        .field("onH2HChallengeOn", &Banner::onH2HChallengeOn)
        .field("onH2HChallengeOff", &Banner::onH2HChallengeOff)
        .field("onEnableTooltip", &Banner::onEnableTooltip)
        .field("onDisableTooltip", &Banner::onDisableTooltip)
        .operation("onH2HChallengeWidgetClicked", &Banner::onH2HChallengeWidgetClicked);
}

// An unseen ending takes precedence over the running challenge. The banner is drawn before run
// starts, as run waits for some time before it draws anything.
void H2HChallengeBanner::follow(UIView& screen) {
    const auto ending = unseenEnding();
    show(ending ? ending : activeEntry());
    // Several updates during one animation merge into a single further pass, which reads the
    // latest entry.
    screen.subscribe<UserH2HChallengeDataUpdatedEvent>([this](const auto&) { hasUpdate = true; });
    run(&screen, screen.whileLoaded().lifeToken()).forget();
}

// Each wait takes the visit's token, so leaving the screen ends the sequence.
Task<> H2HChallengeBanner::run(Ref<UIView> screen, CancellationToken visit) {
    co_await until([screen] { return screen && screen->doneShowing(); }, visit);
    co_await seconds(0.5f, TimeKind::unscaled, visit);  // for the screen's own news to open
    co_await until([] { return !isCovered(); }, visit);
    // activeEntry comes first so that the introduction is not marked as seen while no challenge is
    // running.
    if (activeEntry() && !std::exchange(editableClientSettings().hasSeenH2HChallenge, true)) {
        saveClientSettings();
        co_await runModal(TemplatePaths::H2HChallengeInfoModal);
    }
    // Asked again after the waits, since an update may have come meanwhile.
    if (const auto ending = unseenEnding(); ending && !visit.isCancelled()) {
        co_await playNewPoints(*ending, visit);
        // Leaves the final result on view before the loop replaces it with the running challenge.
        co_await seconds(1.5f, TimeKind::unscaled, visit);
    }
    while (!visit.isCancelled()) {
        const auto entry = activeEntry();
        show(entry);
        if (entry) co_await playNewPoints(*entry, visit);
        if (entry && !visit.isCancelled()) showRefillTooltipIfValid(*entry);
        H2HChallengeRewardsProcessor::processRewards().done();  // of one that has just ended
        // The exchange consumes the flag, so one update gives one pass. An update that came during
        // the pass is still set here and starts the next at once.
        co_await until([this] { return isAlive() && std::exchange(hasUpdate, false); }, visit);
    }
}

void H2HChallengeBanner::show(const std::optional<Entry>& entry) {
    (entry ? onH2HChallengeOn : onH2HChallengeOff).raise();
    if (!entry) return;
    // Starts the bar at the seen points, so playNewPoints has a distance to fill.
    h2HChallengeProgress->init(*entry, seenPointsOf(*entry));
    multiplier->setData(*entry);
    refillTag->setActive(isRefillOffered(*entry));
    h2hChallengeTimer->setData(entry->config->endTime,
                               [](Duration left) { return TimeUtilFormatter::timeRemainingFormatHMS(left); });
}

// Takes its own copy, as an update may replace the user's entry during the waits. With 100 points
// and 29 seen, it announces a gain of 71; without a gain it returns before pausing anything.
Task<> H2HChallengeBanner::playNewPoints(Entry entry, CancellationToken visit) {
    const int gain = entry.points - seenPointsOf(entry);
    if (gain <= 0) co_return;
    const auto pause = UINotificationManager::pauseNotifications();  // a toast would cover the bar
    // Keeps a click from opening the modal until the bar has finished.
    isAnimating = true;
    gainText->setText("+" + toBigRounded(gain));
    currencySpawner->UpdateCurrencyValue(gainText->getComponent<RectTransform>(), std::min(gain, mostStars));
    co_await seconds(1, TimeKind::unscaled, visit);
    co_await orCancelled(h2HChallengeProgress->startAnimation());
    // The bar's animation can end after the banner is gone. Throwing here ends run as well, which
    // would otherwise go on to use the banner.
    if (!isAlive()) throw CancelledException();
    gainText->setText("");
    isAnimating = false;
}

// Once a challenge, and again after the multiplier has been at its top.
void H2HChallengeBanner::showRefillTooltipIfValid(const Entry& entry) {
    const bool isOffered = isRefillOffered(entry);
    const std::string mark = isOffered ? entry.h2hChallengeId : "";
    // The mark carries the challenge's id only while a refill is offered. The same mark as before
    // means nothing new and ends here; storing the other mark once the offer lapses makes the next
    // offer count as new.
    if (std::exchange(editableClientSettings().lastSeenPurchaseRefillTooltip, mark) == mark) return;
    saveClientSettings();
    if (!isOffered) return;
    onEnableTooltip.raise();
    delayedCall(*this, 5, [this] { onDisableTooltip.raise(); });
}

// Reads the entry afresh, so the modal opens with the latest points and not with those drawn last.
void H2HChallengeBanner::onH2HChallengeWidgetClicked() {
    const auto entry = activeEntry();
    if (!entry || isAnimating) return;
    onDisableTooltip.raise();
    openModal(TemplatePaths::H2HChallengeModal, *entry);
}

// The returned promise is already resolved: it does not tell when the rewards have been handed
// out, which goes on by itself.
Promise<> H2HChallengeRewardsProcessor::processRewards() {
    const auto grants = h2hChallengeService().getH2HChallengeGrants();
    StageRewards::handOutLeftovers({grants.begin(), grants.end()}, "common.h2h-challenge", "grandprix").forget();
    return Promise<>::resolved();
}
