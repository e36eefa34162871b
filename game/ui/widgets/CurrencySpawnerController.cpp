/*
 * Copies a template icon into a container, lets the copies fly and counts their arrivals against
 * clonesRequested. Each arrival goes through OnCloneMoveComplete, which updates the text, raises
 * the hit events and, on the last one, arranges the container's removal. initCurrencyTextUpdater
 * has to come before the spawn, because a request that can't be flown writes the sum immediately
 * and uses up the gain.
 */
#include "game/ui/widgets/CurrencySpawnerController.h"

#include "engine/app/Application.h"
#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/ui/toolkit/CurrencyCounters.h"
#include "game/ui/widgets/UIUtil.h"

void CurrencySpawnerController::describe(TypeDescription<CurrencySpawnerController>& type) {
    using C = CurrencySpawnerController;
    type.name("CurrencySpawnerController")
        .base<Component>()
        .field("currencyCloneTemplate", &C::currencyCloneTemplate, required)
        .field("maxStartDelay", &C::maxStartDelay)
        .field("minDuration", &C::minDuration)
        .field("maxDuration", &C::maxDuration)
        .field("delayBeforeDestroy", &C::delayBeforeDestroy)
        .field("onSpawnSequenceBegin", &C::onSpawnSequenceBegin)
        .field("onFirstCloneHit", &C::onFirstCloneHit)
        .field("onCloneHit", &C::onCloneHit)
        .field("onFinalCloneHit", &C::onFinalCloneHit);
}

RectTransform* CurrencySpawnerController::OriginRect() const { return currencyCloneTemplate->originRect.get(); }

// The waits aren't the spawner's own: input is often locked until they end, also when it is switched off meanwhile.
Promise<> CurrencySpawnerController::SetCurrencyValue(RectTransform* originRect, std::int64_t spawnClones) {
    UpdateCurrencyValue(originRect, spawnClones);
    if (clonesRequested < 1) return Promise<>::resolved();
    const Promise<> arrived;
    const auto resolveAfter = [arrived](float seconds) {
        delayedCall(application(), seconds, [arrived] { arrived.resolve(); });
    };
    onFinalCloneHit.addOnce(*this, [resolveAfter] { resolveAfter(0.2f); });
    // Covers icons that never arrive: onDisabled destroys them without raising onFinalCloneHit.
    resolveAfter(5);
    return arrived;
}

void CurrencySpawnerController::UpdateCurrencyValue(RectTransform* originRect, std::int64_t spawnClones) {
    clonesRequested = 0;
    // Nothing will fly, so the text gets its final sum now.
    if (spawnClones < 0 || !originRect || !isActiveAndEnabled()) return showGain(true);
    currencyCloneTemplate->originRect = originRect;
    // The limit is applied in 64 bits, before the cast: 3,000,000,000 becomes 50 and can't
    // overflow the int.
    clonesRequested = static_cast<int>(std::min<std::int64_t>(spawnClones, cloneLimit));
    ActivateClones();
}

void CurrencySpawnerController::ActivateClones() {
    DestroyCloneContainer();
    currencyCloneTemplate->UpdateDurationSettings(maxStartDelay, minDuration, maxDuration);
    // Copies thus start disabled, and run only once their listener and durations are set.
    currencyCloneTemplate->setEnabled(false);
    cloneContainer = createObject("CloneContainer", &object());
    cloneContainer->addComponent<RectTransform>();
    cloneMovesCompleted = 0;
    onSpawnSequenceBegin.raise();

    // If the spawner is switched off during the loop, onDisabled takes the container away and the
    // loop has to stop.
    for (int i = 0; i < clonesRequested && cloneContainer; ++i) {
        CurrencyClone& clone = *instantiate(*currencyCloneTemplate, cloneContainer.get());
        clone.onCloneMoveComplete.add(*this, [this] { OnCloneMoveComplete(); });
        const float meanDuration = (minDuration + maxDuration) / 2;
        // With the default durations this is a flight of 1.375 seconds without delay.
        if (i == 0) clone.UpdateDurationSettings(0, meanDuration, meanDuration);  // one always leaves at once
        clone.object().setActive(true);
        clone.setEnabled(true);
    }
}

void CurrencySpawnerController::OnCloneMoveComplete() {
    // After cancelAnimation clonesRequested is 0, so the next arrival counts as the last and still
    // raises onFinalCloneHit for those who wait.
    const bool isLast = ++cloneMovesCompleted >= clonesRequested;
    showGain(isLast);
    if (cloneMovesCompleted == 1 && clonesRequested != 1) onFirstCloneHit.raise();
    if (isLast) {
        KillEmAll();
        // A delay of 0 leaves the container until the next spawn or until the spawner is disabled.
        if (delayBeforeDestroy > 0)
            destroyClonesTween = delayedCall(*this, delayBeforeDestroy, [this] { DestroyCloneContainer(); });
        onFinalCloneHit.raise();
    }
    onCloneHit.raise();
}

void CurrencySpawnerController::initCurrencyTextUpdater(std::int64_t currencyValue, std::int64_t currentTotalCurrency,
                                                        Text& currencyText) {
    if (currencyValue > 0) gain = {currencyValue, currentTotalCurrency, &currencyText};
}

void CurrencySpawnerController::showGain(bool isLast) {
    if (!gain || !gain->text) return;
    // A gain of 120 flown with 50 icons has a step of 2: the 49th arrival shows 98 more than
    // before, and the last one jumps to the exact 120. Gains below 50 climb by 1.
    const std::int64_t step = std::max<std::int64_t>(1, gain->amount / cloneLimit);
    gain->text->setText(isLast ? UIUtil::amountText(gain->before + gain->amount)
                               : localizedNumber(gain->before + step * cloneMovesCompleted));
    if (isLast) gain.reset();
}

void CurrencySpawnerController::cancelAnimation() {
    clonesRequested = 0;
    gain.reset();
}

void CurrencySpawnerController::DestroyCloneContainer() {
    KillEmAll();
    destroy(cloneContainer.get());
}

void CurrencySpawnerController::onDisabled() {
    // No arrival will finish the text any more, so the sum is written before the icons go.
    showGain(true);
    clonesRequested = 0;
    DestroyCloneContainer();
}
