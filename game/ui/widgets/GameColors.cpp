/*
 * Holds the table of named colour pairs and looks divisions up in it by the name of their
 * enumerator. `getThemeByName` owns the table, and both division getters go through it and copy
 * one colour out.
 */
#include "game/ui/widgets/GameColors.h"

#include <map>

#include "engine/types/EnumName.h"
#include "game/online/models/ModelEnums.h"

namespace {

// Takes colours without alpha and appends a full one: 0xFFB900 becomes 0xFFB900FF.
GameColors::Theme themeOf(std::uint32_t background, std::uint32_t border) {
    return {colorOfBytes(background << 8 | 0xFF), colorOfBytes(border << 8 | 0xFF)};
}

// Keys that differ only in case are separate entries: "gold" has the background 0xFFB900, "Gold"
// 0x5797D4. Changing the case of a key therefore changes which callers find it.
struct NamedThemes {
    std::map<std::string, GameColors::Theme> byName = {
        {"gold", themeOf(0xFFB900, 0xB88F08)},
        {"silver", themeOf(0xF6F6F6, 0x949494)},
        {"bronze", themeOf(0xAF5B00, 0x8B5E4E)},
        {"blue", themeOf(0x33B3E0, 0x5392A9)},
        {"orange", themeOf(0xFF8707, 0xC76F2C)},
        {"crimson", themeOf(0xFF6273, 0x9C3E48)},
        {"violet", themeOf(0xDB85FF, 0x875F9F)},
        {"pewter", themeOf(0x606B7D, 0x4C5664)},
        {"green", themeOf(0x8AFF53, 0x3F9030)},
        {"lightBlue", themeOf(0x94B4FF, 0x677B89)},
        {"fuscia", themeOf(0xAE46FF, 0x875F9F)},
        {"Amateur", themeOf(0xDF9800, 0xDF9800)},
        {"Rookie", themeOf(0x0078E0, 0x0078E0)},
        {"Veteran", themeOf(0xFF2400, 0xFF2400)},
        {"Pro", themeOf(0x8500FF, 0x8500FF)},
        {"TourPro", themeOf(0xDE620C, 0xDE620C)},
        {"Bronze", themeOf(0xB9B8B6, 0x6E4B33)},
        {"Silver", themeOf(0x53CB46, 0x5A5A5A)},
        {"Gold", themeOf(0x5797D4, 0x5F4700)},
        {"Platinum", themeOf(0xD98D2B, 0x394E6B)},
        {"Diamond", themeOf(0xB765D1, 0x4F6B68)},
        {"beginner", themeOf(0x2EE58A, 0x2EE58A)},
        {"common", themeOf(0x80D4FF, 0x80D4FF)},
        {"rare", themeOf(0xCC66FF, 0xCC66FF)},
        {"epic", themeOf(0xFFE14C, 0xFFE14C)},
        {"virtual", themeOf(0xFFC300, 0xFFC300)},
        {"premium", themeOf(0x0DB300, 0x0DB300)},
        {"guildpoints", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"rewardseasonpoints", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"checkpointchallengetoken", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"luckyshots", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"tickets", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"ticketsh2h", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"ticketstournament", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"ticketsbattle", themeOf(0xFFFFFF, 0xFFFFFF)},
        {"coins", themeOf(0xFFC300, 0xFFC300)},
        {"cash", themeOf(0x0DB300, 0x0DB300)},
    };
};

}  // namespace

GameColors::Theme& GameColors::getThemeByName(const std::string& name) {
    static PerRun<NamedThemes> themes;
    // The `[]` of the map inserts a default `Theme` for an unknown name, so a misspelt name raises
    // no error and stays in the table. References to map elements survive later insertions, so a
    // caller may keep the result while the table lives.
    return themes->byName[name];
}

// Depends on the enumerator's name being a key; renaming a division without its entry turns its
// background black and its border white.
Color GameColors::getColor(DivisionType division) { return getThemeByName(enumName(division)).backgroundColor; }
Color GameColors::getBorderColor(DivisionType division) { return getThemeByName(enumName(division)).borderColor; }

// For "gold" it runs from 0xB88F08 at 0 to 0xFFB900 at 1.
Gradient GameColors::Theme::getGradient() const { return {{{borderColor, 0}, {backgroundColor, 1}}, {{1, 0}, {1, 1}}}; }
