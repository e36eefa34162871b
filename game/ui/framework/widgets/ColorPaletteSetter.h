// Recolours groups of graphics from one of four palettes. Each keeps its alpha.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/types/Described.h"

class Graphic;

enum class ColorCategories { PRIMARY, SECONDARY, HIGHLIGHT, GRADIENT_HORIZONTAL, GRADIENT_VERTICAL, GRADIENT_DIAGONAL };
void describe(EnumDescription<ColorCategories>& type);

struct ColorPaletteSetterSection {
    static void describe(TypeDescription<ColorPaletteSetterSection>& type);
    std::string groupName = "Group Name";
    ColorCategories colorCategory = ColorCategories::PRIMARY;  // those of a gradient are left alone
    float saturation = 1, brightness = 1;                      // multiply
    std::vector<Ref<Graphic>> graphics;
};

class ColorPaletteSetter : public Component {
public:
    static void describe(TypeDescription<ColorPaletteSetter>& type);

    int team = 0;  // 0 is grey, 1 to 3 are the teams; with any other a graphic starts from its own colour
    std::vector<ColorPaletteSetterSection> groups;

    void SetTeam(int teamValue) { SetColors(team = teamValue); }
    void SetColors(int teamValue);
};
