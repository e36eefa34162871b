/*
 * Scores a pocketed ball by its kind of pocket and the run before it, with separate rates for side
 * and corner pockets.
 */
#include "game/online/models/StreakPoints.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/physics/Pocket.h"

void PocketPoints::describe(TypeDescription<PocketPoints>& type) {
    type.field("side", &PocketPoints::side).field("corner", &PocketPoints::corner);
}

int PocketPoints::of(int pocketId) const { return Pocket::isSidePocket(pocketId) ? side : corner; }

int StreakPoints::pointsAt(int pocketId, int streak) const {
    // With beastModeStreak 3, a streak of 5 splits into 3 ordinary and 2 beast steps.
    const int ordinary = std::min(std::max(streak, 0), beastModeStreak), beast = std::max(streak - beastModeStreak, 0);
    return pocketPoints.of(pocketId) + pocketPointsIncr.of(pocketId) * ordinary +
           beastModePocketPointsIncr.of(pocketId) * beast;
}
