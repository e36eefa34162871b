/*
 * Keeps the points and the shape of each shot in a row of pips, and shows their sum.
 * setMaxShotsAllowed() has to run first, since the other methods skip a shot that has no pip.
 * Points reach a pip at once, or wait in a queue until a flying text hits a pip's destination.
 * Either way they pass through setPipScoreImmediately(), which reveals the pip and refreshes the
 * total.
 */
#include "game/table/hud/ScoreCard.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/ui/toolkit/tweens/SpawnedObjects.h"

using Pip = SimultaneousScoreCardPip;
using Card = SimultaneousScoreCardWidget;

// ---- a pip ----

void SimultaneousScoreCardPip::describe(TypeDescription<SimultaneousScoreCardPip>& type) {
    type.name("SimultaneousScoreCardPip")
        .base<Component>()
        .field("looks", &Pip::looks, required)
        .field("scoreTextField", &Pip::scoreTextField, required)
        .field("flyoutTextDestination", &Pip::flyoutTextDestination, required);
}

void SimultaneousScoreCardPip::setShape(int targetBallSunkCount, bool isAnimated) {
    looks->setLook(targetBallSunkCount == 0 ? "cross" : targetBallSunkCount == 1 ? "circle" : "square");
    // A pip that is switched off still takes its new look, but isn't animated.
    if (!isAnimated || !object().isActive()) return;
    transform().setLocalScale({0.4f, 0.4f, 1});
    tweenScale(transform(), 1, 0.25f, {.ease = Ease::OutBack});
}

// The number is kept beside its text because totals and additions are worked out from it.
void SimultaneousScoreCardPip::setScore(int score) { scoreTextField->setText(std::to_string(pipScore = score)); }

// The text is blank and not "0", so a shot not yet taken differs from one that scored nothing.
// Both add 0 to the total.
void SimultaneousScoreCardPip::setEmpty() {
    pipScore = 0;
    scoreTextField->setText("");
    looks->setLook("");
}

// ---- the card ----

void SimultaneousScoreCardWidget::describe(TypeDescription<SimultaneousScoreCardWidget>& type) {
    type.name("SimultaneousScoreCardWidget")
        .base<Component>()
        .field("looks", &Card::looks, required)
        .field("scoreTextField", &Card::scoreTextField)
        .field("pipParent", &Card::pipParent, required)
        .field("pipTemplate", &Card::pipTemplate, required)
        .field("pipsShownAtFirst", &Card::pipsShownAtFirst)
        .operation("updatePipScoreFromQueue", &Card::updatePipScoreFromQueue);
}

void SimultaneousScoreCardWidget::setMaxShotsAllowed(int maxShots) {
    // Surplus pips go from the end, so the earlier ones keep their scores. The limit is held at 0
    // or more, as a negative one would carry the loop on into an empty list.
    for (; numPips() > std::max(maxShots, 0); pips.pop_back()) destroy(&pips.back()->object());
    while (numPips() < maxShots) {
        Object& made = *instantiate(pipTemplate, pipParent.get());
        // The new pip isn't in the list yet, so numPips() is its own index. With 5 shown at first
        // and 7 allowed, the pips 0 to 4 start visible, and 5 and 6 stay hidden until reveal().
        made.setActive(numPips() < pipsShownAtFirst);
        pips.emplace_back(made.getComponent<Pip>());
        pips.back()->getFlyoutTextDestination()->hitEvents.add(*this, [this] { updatePipScoreFromQueue(); });
    }
}

Pip* SimultaneousScoreCardWidget::pipOf(int shotIndex) const {
    return shotIndex >= 0 && shotIndex < numPips() ? pips[static_cast<std::size_t>(shotIndex)].get() : nullptr;
}

Pip* SimultaneousScoreCardWidget::reveal(int shotIndex) const {
    Pip* const pip = pipOf(shotIndex);
    if (pip) pip->object().setActive(true);
    return pip;
}

int SimultaneousScoreCardWidget::totalScore() const {
    int total = 0;
    for (const Ref<Pip>& pip : pips) total += pip->score();
    return total;
}

