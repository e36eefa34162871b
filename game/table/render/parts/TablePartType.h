// The exchangeable parts of a table, and what is fixed for each of them. "All parts" always means in this order.
#pragma once
#include <array>
#include <string_view>

#include "game/online/models/ModelEnums.h"

enum class TableLoadMethod {
    SetOfComponents,                 // five parts, each at a level of its own
    MainTableWithOptionalComponents  // one piece, and the further parts that it names itself
};
void describe(EnumDescription<TableLoadMethod>& type);

struct TableComponentInfo {
    std::string_view fbxName, templateName;
    float receiveLightIntensity = 1, receiveShadowIntensity = 1;
};

namespace TableCustomizationConstants {

enum class ComponentRotationType { Normal, Corner, Side };

inline constexpr int cNUM_PIECE_TYPES = 5;
inline constexpr std::array<TableComponentInfo, cNUM_PIECE_TYPES> tableComponentInfo{{
    {"CornerPockets", "CornerPocket", 1, 0},
    {"SidePockets", "SidePocket", 1, 0.5f},
    {"Slate", "Slate"},
    {"Bumpers", "Bumpers"},
    {"Frame", "Frame"},
}};

// Pockets are numbered clockwise seen from above, from the corner at (-x, +z).
inline constexpr std::array<int, 4> cPOCKET_IDX_FROM_CORNER{0, 2, 3, 5};
inline constexpr std::array<int, 2> cPOCKET_IDX_FROM_SIDE{1, 4};
inline constexpr std::array<float, 6> cPOCKET_ROTATION_BY_IDX{135, 180, 225, -45, 0, 45};  // yaw in degrees

}  // namespace TableCustomizationConstants
