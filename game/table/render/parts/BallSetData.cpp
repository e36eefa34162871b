/*
 * Describes the looks of a ball set, finds the look that belongs to a ball and hands it to the
 * shader's properties.
 */
#include "game/table/render/parts/BallSetData.h"

#include "engine/graphics/PropertySet.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/PoolBall.h"

void BallInstanceData::describe(TypeDescription<BallInstanceData>& type) {
    type.field("name", &BallInstanceData::name)
        .field("instanceColor", &BallInstanceData::instanceColor)
        .field("previewLineColor", &BallInstanceData::previewLineColor)
        .field("vfxColor", &BallInstanceData::vfxColor)
        .field("uvId", &BallInstanceData::uvId)
        .field("hasStripe", &BallInstanceData::hasStripe)
        .field("isSolidColor", &BallInstanceData::isSolidColor);
}
void BallSetData::describe(TypeDescription<BallSetData>& type) {
    type.name("BallSetData")
        .field("ballInstanceData", &BallSetData::ballInstanceData)
        .field("obstacle", &BallSetData::obstacle)
        .field("lightBalance", &BallSetData::lightBalance);
}

// With 16 looks, 15 gives the last one, while 16 and -1 give null. The pointer leads into the
// vector and lasts only until that changes.
const BallInstanceData* BallSetData::tryGetBallInstanceData(int idx) const {
    return idx >= 0 && idx < static_cast<int>(ballInstanceData.size())
               ? &ballInstanceData[static_cast<std::size_t>(idx)]
               : nullptr;
}

// The obstacle test comes first, so an obstacle's id is not used as an index.
const BallInstanceData* BallSetData::lookOf(const PoolBall& ball) const {
    return PoolBall::isObstacleBall(&ball) ? &obstacle : tryGetBallInstanceData(ball.id);
}

void BallInstanceData::applyToPropertyBlock(PropertySet& block, float lightBalance) const {
    static const PropertyId ballId = propertyId("_BallID"), ballColor = propertyId("_BallColor");
    // One vector carries four values: the number's place in x and y, the two flags as 0 or 1 in z
    // and w.
    block.setVector(ballId, {uvId.x, uvId.y, hasStripe ? 1.f : 0.f, isSolidColor ? 1.f : 0.f});
    block.setColor(ballColor, instanceColor * lightBalance);
}
