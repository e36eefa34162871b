// The colours that code hands out: themes by name, for rarities, divisions, medals and currencies, and single ones.
#pragma once
#include <string>

#include "engine/math/Gradient.h"
#include "game/core/startup/ComponentSingleton.h"

// A scoped enum has `int` beneath it unless told otherwise, so this declaration is enough to pass
// it by value without its header.
enum class DivisionType;

// Reads the number as red, green, blue, alpha from the highest byte down and maps 0 to 255 onto 0
// to 1. 0xFF9A98FF gives red 1, green 154/255 or about 0.60, blue 152/255 or about 0.60, alpha 1.
// It stands before the class because the constants there need it already defined at compile time.
constexpr Color colorOfBytes(std::uint32_t rgba) {
    // The shift binds tighter than the `&`, so the wanted byte is moved down first and then cut
    // out.
    const auto channel = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xFF) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

class GameColors : public ComponentSingleton<GameColors> {
public:
    // The defaults are what an unknown name receives from `getThemeByName`.
    struct Theme {
        Color backgroundColor = Color::black(), borderColor = Color::white();
        Gradient getGradient() const;  // from the border's colour to the background's
    };
    struct RGBColor {
        int r = 0, g = 0, b = 0;
    };

    // Letter case counts. An unknown name gets a black and white theme; all who ask for a name share its theme.
    static Theme& getThemeByName(const std::string& name);
    // The colours of a division of a league, a tournament or a battle.
    static Color getColor(DivisionType division);
    static Color getBorderColor(DivisionType division);

    // Text that can't be parsed gives the clear colour instead of an error, so a bad value shows
    // up as something missing on the screen.
    static Color hexToColor(std::string_view hex) { return parseColor(hex).value_or(Color::clear()); }
    // Expects 0 to 255 for all four parts, alpha included: an alpha of 1 means 1/255, almost
    // invisible, not opaque. Nothing is clamped, so 510 would give 2.
    static constexpr Color colorFromRGB(float r, float g, float b, float a = 255) {
        return {r / 255, g / 255, b / 255, a / 255};
    }

    // The last two digits of these constants are the alpha, which must be written out: leaving
    // them off would shift each channel by one byte. `colorFromRGB` can't initialise them, since a
    // member function isn't usable in constant expressions until the class is complete.
    static constexpr Color eliminatedPurple = colorOfBytes(0xA0389AFF);
    static constexpr Color darkRed = colorOfBytes(0x301212FF);
    static constexpr Color alertRed = colorOfBytes(0xCE3A37FF);
    static constexpr Color negativeRed = colorOfBytes(0xCE585AFF);
    static constexpr Color pink = colorOfBytes(0xFF9A98FF);
    static constexpr Color hudGreen = colorOfBytes(0x00B304FF);
    static constexpr Color darkGreen = colorOfBytes(0x1C3008FF);
    static constexpr Color checkboxGreen = colorOfBytes(0x008F52FF);
    static constexpr Color alertGreen = colorOfBytes(0x277B02FF);
    static constexpr Color tournamentCutLineGreen = colorOfBytes(0x539D03FF);
    static constexpr Color positiveGreen = colorOfBytes(0x78CD31FF);
    static constexpr Color lightGreen = colorOfBytes(0xB6F0B4FF);
    static constexpr Color lobbyPositiveGreen = colorOfBytes(0x25BA57FF);
    static constexpr Color darkBlue = colorOfBytes(0x1A2131FF);
    static constexpr Color filterButtonBlue = colorOfBytes(0x344047FF);
    static constexpr Color secondaryBlue = colorOfBytes(0x879BAEFF);
    static constexpr Color primaryBlue = colorOfBytes(0xC3D9EEFF);
    static constexpr Color blueGray = colorOfBytes(0x566077FF);
    static constexpr Color black = colorOfBytes(0x000000FF);
    static constexpr Color almostBlack = colorOfBytes(0x17191EFF);
    static constexpr Color darkGrey = colorOfBytes(0x404040FF);
    static constexpr Color disabledGreyOpaque = colorOfBytes(0x808080FF);
    // Same grey as `disabledGreyOpaque`, but with alpha 128/255, about half, so what lies behind
    // it shows through.
    static constexpr Color disabledGrey = colorOfBytes(0x80808080);
    static constexpr Color lightGrey = colorOfBytes(0xF1F1F1FF);
    static constexpr Color white = colorOfBytes(0xFFFFFFFF);
    // Alpha 72/255, about 0.28, clearly fainter than the 50 percent variant below.
    static constexpr Color disabledWhite = colorOfBytes(0xFFFFFF48);
    static constexpr Color disabledWhite50Percent = colorOfBytes(0xFFFFFF80);
    // The four ring colours share the alpha 230/255, about 0.90.
    static constexpr Color luckyShotRing0 = colorOfBytes(0xFFFF00E6);
    static constexpr Color luckyShotRing1 = colorOfBytes(0xFF3344E6);
    static constexpr Color luckyShotRing2 = colorOfBytes(0x00BFFFE6);
    static constexpr Color luckyShotRing3 = colorOfBytes(0xFFFFFFE6);
    static constexpr Color memberRole = colorOfBytes(0x17ABFFFF);
    static constexpr Color viceCaptainRole = colorOfBytes(0x20DBD1FF);
    static constexpr Color captainRole = colorOfBytes(0x9FE245FF);
    static constexpr Color presidentRole = colorOfBytes(0xEC9500FF);
    static constexpr Color formerRole = colorOfBytes(0x636363FF);
};
