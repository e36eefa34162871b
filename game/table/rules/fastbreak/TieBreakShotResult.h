// How near a player came to the target with his one shot of the tie-break.
#pragma once
#include "engine/types/Described.h"

struct TieBreakShotResult {
    static void describe(TypeDescription<TieBreakShotResult>& type);
    enum class ShotType { VALID, IN_VALID, SHOT_NOT_TAKEN };  // a valid one touches the back rail

    ShotType type = ShotType::SHOT_NOT_TAKEN;
    float distanceToTarget = 0;  // infinite when it wasn't measured

    bool isValid() const { return type == ShotType::VALID; }
    bool isEqual(const TieBreakShotResult& other) const;
    bool isBetter(const TieBreakShotResult& other) const;
};

void describe(EnumDescription<TieBreakShotResult::ShotType>& type);
