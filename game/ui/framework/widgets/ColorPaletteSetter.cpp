/*
 * Tints lists of graphics from a table that is indexed by team and then by colour category, and
 * describes the types so that templates can fill in their fields. SetTeam stores the team and
 * hands it on to SetColors, which walks the groups. SetColors can also be called by itself to show
 * a palette while the stored team stays as it was.
 */
#include "game/ui/framework/widgets/ColorPaletteSetter.h"

#include "engine/canvas/Graphic.h"
#include "engine/types/TypeDescription.h"

// Primary, secondary and highlight of each team.
constexpr Color32 palettes[][3] = {{{0xA0, 0xA0, 0xA0}, {0x3C, 0x3C, 0x3C}, {0xFF, 0xFF, 0xFF}},
                                   {{0xFD, 0xB9, 0x27}, {0x55, 0x25, 0x83}, {0xFF, 0xFF, 0xFF}},
                                   {{0x00, 0x00, 0x00}, {0xFF, 0xFF, 0xFF}, {0x00, 0x00, 0x00}},
                                   {{0xFB, 0xBF, 0x16}, {0x1A, 0x64, 0xB7}, {0xFF, 0xFF, 0xFF}}};

void describe(EnumDescription<ColorCategories>& type) {
    using enum ColorCategories;
    type.value("PRIMARY", PRIMARY)
        .value("SECONDARY", SECONDARY)
        .value("HIGHLIGHT", HIGHLIGHT)
        .value("GRADIENT_HORIZONTAL", GRADIENT_HORIZONTAL)
        .value("GRADIENT_VERTICAL", GRADIENT_VERTICAL)
        .value("GRADIENT_DIAGONAL", GRADIENT_DIAGONAL);
}

void ColorPaletteSetterSection::describe(TypeDescription<ColorPaletteSetterSection>& type) {
    type.field("groupName", &ColorPaletteSetterSection::groupName)
        .field("colorCategory", &ColorPaletteSetterSection::colorCategory)
        .field("saturation", &ColorPaletteSetterSection::saturation)
        .field("brightness", &ColorPaletteSetterSection::brightness)
        .field("graphics", &ColorPaletteSetterSection::graphics);
}

void ColorPaletteSetter::describe(TypeDescription<ColorPaletteSetter>& type) {
    type.name("ColorPaletteSetter")
        .base<Component>()
        .field("team", &ColorPaletteSetter::team)
        .field("groups", &ColorPaletteSetter::groups)
        .operation("SetTeam", &ColorPaletteSetter::SetTeam)
        .operation("SetColors", &ColorPaletteSetter::SetColors);
}

void ColorPaletteSetter::SetColors(int teamValue) {
    const bool hasPalette = teamValue >= 0 && teamValue < std::ssize(palettes);
    for (const ColorPaletteSetterSection& group : groups) {
        // The order of the enum matters: its first three values double as column numbers of the
        // palette table, and the gradients behind them have no column.
        if (group.colorCategory > ColorCategories::HIGHLIGHT) continue;
        for (const Ref<Graphic>& graphic : group.graphics) {
            if (!graphic) continue;
            // hasPalette is tested before the table is indexed, so a team outside 0 to 3 never
            // reads past its end.
            const Hsv base = toHsv(hasPalette ? toColor(palettes[teamValue][static_cast<int>(group.colorCategory)])
                                              : graphic->color());
            // The hue is kept and only the other two are scaled: the primary of team 1 has a value
            // of 253/255, about 0.99, and a brightness of 0.5 brings it to about 0.5.
            graphic->setColor(fromHsv({base.hue, base.saturation * group.saturation, base.value * group.brightness},
                                      graphic->alpha()));
        }
    }
}
