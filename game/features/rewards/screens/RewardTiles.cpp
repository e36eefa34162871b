/*
 * Keeps two claimable tiles, their animation and a badge in step with the player's data. Each tile
 * subscribes to its events on loading, works out its state afresh in updateUI and hands the result
 * to setClaimable. That raises onClaimUpdate when the state has changed, and ClaimReadyAnimation,
 * which sits on the same object as a tile, starts or ends its pulse on it. The badge is
 * independent of the tiles and asks for the state of the free case and of the ads itself.
 */
#include "game/features/rewards/screens/RewardTiles.h"

#include "engine/base/Random.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/rewards/widgets/CaseOpening.h"
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

// The two state events are raised at every call, so their listeners must bear repeats.
void IClaimable::setClaimable(bool isNow) {
    (isNow ? onStateReady : onStateNotReady).raise();
    // Raised on a change only, or the animation would start over at every ping. The exchange
    // stores the new value first, so a listener that asks getIsClaimable gets the new answer.
    if (std::exchange(isClaimable, isNow) != isNow) onClaimUpdate.raise(isNow);
}

// ---- the free case ----

void FreeBagController::describe(TypeDescription<FreeBagController>& type) {
    using C = FreeBagController;
    // The events are inherited from IClaimable, so their member pointers have the type of that
    // base. The casts turn them into pointers of this class, like those of the other fields.
    type.name("FreeBagController")
        .base<UIView>()
        .field("timerText", &C::timerText, required)
        .field("onStateReady", static_cast<Event<> C::*>(&C::onStateReady))
        .field("onStateNotReady", static_cast<Event<> C::*>(&C::onStateNotReady))
        .operation("onButtonPressed", &C::onButtonPressed);
}

void FreeBagController::afterLoad() {
    UIView::afterLoad();
    // Looked up on loading only; a feature unlocked later shows its tile the next time it loads.
    object().setActive(isFeatureUnlocked(CueSchoolUnlock::FreeRewards));
    subscribe<MysteryBoxUpdatedEvent>([this](const auto&) { updateUI(); });
    // The countdown moves on with no change in the data, so the ping has to redraw it.
    subscribe<PeriodicPingEvent>([this](const auto&) { updateUI(); });
    updateUI();
}

void FreeBagController::updateUI() {
    const bool isReady = CaseOpening::isFreeCaseReady();
    // With no known time the difference comes to about zero. The value is shown only while the
    // case isn't ready.
    const Duration left = CaseOpening::freeCaseTime().value_or(TimeUtil::now()) - TimeUtil::now();
    timerText->setText(isReady ? localized("mystery.ready") : TimeUtilFormatter::timeRemainingFormatMMS(left));
    setClaimable(isReady);
}

void FreeBagController::onButtonPressed() {
    // Asked anew and not taken from the stored state, since the case may have become ready after
    // the last update.
    if (CaseOpening::isFreeCaseReady())
        CaseOpening::openFreeCase().forget();
    else
        openModal(TemplatePaths::FreeCaseScreen);
}

// ---- the case for pins ----

void PinsEarnedMysteryBox::describe(TypeDescription<PinsEarnedMysteryBox>& type) {
    using C = PinsEarnedMysteryBox;
    type.name("PinsEarnedMysteryBox")
        .base<UIView>()
        .field("progressBar", &C::progressBar, required)
        .field("progressText", &C::progressText, required)
        .field("onStateReady", static_cast<Event<> C::*>(&C::onStateReady))
        .field("onStateNotReady", static_cast<Event<> C::*>(&C::onStateNotReady))
        .operation("onButtonPressed", &C::onButtonPressed);
}

void PinsEarnedMysteryBox::afterLoad() {
    UIView::afterLoad();
    object().setActive(isFeatureUnlocked(CueSchoolUnlock::EightPins));
    subscribe<PinsEarnedUpdatedEvent>([this](const auto&) { updateUI(); });
    subscribe<UserRewardSeasonDataUpdatedEvent>([this](const auto&) { updateUI(); });  // with its pass it takes fewer
    updateUI();
}

void PinsEarnedMysteryBox::updateUI() {
    // The number needed is fetched each time, because it can change while the tile is open.
    const int earned = currentUser()->numberOfPinsEarned, needed = service<UserServiceApi>().getPinsRequired();
    progressText->setText(std::to_string(earned) + '/' + std::to_string(needed));
    // Converted before dividing, as whole numbers would give 0 until the goal is met: 3 of 8 fills
    // 0.375 of the bar.
    progressBar->setValue(static_cast<float>(earned) / static_cast<float>(needed));
    setClaimable(earned >= needed);
}

void PinsEarnedMysteryBox::onButtonPressed() {
    if (getIsClaimable())
        claim().forget();
    else
        tellPlayer("mainmenu.description.eightpins", "mainmenu.button.eightpins");
}

