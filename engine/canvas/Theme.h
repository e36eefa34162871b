// The shared look, from content/theme.txt. Its colours have names that work wherever a colour can be written: in
// templates, in markup and in code (`parseColor("accent")`).
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/canvas/text/Fonts.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"

struct TwoColors {
    Color upper, lower;
    bool operator==(const TwoColors&) const = default;
    static void describe(TypeDescription<TwoColors>& type);
};

// Copies of a text's letters behind it. Softness and width reach an eighth of the font size at most.
struct TextEffects {
    Color shadowColor = Color::clear(), outlineColor = Color::clear();
    float shadowDrop = 0, shadowSoftness = 0, outlineWidth = 0;
    bool operator==(const TextEffects&) const = default;
    static void describe(TypeDescription<TextEffects>& type);
};

struct TextStyle {
    std::string font;  // empty: the theme's usual one
    float size = 44;
    bool bold = false, capitals = false, tabular = false, shrinks = false;
    Color color = Color::white();
    float characterSpacing = 0, lineHeight = 0;
    std::optional<TwoColors> gradient;
    TextEffects effects;
    static void describe(TypeDescription<TextStyle>& type);
};

struct Theme {
    const OrderedMap<std::string, Color>& colors() const { return namedColors; }
    void setColors(OrderedMap<std::string, Color> colors);  // what is read after them may use their names
    OrderedMap<std::string, FontFamily> fonts;
    std::string usualFont;
    OrderedMap<std::string, TextStyle> texts;
    // The drawings that texts may show, by name or number; "coins_disabled" is "coins" in grey.
    OrderedMap<std::string, std::string> sprites;
    // Seconds: for what answers a finger, for what comes and goes, for what shall be watched.
    float quick = 0.1f, normal = 0.22f, slow = 0.45f;
    static void describe(TypeDescription<Theme>& type);

private:
    OrderedMap<std::string, Color> namedColors;
};

// Loaded with the application; without the file everything is white.
const Theme& theme();
void loadTheme();
