// The checkpoint screen below its ladder: lives, clocks, and what its buttons do.
#include "engine/base/Random.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/checkpoint/screens/CheckpointChallengeModals.h"
#include "game/features/checkpoint/screens/CheckpointChallengeScreenController.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/Current.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/EntryWarningModalController.h"
#include "game/ui/widgets/UIUtil.h"

namespace {

using Screen = CheckpointChallengeScreenController;

// With this much time left or less, `onRestart()` warns the player before he pays.
const Duration lateForRestart = Duration::fromMinutes(60);

// Never negative: an end that has passed gives zero, and so does a missing one. Callers can
// therefore test for more than zero to learn whether something still runs.
Duration timeUntil(const std::optional<Instant>& end) {
    return end ? std::max(*end - TimeUtil::gameTimeNow(), Duration::zero()) : Duration::zero();
}

// The look-up may find no store item for this price, in which case null is handed on. The item is
// held until the whole expression is done, so the plain pointer is good during the call.
std::string priceText(const CurrencyPrice& price) {
    return StoreUIUtil::getCurrencyText(price, checkpointService().getStoreItem(price.price).get());
}

// One of the stage's tours, as far as he has opened them; 0 stands for his highest.
std::shared_ptr<H2HConfigItem> drawTour(const CheckpointStage& stage, TourType tourType) {
    const int highest = service<H2HServiceApi>().getHighestUserTourUnlock(tourType);
    const int drawn =
        stage.tourIds.empty() ? 0 : stage.tourIds[sharedRandom().range(0, static_cast<int>(stage.tourIds.size()))];
    // The lower bound is applied first, so his highest tour has the last word. If that is 4, a
    // draw of 7 becomes 4, a draw of -2 becomes 1 and a draw of 0 becomes 4. If it is 0, the
    // number is 0 too and the test below gives null.
    const int number = drawn == 0 ? highest : std::min(std::max(drawn, 1), highest);
    const auto* const tours = currentGameData()->h2hConfigs.find(tourType);
    // Tour numbers count from 1 and positions in the map from 0, so tour 3 is entry 2. A tour type
    // without tours, or a number beyond them, gives null.
    return tours && number >= 1 && number <= std::ssize(*tours) ? tours->begin()[number - 1].second : nullptr;
}

}  // namespace

// ---- lives and clocks ----

std::int64_t CheckpointChallengeScreenController::bonusLives() {
    return currentUser()->globalProgress->checkpointChallengeToken;
}

bool CheckpointChallengeScreenController::isComplete() const {
    return current.isChallengeComplete(TimeUtil::gameTimeNow());
}

// Needs `current` to have its `config` and a cohort in it, as both are dereferenced without a
// test.
void CheckpointChallengeScreenController::setupStatus() {
    // Copies the first heart until there is one for each life: 1 heart and 3 lives make two
    // copies. The list must hold a heart beforehand, and surplus hearts aren't removed.
    while (std::ssize(hearts) < current.config->lives)
        hearts.emplace_back(instantiate(*hearts.front(), hearts.front()->object().parent()));
    const auto& price = current.checkpointCohort()->resetCurrencyPrice;
    resetButtonLabel->setText(
        localized("tournaments.restart-with-cost", {{"quantity", price ? priceText(*price) : "???"}}));
    watchVideoButtonController->Init(WatchToEarnLocation::CHECKPOINT_CHALLENGE, true,
                                     {current.checkpointChallengeId, "", ""});
    // Draws everything once before subscribing, so the screen needn't wait for the first ping to
    // be right.
    updateStatus();
    subscribe<PeriodicPingEvent>([this](const auto&) { updateTimers(); });
    // Merely raises a flag; nothing is redrawn from within this event.
    subscribe<GlobalProgressUpdatedEvent>([this](const auto&) { hasUpdate = true; });
}

// Each part reads `current` anew, so call this whenever that record has been replaced.
void CheckpointChallengeScreenController::updateStatus() {
    setLivesUI(current.lives, bonusLives());
    updateButtonState();
    updateTimers();
    updateVideoSkipButton();
}

void CheckpointChallengeScreenController::setLivesUI(int lives, std::int64_t totalBonusLives) {
    // Hearts from index `lives` onward are lost: with 3 hearts and 2 lives, only index 2 is.
    for (int i = 0; i < std::ssize(hearts); ++i) hearts[i]->show("lost", i >= lives);
    bonusLifeLabel->setText(UIUtil::amountText(totalBonusLives));
    // Shown only if both kinds of lives together come to none and the run is still open; a single
    // bonus life hides it.
    extraLivesObject->setActive(lives + totalBonusLives < 1 && !isComplete());
}

