// Where one ball lies before or after a shot, as clients and servers exchange it.
#pragma once
#include "game/table/physics/numbers/FQuat.h"

struct BallMechanicalData {
    int id = 0;  // 0 is the cue ball
    int pocketId = -1;
    FVector3 position;
    FQuat rotation;
    bool outOfTable = false;

    bool isInPocket() const { return pocketId >= 0; }
    // It fell beside the table.
    bool jumpedOutOfTable() const { return !isInPocket() && position.y < Fix64::zero; }

    bool operator==(const BallMechanicalData&) const = default;
    static void describe(TypeDescription<BallMechanicalData>& type);
};
