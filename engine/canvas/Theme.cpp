/*
 * Names the fields of the theme's types for their descriptions and loads the one shared theme that
 * `theme()` hands out. Until `loadTheme` has found its resource, callers get the defaults written
 * in the types. Loading fills the shared copy first and then passes font families, icon names and
 * the picture finder on to the text code.
 */
#include "engine/canvas/Theme.h"

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/TextSprites.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"

void TwoColors::describe(TypeDescription<TwoColors>& type) {
    type.field("upper", &TwoColors::upper).field("lower", &TwoColors::lower);
}

void TextEffects::describe(TypeDescription<TextEffects>& type) {
    type.field("shadowColor", &TextEffects::shadowColor)
        .field("shadowDrop", &TextEffects::shadowDrop)
        .field("shadowSoftness", &TextEffects::shadowSoftness)
        .field("outlineColor", &TextEffects::outlineColor)
        .field("outlineWidth", &TextEffects::outlineWidth);
}

void TextStyle::describe(TypeDescription<TextStyle>& type) {
    type.field("font", &TextStyle::font)
        .field("size", &TextStyle::size)
        .field("bold", &TextStyle::bold)
        .field("capitals", &TextStyle::capitals)
        .field("tabular", &TextStyle::tabular)
        .field("shrinks", &TextStyle::shrinks)
        .field("color", &TextStyle::color)
        .field("characterSpacing", &TextStyle::characterSpacing)
        .field("lineHeight", &TextStyle::lineHeight)
        .field("gradient", &TextStyle::gradient)
        .field("effects", &TextStyle::effects);
}

// Registers the names besides keeping the map. `colors` is described as a property and not as a
// field, so that setting it by description comes through here too.
void Theme::setColors(OrderedMap<std::string, Color> colors) {
    namedColors = std::move(colors);
    for (const auto& [name, color] : namedColors) nameColor(name, color);
}

void Theme::describe(TypeDescription<Theme>& type) {
    type.name("Theme")
        .property("colors", &Theme::colors, &Theme::setColors)
        .field("fonts", &Theme::fonts)
        .field("usualFont", &Theme::usualFont)
        .field("texts", &Theme::texts)
        .field("sprites", &Theme::sprites)
        .field("quick", &Theme::quick)
        .field("normal", &Theme::normal)
        .field("slow", &Theme::slow);
}

static PerRun<Theme> loaded;

const Theme& theme() { return *loaded; }

void loadTheme() {
    // An exception ends the remaining steps but undoes none: if reading the icons throws, the
    // copied theme and the defined fonts stay, and the picture finder is not set.
    try {
        const std::shared_ptr<Theme> found = resources().load<Theme>("theme");
        if (!found) return;
        *loaded = *found;
        for (const auto& [name, family] : found->fonts) Fonts::shared().define(name, family);
        if (const auto icons = resources().find({"fonts/", {".txt"}, nullptr}, "icons"))
            Fonts::shared().nameIcons(icons->read());
        // Comes after the copy, since `measureTextSprite` looks names up in `theme().sprites`.
        setTextPictureFinder(measureTextSprite);
    } catch (...) {
        logException(std::current_exception());  // a screen without its colours is better than none
    }
}
