/*
 * Turns the length of a streak into brightness for the ring segments, a triangle and a highlight,
 * and hands them to a shader block. setStreakNumber only stores the target; onFrame moves the
 * values towards it and sendAnimatedValues writes them out. The colours, the edge width and the
 * streak limit go to the block in onWake alone.
 */
#include "game/table/effects/PocketRingController.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

namespace {
const PropertyId streakCount = propertyId("_StreakCount"), currentStreak = propertyId("_CurrentStreakCount"),
                 highlightColor = propertyId("_HighlightColor"), edgeWidth = propertyId("_EdgeWi"),
                 highlightValue = propertyId("_Highlight"), firstIntensities = propertyId("_RingIntensities0"),
                 lastIntensity = propertyId("_RingIntensities1"), triangle = propertyId("_TriangleIntensity");
}  // namespace

void PocketRingController::describe(TypeDescription<PocketRingController>& type) {
    type.name("PocketRingController")
        .base<PocketTextController>()
        .field("enterAnimationRate", &PocketRingController::enterAnimationRate)
        .field("exitAnimationRate", &PocketRingController::exitAnimationRate)
        .field("maxStreakCount", &PocketRingController::maxStreakCount)
        .field("ringInteriorColor", &PocketRingController::ringInteriorColor)
        .field("ringEdgeColor", &PocketRingController::ringEdgeColor)
        .field("ringEdgeWidth", &PocketRingController::ringEdgeWidth)
        .field("block", &PocketRingController::block);
}

void PocketRingController::onWake() {
    PocketTextController::onWake();
    block->setInt(streakCount, maxStreakCount);
    block->setColor(ShaderPropertyConstants::kBASE_COLOR_PROP, ringInteriorColor);
    block->setColor(highlightColor, ringEdgeColor);
    block->setFloat(edgeWidth, ringEdgeWidth);
    sendAnimatedValues();
}

// Needs a maxStreakCount of at least 0, as std::clamp wants its bounds in order. With a maximum of
// 6, a streak of 9 is stored as 6 and -1 as 0.
void PocketRingController::setStreakNumber(int streak) { currentStreakCount = std::clamp(streak, 0, maxStreakCount); }

void PocketRingController::setPocketRed() {
    isRed(true);
    disableText(true);
    animateOn(false);
}

// The streak is lost here, while the lit segments fade out over the next frames. Showing the ring
// again needs a new setStreakNumber.
void PocketRingController::animateOff(bool playSFX) {
    PocketTextController::animateOff(playSFX);
    clearStreak();
}

void PocketRingController::reset() {
    PocketTextController::reset();
    // Zeroed before clearStreak, which sends the values, so the ring goes dark at once instead of
    // fading.
    ringIntensity = {};
    triangleIntensity = highlight = 0;
    clearStreak();
}

void PocketRingController::clearStreak() {
    currentStreakCount = 0;
    sendAnimatedValues();
    refresh();
}

void PocketRingController::onFrame() {
    PocketTextController::onFrame();
    const float seconds = gameClock().deltaTime();
    const float in = enterAnimationRate * seconds, out = exitAnimationRate * seconds;
    for (int i = 0; i < std::ssize(ringIntensity); ++i) {
        // The last step of a streak has no segment of its own. With a maximum of 4, a streak of 4
        // lights segments 0 to 2, and the triangle and highlight show that it is full.
        const bool isLit = i < currentStreakCount && i < maxStreakCount - 1;
        float& intensity = ringIntensity[static_cast<std::size_t>(i)];
        intensity = clamp01(intensity + (isLit ? in : -out));
    }
    const bool isFull = currentStreakCount >= maxStreakCount;
    triangleIntensity = clamp01(triangleIntensity + 0.8f * (isFull ? in : -out));
    // At rates of 1 the highlight rises in half a second and falls in two, while the triangle
    // takes 1.25 seconds either way.
    highlight = clamp01(highlight + (isFull ? 2 * in : -0.5f * out));
    sendAnimatedValues();
}

void PocketRingController::sendAnimatedValues() {
    const auto& ring = ringIntensity;
    block->setVector(ShaderPropertyConstants::kObjectPositionWS, transform().position());
    block->setInt(currentStreak, std::min(maxStreakCount - 1, currentStreakCount));
    // Four intensities fit the vector and the fifth goes alone, so this split must change along
    // with cMAX_POSSIBLE_STREAK_COUNT.
    block->setVector(firstIntensities, Vec4{ring[0], ring[1], ring[2], ring[3]});
    block->setFloat(lastIntensity, ring[4]);
    block->setFloat(triangle, triangleIntensity);
    block->setFloat(highlightValue, highlight);
}
