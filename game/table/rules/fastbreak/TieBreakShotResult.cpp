/*
 * Ranks two tie-break shots: validity is compared first, and distance matters only between two
 * valid ones.
 */
#include "game/table/rules/fastbreak/TieBreakShotResult.h"

#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<TieBreakShotResult::ShotType>& type) {
    using enum TieBreakShotResult::ShotType;
    type.value("VALID", VALID).value("IN_VALID", IN_VALID).value("SHOT_NOT_TAKEN", SHOT_NOT_TAKEN);
}

void TieBreakShotResult::describe(TypeDescription<TieBreakShotResult>& type) {
    type.field("type", &TieBreakShotResult::type)
        .field("distanceToTarget", &TieBreakShotResult::distanceToTarget)
        .property("isValid", &TieBreakShotResult::isValid);
}

bool TieBreakShotResult::isEqual(const TieBreakShotResult& other) const {
    if (isValid() && other.isValid()) return approximately(distanceToTarget, other.distanceToTarget);
    // Two invalid shots are equal whatever their type or distance, so a missed back rail ties with
    // a shot not taken.
    return !isValid() && !other.isValid();
}

// Smaller is better here without a tolerance, while isEqual allows one. Of two nearly equal
// distances one can still be better, so ask isEqual first where a draw matters.
bool TieBreakShotResult::isBetter(const TieBreakShotResult& other) const {
    return isValid() && (!other.isValid() || distanceToTarget < other.distanceToTarget);
}
