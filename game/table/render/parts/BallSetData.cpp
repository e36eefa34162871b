#include "game/table/render/parts/BallSetData.h"

#include "engine/base/TypeDescription.h"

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
        .field("lightBalance", &BallSetData::lightBalance);
}

const BallInstanceData* BallSetData::tryGetBallInstanceData(int idx) const {
    return idx >= 0 && idx < static_cast<int>(ballInstanceData.size())
               ? &ballInstanceData[static_cast<std::size_t>(idx)]
               : nullptr;
}