void SimultaneousScoreCardWidget::reset() {
    shots.clear();
    for (const Ref<Pip>& pip : pips) pip->setEmpty();
    updateScore(0);
}

void SimultaneousScoreCardWidget::setEmpty(int shotIndex) {
    if (Pip* const pip = pipOf(shotIndex)) pip->setEmpty();
}

void SimultaneousScoreCardWidget::updateScore(int score) {
    if (scoreTextField) scoreTextField->setText(std::to_string(score));
}

void SimultaneousScoreCardWidget::updatePipScoreImmediately(int score, int shotIndex) {
    // Adds to what the pip holds: 3 points and 2 more give 5.
    if (const Pip* const pip = pipOf(shotIndex)) setPipScoreImmediately(pip->score() + score, shotIndex);
}

void SimultaneousScoreCardWidget::setPipScoreImmediately(int score, int shotIndex) {
    Pip* const pip = reveal(shotIndex);
    if (!pip) return;
    pip->setScore(score);
    // The sum is taken afresh from all pips, so a score that replaces another isn't counted on top
    // of it.
    updateScore(totalScore());
}

void SimultaneousScoreCardWidget::updatePipShape(int targetBallSunkCount, int, int shotIndex, bool useTrigger) {
    // This doesn't reveal the pip. One that is still hidden changes its look without the
    // animation, even with useTrigger.
    if (Pip* const pip = pipOf(shotIndex)) pip->setShape(targetBallSunkCount, useTrigger);
}

void SimultaneousScoreCardWidget::queueUpPipScore(int score, int shotIndex) {
    // The pip is revealed now, before its points count, so that the text has a visible place to
    // fly to. A shot without a pip queues nothing.
    if (reveal(shotIndex)) queuedScoreFromFlyoutText.push_back({shotIndex, 0, score});
}

void SimultaneousScoreCardWidget::updatePipScoreFromQueue() {
    if (queuedScoreFromFlyoutText.empty()) return;
    // The oldest entry names the pip that gets the points, whichever pip was hit. Texts should
    // therefore land in the order in which their scores were queued.
    updatePipScoreImmediately(queuedScoreFromFlyoutText.front().score, queuedScoreFromFlyoutText.front().shotIndex);
    queuedScoreFromFlyoutText.pop_front();
}

UISpawnedObjectDestination* SimultaneousScoreCardWidget::getFlyoutTextDestinationForShot(int shotNumber) const {
    const Pip* const pip = pipOf(shotNumber);
    return pip ? pip->getFlyoutTextDestination() : nullptr;
}

void SimultaneousScoreCardWidget::setScoreCardUI(int shotIndex, int targetBallSunkCount, int score) {
    shots.push_back({shotIndex, targetBallSunkCount, score});
    // With 3 pips, a fourth shot drops the first, and shots 2 to 4 move to the places 0 to 2. The
    // place in the window picks the pip, not the stored shotIndex.
    if (std::ssize(shots) > numPips()) shots.pop_front();
    int place = 0;
    for (const ShotData& shot : shots) {
        updatePipShape(shot.targetBallSunkCount, shot.score, place, false);
        setPipScoreImmediately(shot.score, place++);
    }
}

void SimultaneousScoreCardWidget::showStage(const FastbreakStageResults& stage) {
    // Pips beyond the shots of this stage would otherwise keep the points of the one shown before.
    reset();
    int shotIndex = 0;
    for (const FastBreakShotInfo& info : stage.fastbreakShots) {
        const SimultaneousH2HShotProgress& shot = info.shotResult;
        setPipScoreImmediately(shot.totalPenaltyThisShot, shotIndex);
        // The index moves on only here, so that score and shape go to the same pip.
        updatePipShape(shot.targetBallSunkCount, shot.totalPenaltyThisShot, shotIndex++, false);
    }
}

void SimultaneousScoreCardWidget::setReachedMaxShot() { looks->add("maxShots"); }
void SimultaneousScoreCardWidget::triggerLock() { looks->add("locked"); }
void SimultaneousScoreCardWidget::toggleWinning(bool value) { looks->show("winning", value); }
