/*
 * Places a label at its pocket and switches its parts. animate shows or hides the whole object,
 * while enableTextController and the closed mark concern single parts of it; the streak ring
 * reuses the points text for its number.
 */
#include "game/table/render/markers/PocketTextController.h"

#include <algorithm>

#include "engine/canvas/Text.h"
#include "engine/scene/Transform.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/render/markers/PocketRingController.h"

PocketTextController& PocketTextController::init(PocketListener& pocket) {
    object().setParent(&pocket.object());
    setPocketData(pocket);
    return *this;
}

void PocketTextController::setPocketData(PocketListener& pocket) {
    pocketListener = &pocket;
    transform().setPosition(flatten(pocket.transform().position()));
}

void PocketTextController::animateOn(bool) { object().setActive(true); }
void PocketTextController::animateOff(bool) { object().setActive(false); }

// The points are hidden whichever way the flags stand; enableTextController(true) brings them
// back.
void PocketTextController::highLight(bool turnRed, bool enable) {
    if (closedMark) closedMark->setActive(turnRed);
    enableTextController(false);
    animate(enable, false);
}

void PocketTextController::enableTextController(bool enable) {
    if (text) text->object().setActive(enable);
}

void PocketTextController::updatePocketPoints(int points) {
    if (text) text->setText(std::to_string(points));
}

// A streak of 9 shows as 6, and a negative one as 0.
void PocketRingController::setStreakNumber(int streak) {
    updatePocketPoints(std::clamp(streak, 0, cMAX_POSSIBLE_STREAK_COUNT));
}
