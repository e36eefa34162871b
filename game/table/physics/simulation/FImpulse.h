// One strike of the cue. Together with the states of the balls it lets any client compute the same shot.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

struct Vec3;

struct FImpulse {
    FVector3 point;  // where the tip touches the cue ball, in table space
    FVector3 impulse;
    Fix64 shotSpinPower;

    Vec3 shotPoint() const;  // the point in the scene; not for programs without one

    bool operator==(const FImpulse&) const = default;
    static void describe(TypeDescription<FImpulse>& type);
};
