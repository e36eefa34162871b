/*
 * Shows a gain as icons that fly to a target while a number counts up. UpdateCurrencyValue sets
 * the target value, makes the icons and waits; each icon runs its own tweens and reports its
 * landing, which drives the label in OnCloneMoveComplete. The last landing shows the exact target
 * and completes the waiting task. cloneList tells how many icons are still under way, and the
 * completion source exists only while an update waits for them. Each icon's tweens are owned by
 * its component, so one call can end them together.
 */
#include "game/ui/toolkit/CurrencyCounters.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/math/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/toolkit/ToolkitUtil.h"

void CurrencyClone::describe(TypeDescription<CurrencyClone>& type) {
    type.name("CurrencyClone")
        .base<Component>()
        .field("motionEase", &CurrencyClone::motionEase)
        .field("maxStartDelay", &CurrencyClone::maxStartDelay)
        .field("minDuration", &CurrencyClone::minDuration)
        .field("maxDuration", &CurrencyClone::maxDuration)
        .field("delayBeforeVisible", &CurrencyClone::delayBeforeVisible)
        .field("fadeInPercent", &CurrencyClone::fadeInPercent)
        .field("fadeOutPercent", &CurrencyClone::fadeOutPercent)
        .field("strayFromPathDistance", &CurrencyClone::strayFromPathDistance)
        .field("rotationLimit", &CurrencyClone::rotationLimit)
        .field("scalePunchLimit", &CurrencyClone::scalePunchLimit)
        .field("originRect", &CurrencyClone::originRect)
        .field("destinationRect", &CurrencyClone::destinationRect)
        .field("movingRect", &CurrencyClone::movingRect)
        .field("canvasGroup", &CurrencyClone::canvasGroup)
        .field("onCloneMoveBegin", &CurrencyClone::onCloneMoveBegin)
        .field("onCloneMoveComplete", &CurrencyClone::onCloneMoveComplete)
        .operation("Initialize", &CurrencyClone::Initialize)
        .operation("PlayTweens", &CurrencyClone::PlayTweens)
        .operation("KillEmAll", &CurrencyClone::KillEmAll);
}

void CurrencyClone::onWake() {
    if (!movingRect) movingRect = &rectOf(*this);
    if (!canvasGroup) canvasGroup = &getOrAddComponent<CanvasGroup>(object());
    // Invisible from the start, since the flight may begin only after a delay.
    canvasGroup->alpha = 0;
    canvasGroup->blocksRaycasts = false;
}

// Initialize comes first because it kills the component's tweens, which would include the delayed
// start.
void CurrencyClone::onEnabled() {
    Initialize();
    startDelayTween = delayedCall(*this, looksRandom().range(0.f, maxStartDelay), [this] { PlayTweens(); });
}

void CurrencyClone::onDisabled() {
    if (isAlive()) Initialize();
}

// If the start is still pending, a new delay is drawn from the new limit. A flight already under
// way keeps the duration it drew.
void CurrencyClone::UpdateDurationSettings(float runtimeStartDelay, float runtimeMinDuration,
                                           float runtimeMaxDuration) {
    maxStartDelay = runtimeStartDelay;
    minDuration = runtimeMinDuration;
    maxDuration = runtimeMaxDuration;
    if (startDelayTween.isActive()) onEnabled();
}

// The local position at which the icon stands over the middle of the target.
Vec3 CurrencyClone::placeOver(const Ref<RectTransform>& target) const {
    const Object* const parent = movingRect->object().parent();
    // Without a target or a parent there is nothing to convert, so the icon keeps its place.
    if (!target || !parent) return movingRect->localPosition();
    // Goes through world space because the target and the icon may have different parents.
    return withZ(xy(parent->transform().toLocalPoint(target->toWorldPoint(withZ(target->rect().center(), 0)))), 0);
}

// The size of what it comes from, which may be the whole screen.
Vec2 CurrencyClone::firstSize() const {
    constexpr float most = 3;  // times the size with which it arrives
    const Vec2 size = originRect->rect().size();
    if (!destinationRect) return size;
    // Each axis is limited separately, so proportions may change: from 100 by 300 to a target of
    // 40 by 40, the icon starts at 100 by 120. The caller must have checked originRect, which is
    // used above without a test.
    const Vec2 limit = destinationRect->rect().size() * most;
    return {std::min(size.x, limit.x), std::min(size.y, limit.y)};
}

// Tweens are killed first, as a running one would overwrite the values set here.
void CurrencyClone::Initialize() {
    KillEmAll();
    if (!movingRect || !canvasGroup) return;
    canvasGroup->alpha = 0;
    if (originRect) movingRect->setSizeDelta(firstSize());
    movingRect->setLocalPosition(placeOver(originRect));
    movingRect->setLocalRotation({});
    movingRect->setLocalScale(Vec3::one());
}

