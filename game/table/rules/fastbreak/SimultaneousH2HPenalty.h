// One thing that a shot of fast break did: what it cost the player, or which ball he may strike off his list.
#pragma once
#include <optional>

#include "engine/math/Vec.h"
#include "engine/types/Described.h"

struct SimultaneousH2HPenalty {
    static void describe(TypeDescription<SimultaneousH2HPenalty>& type);
    static constexpr int JUMPED_BALL_POCKET_ID = -1;

    enum class Type {
        TakeShot,         // every shot costs
        NoShot,           // the time ran out
        ScratchedBall,    // the cue ball is pocketed, or off the table
        InvalidBallSunk,  // neither a target nor a ball that only fills the table
        IllegalPocket,    // a target ball, where none may go
        SunkTargetBall,   // free of charge
        HitPenaltyBall    // an obstacle was touched
    };
    static int pointsFor(Type type);

    Type type = Type::TakeShot;
    int penaltyPoints = pointsFor(type);
    std::optional<int> ballId = {}, pocketId = {};
    std::optional<Vec3> position = {};  // of the obstacle, when it was touched

    bool isConsideredAFoul() const { return type != Type::TakeShot && type != Type::SunkTargetBall; }
    bool operator==(const SimultaneousH2HPenalty&) const = default;
};

void describe(EnumDescription<SimultaneousH2HPenalty::Type>& type);