Task<> PinsEarnedMysteryBox::claim() {
    // Holds input until the claim has ended, across the wait, so the case can't be claimed twice
    // by a quick second press.
    const InputLock lock = lockInput(lockKey);
    try {
        const auto items = co_await service<RewardServiceApi>().claimPinsEarned();
        // An answer without items opens nothing and shows no problem.
        if (items.empty()) co_return;
        openModal(TemplatePaths::OpenMysteryRewards,
                  OpenMysteryRewardsLoadData{BagType::pin, {}, items, "main-menu", "pin"});
    } catch (const Exception& refusal) {
        showProblem(refusal);
    }
}

// ---- their animation ----

void ClaimReadyAnimation::describe(TypeDescription<ClaimReadyAnimation>& type) {
    using C = ClaimReadyAnimation;
    type.name("ClaimReadyAnimation")
        .base<Component>()
        .field("claimButton", &C::claimButton, required)
        .field("glints", &C::glints)
        .field("glintMoveSpeed", &C::glintMoveSpeed)
        .field("glintWay", &C::glintWay);
}

void ClaimReadyAnimation::onFirstFrame() {
    // The resting places are taken before anything moves. Sweeps are measured from them, so
    // restarting in the middle of one doesn't make the glints drift.
    for (const Ref<Graphic>& glint : glints)
        glintHomes.push_back(glint->getComponent<RectTransform>()->anchoredPosition());
    getComponent<IClaimable>()->onClaimUpdate.add(*this, [this](bool) { refreshUI(); });
    refreshUI();
}

void ClaimReadyAnimation::refreshUI() {
    constexpr float swell = 1.2f, pulseSeconds = 0.5f, cycleSeconds = 2;
    if (glintHomes.size() != glints.size()) return;  // before its first frame
    // The running loop is played to its end, where the button is back at its normal size, instead
    // of stopping half swollen.
    if (!getComponent<IClaimable>()->getIsClaimable()) return readySequence.endAfterThisLoop();
    // Otherwise the old sequence would go on scaling the same button beside the new one.
    readySequence.kill();
    const auto scale = [this](float size) { claimButton->setLocalScale({size, size, 1}); };
    // The random delay of up to half a second keeps tiles that become ready together from pulsing
    // in step.
    readySequence = Sequence(*this, {.delay = sharedRandom().range(0.f, pulseSeconds), .loops = -1});
    // The button grows to 1.2 from 0 to 0.5 seconds, holds, and shrinks back from 1 to 1.5. The
    // callback at 2 seconds sets the exact size and also stretches the loop with a pause.
    readySequence.insert(0, tweenFrom(*this, 1.f, swell, pulseSeconds, scale, {.ease = Ease::OutCubic}))
        .insert(1, tweenFrom(*this, swell, 1.f, pulseSeconds, scale, {.ease = Ease::OutCubic}))
        .insertCallback(cycleSeconds, [scale] { scale(1); });
    for (std::size_t i = 0; i < glints.size(); ++i) {
        // The index is captured by value because the sweep runs long after the loop has ended. The
        // glint is brightest halfway: its alpha is 0 at share 0, 0.5 at 0.25, 1 at 0.5 and 0 again
        // at 1.
        const auto sweep = [this, i](float share) {
            glints[i]->getComponent<RectTransform>()->setAnchoredPosition(glintHomes[i] - Vec2{glintWay * share, 0});
            glints[i]->setAlpha(1 - std::abs(2 * share - 1));
        };
        // Later glints in the list start sooner: 0.7, 0.5, 0.3 and 0.1 seconds for the first four,
        // which is as many as fit before the start would drop below zero.
        readySequence.insert(0.7f - 0.2f * static_cast<float>(i),
                             tweenFrom(*this, 0.f, 1.f, glintMoveSpeed, sweep, {.ease = Ease::Linear}));
    }
}

// ---- the badge ----

void freeRewardUIWidget::describe(TypeDescription<freeRewardUIWidget>& type) {
    using C = freeRewardUIWidget;
    type.name("freeRewardUIWidget")
        .base<Component>()
        .field("badgeQuantity", &C::badgeQuantity, required)
        .field("onBadgeEnabled", &C::onBadgeEnabled)
        .field("onBadgeDisabled", &C::onBadgeDisabled);
}

void freeRewardUIWidget::onFirstFrame() {
    EventHub& hub = *EventHub::instance();
    hub.subscribe<MysteryBoxUpdatedEvent>(*this, [this](const auto&) { updateBadge(); });
    hub.subscribe<WatchAndEarnDataUpdatedEvent>(*this, [this](const auto&) { updateBadge(); });
    // The free case becomes ready by the mere passing of time, which the ping brings to the badge.
    hub.subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateBadge(); });
}

void freeRewardUIWidget::updateBadge() {
    // The two answers are added as numbers, so an ad to watch together with a ready free case
    // gives 2. The case for pins isn't counted.
    const int count = FreeRewardWatchToEarnController::canDisplayAds(true) + CaseOpening::isFreeCaseReady();
    badgeQuantity->setText(std::to_string(count));
    (count > 0 ? onBadgeEnabled : onBadgeDisabled).raise();
}
