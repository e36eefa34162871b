/*
 * Works out pocket positions from one corner offset and one side offset by mirroring them, and
 * hands the cloth's boundaries to the shaders as one global vector, so the last size applied holds
 * for all of them.
 */
#include "game/table/render/parts/TableSizeSettings.h"

#include "engine/graphics/PropertySet.h"
#include "engine/types/TypeDescription.h"

void TableSizeSettings::describe(TypeDescription<TableSizeSettings>& type) {
    type.name("TableSizeSettings")
        .field("cornerPocketOffset", &TableSizeSettings::cornerPocketOffset)
        .field("sidePocketOffset", &TableSizeSettings::sidePocketOffset)
        .field("cornerPocketShaderBoundary", &TableSizeSettings::cornerPocketShaderBoundary)
        .field("sidePocketShaderBoundary", &TableSizeSettings::sidePocketShaderBoundary);
}

// Corners change sign in x and z, but both side pockets share side.x and differ only in z. By
// default pocket 3 lies at (1.04295, 0, -0.53358).
Vec3 TableSizeSettings::getPocketPosition(int pocketIdx, Vec2 corner, Vec2 side) {
    switch (pocketIdx) {
        case 0:
            return {-corner.x, 0, corner.y};
        case 1:
            return {side.x, 0, side.y};
        case 2:
            return {corner.x, 0, corner.y};
        case 3:
            return {corner.x, 0, -corner.y};
        case 4:
            return {side.x, 0, -side.y};
        case 5:
            return {-corner.x, 0, -corner.y};
        default:
            return {};
    }
}

void TableSizeSettings::applyShaderSettings() const {
    constexpr float BackwardsCompatibilityKey = 114327;
    static const PropertyId boundaries = propertyId("_PoolTableBoundaries");
    // Only y of the side boundary is passed on; its x has no effect here.
    globalProperties().setVector(boundaries, {cornerPocketShaderBoundary.x, cornerPocketShaderBoundary.y,
                                              sidePocketShaderBoundary.y, BackwardsCompatibilityKey});
}
