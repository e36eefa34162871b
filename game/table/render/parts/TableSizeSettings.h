// Where the pockets of one size of table are, and where shaders cut its cloth.
#pragma once
#include <string>

#include "engine/math/Vec.h"
#include "engine/types/Described.h"

struct TableSizeSettings {
    static void describe(TypeDescription<TableSizeSettings>& type);

    static constexpr Vec2 defaultCornerPocketOffset{1.04295f, 0.53358f}, defaultSidePocketOffset{0, 0.58138f};
    static constexpr Vec2 DefaultCornerPocketShaderBoundary{1.0492f, 0.5393f},
        DefaultSidePocketShaderBoundary{0, 0.588f};

    Vec2 cornerPocketOffset = defaultCornerPocketOffset, sidePocketOffset = defaultSidePocketOffset;
    Vec2 cornerPocketShaderBoundary = DefaultCornerPocketShaderBoundary;
    Vec2 sidePocketShaderBoundary = DefaultSidePocketShaderBoundary;

    Vec3 getPocketPosition(int pocketIdx) const {
        return getPocketPosition(pocketIdx, cornerPocketOffset, sidePocketOffset);
    }
    // The origin for an index that is no pocket.
    static Vec3 getPocketPosition(int pocketIdx, Vec2 cornerPocketOffset, Vec2 sidePocketOffset);

    void applyShaderSettings() const;
    static void applyDefaultShaderSettings() { TableSizeSettings().applyShaderSettings(); }
};
