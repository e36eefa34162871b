/*
 * Moves a room's fog into the scene and back. applySettings writes the engine's own fog and two
 * packed vectors among the global shader properties; getCurrentFogSettings rebuilds the settings
 * from both places, so both have to be written together.
 */
#include "game/table/render/lighting/FogSettings.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

namespace {
const PropertyId kFOG_PARAMS = propertyId("_GlobalFogParams"),
                 kFOG_HEIGHT_PACKED = propertyId("_GlobalFogHeightPacked");
}

void FogSettings::applySettings() const {
    Fog& fog = sceneLighting().fog;
    fog.on = fogEnabled;
    fog.mode = fogMode;
    fog.color = fogTint;
    fog.start = fogStartDistance;
    fog.end = fogEndDistance;
    globalProperties().setVector(kFOG_PARAMS, getFogParams());
    globalProperties().setVector(kFOG_HEIGHT_PACKED, getFogHeightPacked());
}

// Factors for linear fog: distance times z plus w is 1 at the start and 0 at the end. With 200 and
// 2300 they are -1/2100 and 2300/2100, about 1.095. Equal distances give zeros instead of a
// division by zero.
Vec4 FogSettings::getFogParams() const {
    const float length = fogEndDistance - fogStartDistance;
    return length == 0 ? Vec4() : Vec4{0, 0, -1 / length, fogEndDistance / length};
}

// The third number is one over the height of the band, taken as at least 0.01 to keep the divisor
// above zero: -100 to 0 gives 0.01.
Vec4 FogSettings::getFogHeightPacked() const {
    return {fogHeightFactor, fogStartHeight, 1 / std::max(fogEndHeight - fogStartHeight, 0.01f),
            fogHeightType == FogHeightType::Override ? 0.0f : 1.0f};
}

FogSettings FogSettings::getCurrentFogSettings() {
    const Fog& fog = sceneLighting().fog;
    const Vec4 height = globalProperties().getVector(kFOG_HEIGHT_PACKED);
    FogSettings current;
    current.fogEnabled = fog.on;
    current.fogMode = fog.mode;
    current.fogTint = fog.color;
    current.fogStartDistance = fog.start;
    current.fogEndDistance = fog.end;
    current.fogHeightFactor = height.x;
    current.fogStartHeight = height.y;
    // Undoes the packing: -100 + 1 / 0.01 gives the end height 0 again.
    current.fogEndHeight = height.y + 1 / std::max(height.z, 0.01f);
    return current;
}

void describe(EnumDescription<FogHeightType>& type) {
    type.value("None", FogHeightType::None)
        .value("Multiply", FogHeightType::Multiply)
        .value("Add", FogHeightType::Add)
        .value("Override", FogHeightType::Override);
}

void FogSettings::describe(TypeDescription<FogSettings>& type) {
    type.field("fogEnabled", &FogSettings::fogEnabled)
        .field("fogMode", &FogSettings::fogMode)
        .field("fogTint", &FogSettings::fogTint)
        .field("fogStartDistance", &FogSettings::fogStartDistance)
        .field("fogEndDistance", &FogSettings::fogEndDistance)
        .field("fogHeightType", &FogSettings::fogHeightType)
        .field("fogHeightFactor", &FogSettings::fogHeightFactor)
        .field("fogStartHeight", &FogSettings::fogStartHeight)
        .field("fogEndHeight", &FogSettings::fogEndHeight)
        .field("unlitFogMaterials", &FogSettings::unlitFogMaterials);
}
