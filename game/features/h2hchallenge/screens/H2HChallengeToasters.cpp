/*
 * Plays the two toasts of the challenge, one for a changed multiplier and one for new points. Each
 * run first claims isShowingUIToaster, fills its texts with the old state, raises onShowToast,
 * waits, switches to the new state, waits again, raises onHideToast and frees the flag. A second
 * entry that arrives while the flag is set is dropped, so callers should ask getIsShowing first.
 */
#include "game/features/h2hchallenge/screens/H2HChallengeToasters.h"

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2hchallenge/widgets/H2HChallengePointMultiplierController.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeProgressController.h"
#include "game/ui/widgets/CurrencySpawnerController.h"

using MultiplierToast = H2HChallengeMultiplierUpdateToaster;
using PointsToast = H2HChallengeProgressUpdateToaster;

// Shared by both toasts: how long the old state can be read, and then the new one.
static constexpr float secondsBeforeChange = 0.8f, secondsAfterChange = 2;

void H2HChallengeMultiplierUpdateToaster::describe(TypeDescription<H2HChallengeMultiplierUpdateToaster>& type) {
    type.name("H2HChallengeMultiplierUpdateToaster")
        .base<UIView>()
        .field("goalDescription", &MultiplierToast::goalDescription, required)
        .field("h2hMultiplier", &MultiplierToast::h2hMultiplier, required)
        .field("onShowToast", &MultiplierToast::onShowToast)
        .field("onHideToast", &MultiplierToast::onHideToast);
}

Task<> H2HChallengeMultiplierUpdateToaster::run(H2HChallengeMultiplierNotificationEntry entry) {
    // The order matters: an entry without a cohort leaves before the flag is set, and would
    // otherwise block later toasts.
    if (!entry.item.cohort() || std::exchange(isShowingUIToaster, true)) co_return;
    // Anything but a rise is announced as lost, an equal index included.
    const bool hasRisen = entry.item.multiplierIndex > entry.previousMultiplierIndex;
    goalDescription->setText(localized(hasRisen ? "h2hChallenge.multiplier-up" : "h2hChallenge.multiplier-lost"));
    // Starts at the previous index so that updateUI below has a change to show.
    h2hMultiplier->setData(entry.item, entry.previousMultiplierIndex);
    onShowToast.raise();
    co_await seconds(secondsBeforeChange, TimeKind::unscaled, lifeToken());
    h2hMultiplier->updateUI(entry.item.multiplierIndex);
    co_await seconds(secondsAfterChange, TimeKind::unscaled, lifeToken());
    onHideToast.raise();
    isShowingUIToaster = false;
}

void H2HChallengeProgressUpdateToaster::describe(TypeDescription<H2HChallengeProgressUpdateToaster>& type) {
    type.name("H2HChallengeProgressUpdateToaster")
        .base<UIView>()
        .field("goalDescription", &PointsToast::goalDescription, required)
        .field("goalMultiplier", &PointsToast::goalMultiplier, required)
        .field("currencyText", &PointsToast::currencyText, required)
        .field("currencySpawner", &PointsToast::currencySpawner, required)
        .field("onShowToast", &PointsToast::onShowToast)
        .field("onHideToast", &PointsToast::onHideToast);
}

// With a multiplier of 2 and progress from 100 to 200, the toast opens on 100 and turns to 200
// after the multiplier's effect. Without a multiplier above 1 it shows the new total from the
// start.
Task<> H2HChallengeProgressUpdateToaster::run(H2HChallengeProgressNotificationEntry entry) {
    if (std::exchange(isShowingUIToaster, true)) co_return;
    const bool isMultiplied = entry.multiplier > 1;
    goalDescription->setText(
        localized(isMultiplied ? "h2hChallenge.applying-multiplier" : "h2hChallenge.total-points"));
    goalMultiplier->setText(isMultiplied ? formatText("{0}X", entry.multiplier) : "");
    currencyText->setText(localizedNumber(isMultiplied ? entry.previousProgress : entry.newProgress));
    onShowToast.raise();
    co_await seconds(secondsBeforeChange, TimeKind::unscaled, lifeToken());
    // Awaited so that the number changes only after the effect that starts at the multiplier's
    // label.
    if (isMultiplied) co_await currencySpawner->SetCurrencyValue(goalMultiplier->getComponent<RectTransform>(), 1);
    // The wait above takes no life token, so the toast may be gone by now and its texts must not
    // be touched.
    if (!isAlive()) co_return;
    currencyText->setText(localizedNumber(entry.newProgress));
    co_await seconds(secondsAfterChange, TimeKind::unscaled, lifeToken());
    onHideToast.raise();
    isShowingUIToaster = false;
}
