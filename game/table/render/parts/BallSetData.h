// How the balls of a set look: their paints, and the colours of their preview lines and effects.
#pragma once
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/types/Described.h"

class PoolBall;
class PropertySet;

struct BallInstanceData {
    static void describe(TypeDescription<BallInstanceData>& type);
    std::string name;
    Color instanceColor, previewLineColor, vfxColor;
    Vec2 uvId;  // of its number, from the lower left one
    bool hasStripe = false, isSolidColor = false;
    void applyToPropertyBlock(PropertySet& block, float lightBalance = 1) const;  // for the ball shader
};

struct BallSetData {
    static void describe(TypeDescription<BallSetData>& type);
    std::vector<BallInstanceData> ballInstanceData;
    BallInstanceData obstacle;  // whatever its number
    float lightBalance = 0.5f;

    const BallInstanceData* tryGetBallInstanceData(int idx) const;  // null for an index that no ball has
    const BallInstanceData* lookOf(const PoolBall& ball) const;
};
