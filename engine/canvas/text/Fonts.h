// Finds the fonts of the system and of the game, and for each character one that can show it.
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Texture;
struct FT_FaceRec_;
struct hb_font_t;
template<class T>
class TypeDescription;

// A family under a name of the game's own. Lengths are shares of the font size.
struct FontFamily {
    std::string regular, bold;      // files, without their ending
    float ascent = 0, descent = 0;  // instead of the font's own, unless 0
    float wordSpacing = 0;
    float scale = 1, drop = 0;  // its glyphs among others: larger, and lower
    static void describe(TypeDescription<FontFamily>& type);
};

// One face of a font file. Lengths are shares of the font size.
class Font {
public:
    Font(const std::string& file, int faceIndex, std::uint32_t id);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // False for a stand-in: it shows a box for every character.
    bool isLoaded() const { return face != nullptr; }
    bool isItalic() const;
    bool has(char32_t character) const { return glyphOf(character) != 0; }
    std::uint32_t glyphOf(char32_t character) const;
    // Its glyphs are pictures in colours of their own, as emoji are.
    bool hasPictures() const;
    std::shared_ptr<Texture> pictureOf(std::uint32_t glyph) const;

    const std::uint32_t id;  // its place among the loaded fonts
    float ascent = 1.07f, descent = 0.29f, lineGap = 0, strikeHeight = 0.32f, strikeThickness = 0.05f;
    float wordSpacing = 0, scale = 1, drop = 0;
    bool isHeavy = false;  // what stands in for it is bold

    FT_FaceRec_* face = nullptr;  // outlines
    hb_font_t* shaper = nullptr;  // scaled so that the font size is `shaperScale`
    static constexpr int shaperScale = 1 << 16;
};

class Fonts {
public:
    // Folders are searched with all below them; of two files of one name the first counts.
    explicit Fonts(const std::vector<std::string>& folders);
    ~Fonts();

    // The process's own, from the system's folders.
    static Fonts& shared();

    void define(std::string_view name, const FontFamily& family);
    static constexpr std::string_view iconFamily = "icons";
    // From lines of a name and a hexadecimal code.
    void nameIcons(std::string_view table);
    char32_t iconCode(const std::string& name) const;  // 0 for an unknown one
    Font* emoji() { return load("notocoloremoji"); }

    // By family name ("Noto Serif"), letter case and blanks aside. An unknown name gives the usual font, with a log
    // line.
    Font& find(std::string_view family, bool bold = false, bool italic = false);
    // The wanted font if it has the character, else one made for its script, else any; the wanted one if none has it.
    Font& fontFor(char32_t character, Font& wanted, bool bold);
    Font& at(std::uint32_t id) { return *loaded[id]; }

    // Chooses among forms that differ by language: "ja" and "zh" write some characters differently.
    void setLanguage(std::string code) { languageCode = std::move(code); }
    const std::string& language() const { return languageCode; }

private:
    Font* load(const std::string& name);
    Font* loadStyle(const std::string& family, bool bold, bool italic);
    Font* searchFallback(char32_t character, bool bold);

    std::map<std::string, std::string> files;         // by lower-case name without blanks and extension
    std::unordered_map<std::string, Font*> byName;    // null for those that failed
    std::unordered_map<std::string, Font*> families;  // what `find` answered
    std::vector<std::unique_ptr<Font>> loaded;
    std::unordered_map<char32_t, Font*> fallbacks[2];  // regular and bold; null where no font has the character
    std::unordered_map<std::string, char32_t> icons;
    std::string languageCode;
};
