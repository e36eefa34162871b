// The shared look, from content/theme.txt. Its colours have names that work wherever a colour can be written: in
// templates, in markup and in code (`parseColor("accent")`).
#pragma once
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/math/Color.h"

template<class T>
class TypeDescription;

struct TextStyle {
    float size = 44;
    bool bold = false;
    Color color = Color::white();
    float characterSpacing = 0, lineSpacing = 0;
    static void describe(TypeDescription<TextStyle>& type);
};

struct Theme {
    OrderedMap<std::string, Color> colors;
    OrderedMap<std::string, TextStyle> texts;
    // Seconds: for what answers a finger, for what comes and goes, for what shall be watched.
    float quick = 0.1f, normal = 0.22f, slow = 0.45f;
    static void describe(TypeDescription<Theme>& type);
};

// Loaded with the application; without the file everything is white.
const Theme& theme();
void loadTheme();
