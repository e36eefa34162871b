#include "game/table/rules/fastbreak/TieBreakShotResult.h"

#include "engine/math/Numbers.h"

bool TieBreakShotResult::isEqual(const TieBreakShotResult& other) const {
    if (isValid() && other.isValid()) return approximately(distanceToTarget, other.distanceToTarget);
    return !isValid() && !other.isValid();
}

bool TieBreakShotResult::isBetter(const TieBreakShotResult& other) const {
    return isValid() && (!other.isValid() || distanceToTarget < other.distanceToTarget);
}
