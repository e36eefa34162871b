#include "engine/canvas/Theme.h"

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"

void TextStyle::describe(TypeDescription<TextStyle>& type) {
    type.field("size", &TextStyle::size)
        .field("bold", &TextStyle::bold)
        .field("color", &TextStyle::color)
        .field("characterSpacing", &TextStyle::characterSpacing)
        .field("lineSpacing", &TextStyle::lineSpacing);
}

void Theme::describe(TypeDescription<Theme>& type) {
    type.name("Theme")
        .field("colors", &Theme::colors)
        .field("texts", &Theme::texts)
        .field("quick", &Theme::quick)
        .field("normal", &Theme::normal)
        .field("slow", &Theme::slow);
}

static PerRun<Theme> loaded;

const Theme& theme() { return *loaded; }

void loadTheme() {
    try {
        const std::shared_ptr<Theme> found = resources().load<Theme>("theme");
        if (!found) return;
        *loaded = *found;
        for (const auto& [name, color] : found->colors) nameColor(name, color);
    } catch (...) {
        logException(std::current_exception());  // a screen without its colours is better than none
    }
}
