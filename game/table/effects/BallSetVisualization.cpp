/*
 * Shows or hides a set of balls, either at once through its object or ball by ball. For Wave and
 * Snake, setVisibility only stores a target; onFrame moves the visibility towards it and compares
 * it with the cutoff of each ball.
 */
#include "game/table/effects/BallSetVisualization.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<BallSetVisualizationFadeBehaviour>& type) {
    type.value("Instant", BallSetVisualizationFadeBehaviour::Instant)
        .value("Wave", BallSetVisualizationFadeBehaviour::Wave)
        .value("Snake", BallSetVisualizationFadeBehaviour::Snake);
}

void BallSetVisualization::describe(TypeDescription<BallSetVisualization>& type) {
    type.name("BallSetVisualization")
        .base<Component>()
        .field("fadeBehaviour", &BallSetVisualization::fadeBehaviour)
        .field("fadeRate", &BallSetVisualization::fadeRate)
        .field("balls", &BallSetVisualization::balls)
        .operation("setVisibility", &BallSetVisualization::setVisibility);
}

void BallSetVisualization::setVisibility(bool isVisible) {
    visibilityTarget = isVisible;
    if (fadeBehaviour != BallSetVisualizationFadeBehaviour::Instant) return;
    object().setActive(isVisible);
    visibilityPercent = isVisible ? 1 : 0;
}

float BallSetVisualization::cutoff(std::size_t ball) const {
    // The rows of a rack, from its base
    constexpr float rows[] = {0.99f, 0.7f, 0.7f, 0.5f, 0.5f, 0.5f, 0.3f, 0.3f,
                              0.3f,  0.3f, 0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.01f};
    if (fadeBehaviour == BallSetVisualizationFadeBehaviour::Wave) return ball < std::size(rows) ? rows[ball] : 0.99f;
    // With 16 balls, ball 0 gets 0.99 and ball 15 gets 0.99 - 15/16 = 0.0525, so the last ball
    // appears first and disappears last. Starting from 0.99 keeps the cutoffs below 1, so full
    // visibility shows the whole set.
    return 0.99f - static_cast<float>(ball) / static_cast<float>(balls.size());
}

void BallSetVisualization::onFrame() {
    if (fadeBehaviour == BallSetVisualizationFadeBehaviour::Instant) return;
    const float before = visibilityPercent;
    visibilityPercent = moveTowards(before, visibilityTarget ? 1.f : 0.f, fadeRate * gameClock().deltaTime());
    // Once the target is reached the balls are no longer touched, so a ball switched elsewhere
    // stays that way until the next fade.
    if (visibilityPercent == before) return;
    for (std::size_t i = 0; i < balls.size(); ++i)
        if (balls[i]) balls[i]->setActive(cutoff(i) < visibilityPercent);
}
