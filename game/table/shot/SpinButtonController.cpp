/*
 * Shows the cue's spin as a dot on a ball and turns drags of that dot back into spin. Spin is a
 * share of the ball's radius, and `edge` converts between it and the layout's units. Both the
 * cue's own state and a drag pass through `setLocalDotPosition`, which keeps the large dot and the
 * one on the closed button in step.
 */
#include "game/table/shot/SpinButtonController.h"

#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/table/shot/NewCueStickController.h"

void SpinButtonController::describe(TypeDescription<SpinButtonController>& type) {
    type.name("SpinButtonController")
        .base<ShotPanelButton>()
        .field("cueBoundary", &SpinButtonController::cueBoundary)
        .field("target", &SpinButtonController::target)
        .field("buttonDot", &SpinButtonController::buttonDot)
        .field("maxSpinBoundary", &SpinButtonController::maxSpinBoundary);
}

float SpinButtonController::edge() const { return cueBoundary->rect().width / 2; }

void SpinButtonController::showCue(const NewCueStickController& cue, bool instant) {
    const Vec2 dot = target->rect().size();
    // The dot's width is added so that its rim, not its middle, meets the ring at full spin: a
    // ball of 100, a limit of 0.6 and a dot of 20 give 80.
    maxSpinBoundary->setSizeDelta(cueBoundary->rect().size() * cue.maxSpin + Vec2{dot.x, dot.x});
    setLocalDotPosition(cue.get2DShotPosition(), instant);
}

void SpinButtonController::setLocalDotPosition(Vec2 spin, bool instant) {
    // A move still running would pull the dot away from its new place.
    moveOfDot.kill();
    if (buttonDot) {
        const auto& ball = static_cast<const RectTransform&>(buttonDot->object().parent()->transform());
        buttonDot->setAnchoredPosition(spin * (ball.rect().width / 2));
    }
    if (instant)
        target->setAnchoredPosition(spin * edge());
    else
        moveOfDot = tweenAnchoredPosition(*target, spin * edge(), 0.3f);
}

void SpinButtonController::drag(Vec2 way, NewCueStickController& cue) {
    // With an edge of 50 and a limit of 0.6, a dot at 28 dragged by 10 stops at 30, which is a
    // spin of 0.6.
    const Vec2 place = clampLength(target->anchoredPosition() + way, edge() * cue.maxSpin);
    setLocalDotPosition(place / edge(), true);
    cue.setShotPointPosition(place / edge(), true);
}