// Called on a disabled icon, setEnabled first schedules a delayed start through onEnabled;
// Initialize then kills it, so the icon doesn't fly twice. The check between them covers an
// inactive object, which enabling the component doesn't change.
void CurrencyClone::PlayTweens() {
    setEnabled(true);
    if (!isActiveAndEnabled()) return;
    Initialize();
    // One duration is shared by all three parts, so that fade can end the flight just as the path
    // is done.
    const float seconds = looksRandom().range(minDuration, maxDuration);
    fly(seconds);
    wobble(seconds);
    fade(seconds);
    onCloneMoveBegin.raise();
}

void CurrencyClone::fly(float seconds) {
    const auto stray = static_cast<float>(strayFromPathDistance);
    const Vec3 to = placeOver(destinationRect);
    // Bends the path at its middle. From 0,0 to 600,0 with a stray of 300 the middle is 300,0, and
    // the bend falls between 0,-300 and 600,300.
    const Vec3 aside{looksRandom().range(-stray, stray), looksRandom().range(-stray, stray), 0};
    // The tween acts on movingRect, which may belong to another object; alsoOwnedBy lets KillEmAll
    // find it through this component.
    tweenLocalPath(*movingRect, {(movingRect->localPosition() + to) / 2 + aside, to}, seconds,
                   {.ease = motionEase, .alsoOwnedBy = this});
    if (destinationRect) tweenSizeDelta(*movingRect, destinationRect->rect().size(), 0.3f, {.alsoOwnedBy = this});
}

void CurrencyClone::wobble(float seconds) {
    // Lasts twice the flight, so the end of the flight cuts it off halfway.
    punchRotation(*movingRect, {0, 0, looksRandom().range(-rotationLimit, rotationLimit)}, 2 * seconds, {0, 1},
                  {.alsoOwnedBy = this});
    // Delay and duration add up to the flight time: with 1 second and a divisor of 2, the punch
    // waits 0.5 and runs 0.5.
    const float delay = seconds / static_cast<float>(looksRandom().range(2, 5));
    const float growth = lerp(1, scalePunchLimit, looksRandom().range(0.f, 1.f));
    punchScale(*movingRect, Vec3::one() * growth, seconds - delay, {0, 0}, {.delay = delay, .alsoOwnedBy = this});
}

void CurrencyClone::fade(float seconds) {
    // Disabling comes first and resets the icon through onDisabled. The event must come last,
    // because the counter's listener destroys this object.
    const auto arrive = [this] {
        setEnabled(false);
        onCloneMoveComplete.raise();
    };
    // The delay is taken out of the fade's share: a flight of 2 seconds fades in from 0.1 to 0.2.
    // At 0.75 seconds the share is 0.075, less than the delay, so the duration is held at 0 and
    // the icon appears at once after 0.1.
    tween(*canvasGroup, &CanvasGroup::alpha, 1, std::max(fadeInPercent * seconds - delayBeforeVisible, 0.f),
          {.delay = delayBeforeVisible, .alsoOwnedBy = this});
    // Ends exactly with the flight: for 2 seconds it starts at 1.9 and runs 0.1.
    tween(*canvasGroup, &CanvasGroup::alpha, 0, fadeOutPercent * seconds,
          {.delay = seconds * (1 - fadeOutPercent), .onComplete = arrive, .alsoOwnedBy = this});
}

// ---- the counter ----

void CurrencyUpdateManager::describe(TypeDescription<CurrencyUpdateManager>& type) {
    type.name("CurrencyUpdateManager")
        .base<Component>()
        .field("currencyCloneTemplate", &CurrencyUpdateManager::currencyCloneTemplate)
        .field("maxStartDelay", &CurrencyUpdateManager::maxStartDelay)
        .field("minDuration", &CurrencyUpdateManager::minDuration)
        .field("maxDuration", &CurrencyUpdateManager::maxDuration)
        .field("currentValue", &CurrencyUpdateManager::currentValue)
        .field("onSpawnSequenceBegin", &CurrencyUpdateManager::onSpawnSequenceBegin)
        .field("onFirstCloneHit", &CurrencyUpdateManager::onFirstCloneHit)
        .field("onCloneHit", &CurrencyUpdateManager::onCloneHit)
        .field("onFinalCloneHit", &CurrencyUpdateManager::onFinalCloneHit)
        .field("onValueChanged", &CurrencyUpdateManager::onValueChanged)
        .operation("UpdateLabelValue", &CurrencyUpdateManager::UpdateLabelValue)
        .operation("KillEmAll", &CurrencyUpdateManager::KillEmAll);
}

// Keeps the template itself from flying; its copies are enabled one by one in ActivateClones.
void CurrencyUpdateManager::onWake() {
    if (currencyCloneTemplate) currencyCloneTemplate->setEnabled(false);
}

void CurrencyUpdateManager::onDisabled() {
    // Must be read before the tween is killed and the list emptied, as both would hide that an
    // update was running. The label then jumps to the target instead of stopping partway.
    const bool isUnderWay = labelValueTween.isActive() || !cloneList.empty();
    KillEmAll();
    for (const auto& clone : std::exchange(cloneList, {}))
        if (clone) destroy(&clone->object());
    clonesAlreadyActive = false;
    if (isUnderWay && isAlive()) UpdateLabelValue(tweenToValue);
    cancelUpdate();
}

