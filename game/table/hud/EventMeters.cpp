/*
 * Drives two meters: a bar that fills section by section with a streak, and a pair of sliders for
 * the cut line and the current rank. The bar reacts within the call and needs its length first,
 * because the beast look is judged against the slider's maximum. The placement setters store
 * values and mark them dirty; the next frame turns them into slider positions, a counting rank and
 * events.
 */
#include "game/table/hud/EventMeters.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/NumberExtensions.h"

// ---- StreakBar ----

void StreakBar::describe(TypeDescription<StreakBar>& type) {
    type.name("StreakBar")
        .base<Component>()
        .field("streakSlider", &StreakBar::streakSlider, required)
        .field("streakField", &StreakBar::streakField, required)
        .field("streakDividerTemplate", &StreakBar::streakDividerTemplate, required)
        .field("looks", &StreakBar::looks, required)
        .field("onGrown", &StreakBar::onGrown);
}

void StreakBar::setBeastModeStreak(int balls) {
    Object& dividers = *streakDividerTemplate->parent();
    // Child 0 is the template and stays. Going from the last child downwards keeps the indexes of
    // the rest valid.
    for (int index = dividers.childCount() - 1; index > 0; --index) destroy(dividers.child(index));
    for (int section = 1; section < balls; ++section) {
        Object& divider = *instantiate(*streakDividerTemplate, &dividers);
        // Four balls give three dividers, at 0.25, 0.5 and 0.75 of the width.
        const float share = static_cast<float>(section) / static_cast<float>(balls);
        divider.getComponent<RectTransform>()->setAnchorMax({share, 1});
        divider.getComponent<RectTransform>()->setAnchorMin({share, 0});
        divider.setActive(true);
    }
    streakSlider->setMaxValue(static_cast<float>(balls));
}

void StreakBar::setStreak(int currentStreak, bool instant) {
    if (currentStreak < 0) return;
    const auto value = static_cast<float>(currentStreak);
    const int before = std::exchange(targetStreakValue, currentStreak);
    streakField->setText("x" + std::to_string(currentStreak));
    looks->show("beast", value >= streakSlider->maxValue());
    // Repeating the same streak lets a running growth finish; an instant call goes on and cuts it
    // short.
    if (!instant && currentStreak == before) return;
    growing.kill();
    if (instant || currentStreak < before) return streakSlider->setValue(value);
    growing = tween(*streakSlider, &Slider::value, &Slider::setValue, value, 0.2f);
    onGrown.raise();
}

// ---- PlacementMeter ----

void PlacementMeter::describe(TypeDescription<PlacementMeter>& type) {
    using C = PlacementMeter;
    type.name("PlacementMeter")
        .base<Component>()
        .field("cutLineSlider", &C::cutLineSlider, required)
        .field("currentRankSlider", &C::currentRankSlider, required)
        .field("currentRankField", &C::currentRankField, required)
        .field("onFirstPlace", &C::onFirstPlace)
        .field("onUp", &C::onUp)
        .field("onDown", &C::onDown);
}

void PlacementMeter::setNumPayers(int players) {
    numPlayers = players;
    isDirty = true;
}

void PlacementMeter::setMinPlacementRank(int cutLine) {
    minPlacementRank = cutLine;
    isDirty = true;
}

void PlacementMeter::setCurrentRank(int newRank) {
    previousRank = std::exchange(currentRank, newRank);
    isDirty = true;
}

// With 5 shown, a highest of 2 and a new rank of 4, the meter climbs from 5 to 2 and, one
// animation later, drops from 2 to 4. A second step still pending from an earlier call is dropped.
void PlacementMeter::setHighestAndCurrentRank(int newRank, int highestRank) {
    setCurrentRank(highestRank);
    secondStep.kill();
    secondStep = delayedCall(*this, ANIM_TIME, [this, newRank] { setCurrentRank(newRank); });
}

// Above one half, the share grows by a further share / players. Of 10 players, rank 5 gives 0.5,
// rank 4 gives 0.6 + 0.06 = 0.66 and rank 10 gives 0. First place is set apart because the formula
// would stop at 0.99.
float PlacementMeter::getRankPercent(int rank) const {
    if (rank == 1) return 1;
    const auto players = static_cast<float>(numPlayers);
    const float share = 1 - static_cast<float>(rank) / players;
    return share > 0.5f ? share + (players - static_cast<float>(rank)) / (players * players) : share;
}

void PlacementMeter::onFrame() {
    // The player count is tested first, so the dirty mark survives until there is a number to
    // divide by.
    if (numPlayers < 1 || !std::exchange(isDirty, false)) return;
    // In a field of one, rank 1 is also the last, and getRankPercent would put the cut line at the
    // top.
    cutLineSlider->setValue(minPlacementRank == numPlayers ? 0 : getRankPercent(minPlacementRank));
    if (currentRank < 0) return;
    animationTween.kill();
    animationTween = Sequence(*this);
    animationTween
        .insert(0, tween(*currentRankSlider, &Slider::value, &Slider::setValue, getRankPercent(currentRank), ANIM_TIME))
        .insert(0, tweenFrom(*this, std::max(previousRank, 0), currentRank, ANIM_TIME, &PlacementMeter::showRank));
    if (currentRank == 1 && previousRank != 1)
        animationTween.insertCallback(ANIM_TIME, [this] { onFirstPlace.raise(); });
    // A smaller number is a better place. Without an earlier rank neither event is raised, though
    // onFirstPlace can be.
    if (previousRank != -1 && previousRank != currentRank) (currentRank < previousRank ? onUp : onDown).raise();
}

void PlacementMeter::showRank(int rank) { currentRankField->setText(toOrdinal(rank)); }
