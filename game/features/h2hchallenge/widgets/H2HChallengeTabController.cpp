/*
 * Shows the player's challenge entry and refreshes it whenever the challenge data changes.
 * afterLoad draws the current entry and then subscribes, so both paths go through setData. That
 * sets the timer and the points, and starts the delayed call to announce, which uses the client
 * settings to decide whether the tooltip is still due.
 */
#include "game/features/h2hchallenge/widgets/H2HChallengeTabController.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/text/Timers.h"

void H2HChallengeTabController::describe(TypeDescription<H2HChallengeTabController>& type) {
    type.name("H2HChallengeTabController")
        .base<UIView>()
        .field("timer", &H2HChallengeTabController::timer, required)
        .field("quantity", &H2HChallengeTabController::quantity, required)
        .field("tooltip", &H2HChallengeTabController::tooltip);
}

void H2HChallengeTabController::afterLoad() {
    UIView::afterLoad();
    if (tooltip) tooltip->setActive(false);
    setData(currentUser()->h2hChallenges->activeEntry);
    subscribe<UserH2HChallengeDataUpdatedEvent>(
        [this](const auto& event) { setData(event.H2HChallenge->activeEntry); });
}

void H2HChallengeTabController::setData(const std::optional<H2HChallengeUserData::Entry>& entry) {
    object().setActive(entry.has_value());
    if (!entry) return;
    // An entry without a config gives the timer no end time.
    timer->setData(entry->config ? entry->config->endTime : std::nullopt,
                   [](Duration left) { return TimeUtilFormatter::timeRemainingFormatHMS(left); });
    // Points are counted from the end of the stage before: 320 points with that at 250 show as 70.
    // In the first stage the total itself shows.
    const H2HChallengeStage* const passed = entry->getPreviousStage(entry->stage());
    quantity->setText(entry->allStagesCompleted()
                          ? "<sprite=0>"
                          : localizedNumber(entry->points - (passed ? passed->pointsRequired : 0)));
    // The id is copied because the entry may be gone two seconds later.
    if (tooltip) delayedCall(whileLoaded(), 2, [this, id = entry->h2hChallengeId] { announce(id); });
}

void H2HChallengeTabController::announce(const std::string& challengeId) {
    // The exchange stores the new id and compares the old one in one step. When several updates
    // have each started a delay, the first to finish shows the tooltip and the others return here.
    if (std::exchange(editableClientSettings().lastSeenH2HChallengeToolTip, challengeId) == challengeId) return;
    saveClientSettings();
    tooltip->setActive(true);
    delayedCall(whileLoaded(), 8, [this] { tooltip->setActive(false); });
}