// The source leaves the member before it is cancelled, so a new update started in response finds
// the member free.
void CurrencyUpdateManager::cancelUpdate() {
    if (const auto waiting = std::exchange(tweenCompletionSource, std::nullopt)) waiting->tryCancel();
}

// Affects icons made from now on, not those already flying.
void CurrencyUpdateManager::setOriginRect(RectTransform* origin) {
    if (currencyCloneTemplate) currencyCloneTemplate->originRect = origin;
}

void CurrencyUpdateManager::UpdateLabelValue(double newValue) {
    currentValue = newValue;
    onValueChanged.raise(newValue);
}

// Icons of an earlier update are not removed; they stay in cloneList, and the last one to land
// shows the newer target. Only the branch with icons waits; the task of a plain count ends while
// the label is still counting.
Task<> CurrencyUpdateManager::UpdateCurrencyValue(double newValue, bool tweenToNewValue, bool spawnClones) {
    cancelUpdate();
    KillEmAll();
    tweenToValue = roundToEven(newValue);
    // The limit applies before the conversion, so a huge gain can't overflow the int. From 100 to
    // 103 gives 3 icons, from 100 to 1000 gives 50; a loss is negative and gets none.
    const int count = saturatedInt(std::min<double>(roundToEven(newValue - currentValue), CLONE_LIMIT));
    if (spawnClones && count > 0 && currencyCloneTemplate && isActiveAndEnabled()) {
        // The task is taken before icons exist, because the last landing moves the source out of
        // the member.
        const Task<> arrival = tweenCompletionSource.emplace(*this).task();
        ActivateClones(count);
        co_await arrival;
    } else if (tweenToNewValue && isActiveAndEnabled()) {
        TweenToNewLabelValue();
    } else {
        UpdateLabelValue(newValue);
    }
}

void CurrencyUpdateManager::ActivateClones(int count) {
    for (int i = 0; i < count; ++i) {
        CurrencyClone& clone = *instantiate(*currencyCloneTemplate, &object());
        const float mean = (minDuration + maxDuration) / 2;
        // The first icon starts without delay and takes the mean time, 1.375 seconds by default.
        // Another may still land before it, as the rest draw their times at random.
        i == 0 ? clone.UpdateDurationSettings(0, mean, mean)
               : clone.UpdateDurationSettings(maxStartDelay, minDuration, maxDuration);
        // The icon leaves the list before OnCloneMoveComplete runs, which takes an empty list to
        // mean that this was the last.
        clone.onCloneMoveComplete.add(*this, [this, &clone] {
            std::erase(cloneList, Ref(&clone));
            destroy(&clone.object());
            OnCloneMoveComplete();
        });
        cloneList.emplace_back(&clone);
        clone.object().setActive(true);
        clone.setEnabled(true);
    }
    onSpawnSequenceBegin.raise();
}

// The first landing, whichever icon it is, adds 1 to the label. A single icon raises both the
// first and the final event, but not onCloneHit, which is for landings with others still to come.
void CurrencyUpdateManager::OnCloneMoveComplete() {
    if (!std::exchange(clonesAlreadyActive, true)) {
        UpdateLabelValue(std::min(currentValue + 1, tweenToValue));
        onFirstCloneHit.raise();
    }
    if (!cloneList.empty()) {
        onCloneHit.raise();
        return TweenToNewLabelValue();
    }
    KillEmAll();
    clonesAlreadyActive = false;
    // Taken out before the events, so that an update started by a listener doesn't have its own
    // source completed here. It is set last, when the label already shows the target.
    const auto waiting = std::exchange(tweenCompletionSource, std::nullopt);
    onFinalCloneHit.raise();
    UpdateLabelValue(tweenToValue);
    if (waiting) waiting->trySet();
}

// While icons fly the label stays below the target, which the last of them shows.
void CurrencyUpdateManager::TweenToNewLabelValue() {
    // Runs after each landing but the last, so the count restarts from the value shown. From 100
    // to 110, the first landing shows 101 and nine icons remain, so it counts from 102 to 109.
    // With one or two left it starts no count, and the label waits for the next landing.
    KillEmAll();
    const auto count = [this](double from, double to, float seconds) {
        labelValueTween = tweenFrom(*this, from, to, seconds, &CurrencyUpdateManager::UpdateLabelValue);
    };
    // The time is the widest gap between two landings: by default the earliest is at 0.75 and the
    // latest at 2.5 seconds, which makes 1.75.
    if (cloneList.empty())
        count(currentValue, tweenToValue, maxDuration);
    else if (cloneList.size() >= 3 && currentValue + 1 < tweenToValue)
        count(currentValue + 1, tweenToValue - 1, maxStartDelay + maxDuration - minDuration);
}