Promise<> CheckpointChallengeScreenController::playAward(RectTransform* origin, int quantity) {
    // The lives are read when the currency animation is over, not when it starts, so the labels
    // show the balance of that later moment.
    return currencySpawnerController->SetCurrencyValue(origin, quantity).then(*this, [this] {
        setLivesUI(current.lives, bonusLives());
    });
}

// Buying and restarting can't both apply: buying needs a run that isn't complete, restarting one
// whose last stage is reached. A run that ran out of time gets neither, so it shows the play state
// with the button disabled.
void CheckpointChallengeScreenController::updateButtonState() {
    const bool canRestart = current.checkpointCohort()->resetCurrencyPrice && current.getPercentageComplete() >= 1 &&
                            timeUntil(current.expirationTime) > Duration::zero();
    playBtn->setInteractable(!isComplete());
    (current.resetProgressTimeout && !isComplete() ? onStateBuyNow : canRestart ? onStateReset : onStatePlay).raise();
}

// Runs on every ping, and from `updateStatus()` as well, so it works out the remaining times
// afresh instead of counting down.
void CheckpointChallengeScreenController::updateTimers() {
    const Duration left = timeUntil(current.expirationTime), untilLife = timeUntil(current.refreshLifeTimeEnd());
    endTimeLabel->setText(localized("checkpoint.ends-in", {{"time", TimeUtilFormatter::timeRemainingFormatHMS(left)}}));
    lifeRenTimeLabel->setText(
        untilLife > Duration::zero() && !isComplete()
            ? localized("checkpoint.next-life", {{"time", TimeUtilFormatter::timeRemainingFormatMSS(untilLife)}})
            : localized("checkpoint.lives"));
    for (const auto& item : items) item->updateBuyBackTime();
    // What follows is for an event that has ended, and replaces the countdown set above. It runs
    // again on each later ping, so whatever listens to `onEventOver` must bear repeats.
    if (left > Duration::zero()) return;
    endTimeLabel->setText(localized("common.ended"));
    updateButtonState();
    onEventOver.raise();
}

void CheckpointChallengeScreenController::updateVideoSkipButton() {
    const WatchAndEarnUserData& videos = *currentUser()->watchAndEarnUserData;
    const auto* const reward = currentGameData()->rewards.find(current.checkpointCohort()->adRewardId);
    // An ad shortens the wait for a life, so it is offered only while such a wait is running.
    const bool isOffered = reward && videos.enabledOnCheckpointScreen && !isComplete() &&
                           timeUntil(current.refreshLifeTimeEnd()) > Duration::zero();
    watchToEarnBar->setActive(isOffered);
    if (!isOffered) return;
    // The return above has ruled out a null `reward`. One without a skip time is shown as an empty
    // period.
    const std::string time =
        TimeUtilFormatter::timeRemainingFormatApproximation((*reward)->skipTime.value_or(Period()).toDuration());
    watchVideoButtonController->setButtonLabel(localized("sideEvent.screen.video-skip-label", {{"time", time}}));
    // A challenge with no recorded time gets the present moment, which means no further wait for
    // the ad.
    const Instant* const next = videos.checkpointAvailableTimes.find(current.checkpointChallengeId);
    watchVideoButtonController->setNextAvailableInstant(next ? *next : TimeUtil::now());
}

// ---- playing ----

void CheckpointChallengeScreenController::onPlay() {
    // The order counts: a finished run stops here before lives are considered, so he is never
    // asked to buy lives for it. The choice of a cue ball comes only after lives are settled.
    if (isComplete()) return;
    if (isOutOfLives()) return purchaseLives();
    if (currentUser()->isCueballQuickSelectEnabled("sideevent")) return chooseCueBall().forget();
    enterMatch();
}

Task<> CheckpointChallengeScreenController::chooseCueBall() {
    // The popup can outlive this screen, so the callback holds a `Ref` and tests it before use. It
    // closes the popup first and then goes on to the match.
    const EquipmentSelectLoadData choice{.onEnter = [self = Ref<Screen>(this)] {
        if (!self) return;
        dismissIfOpen(self->equipmentModal);
        self->enterMatch();
    }};
    equipmentModal = co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::EquipmentSelectModal,
                                                                       LayerType::Popups, choice);
}

