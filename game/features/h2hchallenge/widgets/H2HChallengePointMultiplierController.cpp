/*
 * Shows the multipliers as a row of pips and moves the light along it one level at a time. setData
 * comes first: it fills the list of multipliers, makes the pips match it and draws the level
 * through showLevel, which also keeps the index that both animations start from. setData, walkTo
 * and previewRefill each take a new number from newestAnimation, and that ends whichever animation
 * was running before.
 */
#include "game/features/h2hchallenge/widgets/H2HChallengePointMultiplierController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"

using Ladder = H2HChallengePointMultiplierController;

static constexpr float secondsAPip = 0.2f;

// The top level has index size - 1. With four multipliers, indexes 0 to 2 can be offered a refill
// and 3 can't.
bool isRefillOffered(const H2HChallengeUserData::Entry& entry) {
    return entry.resetMultiplierCurrencyPrice() && !entry.allStagesCompleted() &&
           entry.multiplierIndex < std::ssize(entry.cohort()->pointMultipliers) - 1;
}

void H2HChallengePointMultiplierController::describe(TypeDescription<H2HChallengePointMultiplierController>& type) {
    type.name("H2HChallengePointMultiplierController")
        .base<Component>()
        .field("pips", &Ladder::pips)
        .field("currentMultiplier", &Ladder::currentMultiplier)
        .field("onBumpCurrentMultiplier", &Ladder::onBumpCurrentMultiplier);
}

// An entry without a cohort leaves the ladder as it was, with its animation still running.
void H2HChallengePointMultiplierController::setData(const H2HChallengeUserData::Entry& entry, int multiplierIndex) {
    if (!entry.cohort()) return;
    newestAnimation.begin();
    multipliers.clear();
    for (const auto& level : entry.cohort()->pointMultipliers) multipliers.push_back(level.multiplier);
    // The first pip is the pattern for the copies, so an empty list stays empty.
    while (!pips.empty() && pips.size() < multipliers.size())
        pips.emplace_back(instantiate(*pips.front(), pips.front()->object().parent()));
    // Surplus pips are hidden, not destroyed, so that a longer ladder can use them again.
    for (std::size_t i = 0; i < pips.size(); ++i) {
        pips[i]->object().setActive(i < multipliers.size());
        if (i < multipliers.size())
            pips[i]->getComponentInChildren<Text>(true)->setText(formatText("{0}X", multipliers[i]));
    }
    showLevel(multiplierIndex);
}

void H2HChallengePointMultiplierController::showLevel(int multiplierIndex) {
    currentMultiplierIndex = multiplierIndex;
    for (int i = 0; i < std::ssize(pips); ++i)
        pips[i]->setLook(i < multiplierIndex ? "passed" : i == multiplierIndex ? "selected" : "");
    const bool exists = multiplierIndex >= 0 && multiplierIndex < std::ssize(multipliers);
    if (currentMultiplier) currentMultiplier->setText(exists ? formatText("{0}x", multipliers[multiplierIndex]) : "?");
}

// The number is checked after the wait, so an animation that was replaced meanwhile touches no
// more pips.
Task<> H2HChallengePointMultiplierController::pause(float duration, int animation) {
    co_await seconds(duration, TimeKind::unscaled, lifeToken());
    newestAnimation.require(*this, animation);
}

Task<> H2HChallengePointMultiplierController::walkTo(int multiplierIndex) {
    const int own = newestAnimation.begin();
    // Drawing the present level again wipes the "preview" looks that an interrupted refill may
    // have left.
    showLevel(currentMultiplierIndex);
    while (currentMultiplierIndex != multiplierIndex) {
        showLevel(currentMultiplierIndex + (multiplierIndex > currentMultiplierIndex ? 1 : -1));
        // Raised on arrival only: a walk from 1 to 4 shows 2, 3 and 4, and bumps once, at 4.
        if (currentMultiplierIndex == multiplierIndex) onBumpCurrentMultiplier.raise();
        co_await pause(secondsAPip, own);
    }
}

Task<> H2HChallengePointMultiplierController::previewRefill() {
    const int own = newestAnimation.begin();
    const int lowest = std::max(currentMultiplierIndex + 1, 0);
    const int highest = static_cast<int>(std::min(pips.size(), multipliers.size())) - 1;
    if (lowest > highest) co_return;
    // The loop has no end of its own and leaves through pause. With levels 2 to 4 it lights 2, 3,
    // 4, then clears 4, 3, 2.
    for (bool isRising = true;; isRising = !isRising) {
        co_await pause(1, own);
        for (int step = 0; step <= highest - lowest; ++step) {
            pips[isRising ? lowest + step : highest - step]->setLook(isRising ? "preview" : "");
            co_await pause(secondsAPip, own);
        }
    }
}