void CheckpointChallengeScreenController::enterMatch() {
    // Tested again because time may have run out while he was choosing his cue ball.
    if (isComplete()) return showToast("checkpoint.event-over");
    const TourType tourType = current.config->tourType;
    // A run that isn't complete has fewer wins than the last stage needs, so there is a stage to
    // play. This holds for a cohort with at least one stage, and it depends on the test above.
    const auto tour = drawTour(*current.checkpointStage(), tourType);
    // Stays false if no tour was found; then no screen opens either.
    isEnteringMatch = tour != nullptr;
    if (tour)
        openScreen(TemplatePaths::LoadingVsMatch,
                   LoadingVsMatchLoadData{.h2hConfigItem = tour,
                                          .currencyType = CurrencyType::CheckpointChallengeToken,
                                          .tourType = tourType,
                                          .userCheckpointChallenge = current});
}

void CheckpointChallengeScreenController::onInfo() { openModal(TemplatePaths::CheckpointChallengeInfoModal, current); }

// ---- paying ----

void CheckpointChallengeScreenController::purchaseLives() {
    // Tests the state itself, so a call at the wrong moment does nothing.
    if (!isOutOfLives() || isComplete()) return;
    const CheckpointChallengePurchaseModalController::LoadData offer{
        *current.checkpointStage(), current.config->tourType, [self = Ref<Screen>(this)] {
            if (self) self->onLivesBought();
        }};
    // Loading takes time, so `purchaseModal` is set only when the popup is there, and not right
    // after this call.
    UIManager::instance()
        ->loadViewIntoLayer(TemplatePaths::CheckpointChallengePurchaseModal, LayerType::Popups, offer)
        .done(*this, [this](Ref<UIView> modal) { purchaseModal = modal; });
}

void CheckpointChallengeScreenController::onLivesBought() {
    // The server hears of the purchase only while the deadline for being out of lives is set and
    // the run is open. The hearts' animation plays in either case.
    if (current.resetProgressTimeout && !isComplete())
        checkpointService().checkpointChallengeOutOfLivesResponse(current.checkpointChallengeId, true).done();
    cpcAnimController->play(CheckpointChallengeAnimController::CheckpointChallengeAnimationState::HEART_INCREASE)
        .forget();
}

void CheckpointChallengeScreenController::onRestart() {
    // A copy, because `restart` may run much later from the warning, when `current` may hold
    // something else.
    const auto price = current.checkpointCohort()->resetCurrencyPrice;
    if (!price) return;
    const auto restart = [self = Ref<Screen>(this), price] {
        if (self) self->processReset(*price).forget();
    };
    // With 61 minutes left the restart goes ahead at once; with exactly 60 or fewer the warning
    // comes first, and is handed the same `restart`.
    if (timeUntil(current.expirationTime) > lateForRestart) return restart();
    openModal(TemplatePaths::EntryWarningModal,
              EntryWarningModalController::LoadData{localized("checkpoint.entry-warning-header"),
                                                    localized("checkpoint.entry-warning-body"), *price, restart,
                                                    priceText(*price)});
}

// Once he has paid the restart is sent, whatever becomes of this screen or of what it remembers.
Task<> CheckpointChallengeScreenController::processReset(CurrencyPrice price) {
    // Sets the flag and looks at its old value in one step, so a second tap during the payment
    // ends here and doesn't pay twice.
    if (std::exchange(isRestarting, true)) co_return;
    CheckpointChallengeServiceApi& challenges = checkpointService();
    // Copied before the first wait, since `current` may change or the screen may be gone once the
    // payment is through.
    const std::string id = current.checkpointChallengeId;
    if (co_await securePayment(price, challenges.getStoreItem(price.price))) {
        // If the screen is gone there is nothing to lock and the lock stays empty. Otherwise input
        // is held until the end of this block, past the server's answer or the error.
        const InputLock lock = isAlive() ? lockInput(CHECKPOINT_PURCHASE_LOCK) : InputLock();
        // Forgets how the old run stood. It isn't waited for and its failure is ignored, so it
        // can't hold up a restart that has been paid for.
        challenges.removeCheckpointChallengeSaveData(id).fail(*this, [] {});
        try {
            // A refusal is thrown, and ends as an error message instead of leaving the task.
            co_await challenges.resetCheckpointChallenge(id);
        } catch (const Exception&) {
            showPurchaseError(std::current_exception());
        }
    }
    // Reached when the payment didn't go through as well as after a restart that worked or failed,
    // so the button can be used again.
    isRestarting = false;
}
