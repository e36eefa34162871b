/*
 * Finds font files, opens them on demand and answers which font shows a family or a character. The
 * Fonts constructor lists files by simplified name; `load` opens one and remembers it, failures
 * included, and loadStyle tries a family's styles through it. `find` builds on that for names,
 * fontFor and searchFallback for characters. Answers are kept in maps of plain pointers, while
 * `loaded` owns the fonts for as long as Fonts lives. Because `find` remembers substitutes too,
 * `define` has to come before a name is first looked up.
 */
#include "engine/canvas/text/Fonts.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/types/TypeDescription.h"
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H

namespace {

constexpr const char* usualFamily = "Noto Sans";
constexpr std::size_t mostRemembered = 1 << 16;

FT_Library freeType() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// Makes spellings comparable: "Noto Serif" becomes "notoserif". Hyphens stay, since loadStyle
// appends endings such as "-bold".
std::string plainName(std::string_view name) {
    std::string result;
    for (const char c : name) {
        if (c == ' ' || c == '_') continue;
        result += c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    }
    return result;
}

// The family that is made for the character's script, by the naming of the Noto fonts.
std::string familyOfScript(char32_t character) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(static_cast<UChar32>(character), &status);
    switch (script) {
        case USCRIPT_HAN:
        case USCRIPT_HIRAGANA:
        case USCRIPT_KATAKANA:
        case USCRIPT_HANGUL:
        case USCRIPT_BOPOMOFO:
            return "notosanscjk";
        // Digits, punctuation and the like belong to no single script; the empty name makes
        // searchFallback go on to its general list.
        case USCRIPT_COMMON:
        case USCRIPT_INHERITED:
        case USCRIPT_UNKNOWN:
            return "";
        default:
            // ICU joins words with an underscore, which plainName drops: Old_Italic gives
            // "notosansolditalic".
            return "notosans" + plainName(uscript_getName(script));
    }
}

}  // namespace

void FontFamily::describe(TypeDescription<FontFamily>& type) {
    type.field("regular", &FontFamily::regular)
        .field("bold", &FontFamily::bold)
        .field("ascent", &FontFamily::ascent)
        .field("descent", &FontFamily::descent)
        .field("wordSpacing", &FontFamily::wordSpacing)
        .field("scale", &FontFamily::scale)
        .field("drop", &FontFamily::drop);
}

Font::Font(const std::string& file, int faceIndex, std::uint32_t id) : id(id) {
    if (file.empty()) return;
    hb_blob_t* const data = hb_blob_create_from_file_or_fail(file.c_str());
    if (!data) return;
    unsigned length = 0;
    const char* const bytes = hb_blob_get_data(data, &length);
    // FreeType reads the bytes in place without copying them, so they have to outlive the face. A
    // face with neither outlines nor colour pictures is given up.
    if (FT_New_Memory_Face(freeType(), reinterpret_cast<const FT_Byte*>(bytes), length, faceIndex, &face) == 0 &&
        !FT_IS_SCALABLE(face) && !hasPictures()) {
        FT_Done_Face(face);
        face = nullptr;
    }
    if (face) {
        hb_face_t* const shaperFace = hb_face_create(data, static_cast<unsigned>(faceIndex));  // keeps the data alive
        shaper = hb_font_create(shaperFace);
        hb_face_destroy(shaperFace);
        hb_font_set_scale(shaper, shaperScale, shaperScale);
        // Measures come in font units: an ascender of 1069 in 1000 units is 1.069. FreeType's
        // descender is negative below the base line, so -293 becomes a descent of 0.293. The floor
        // of 1 avoids dividing by 0.
        const float unit = 1.f / static_cast<float>(std::max<int>(face->units_per_EM, 1));
        ascent = static_cast<float>(face->ascender) * unit;
        descent = -static_cast<float>(face->descender) * unit;
        lineGap = static_cast<float>(face->height - face->ascender + face->descender) * unit;
        if (const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
            table && table->yStrikeoutSize > 0) {
            strikeHeight = static_cast<float>(table->yStrikeoutPosition) * unit;
            strikeThickness = static_cast<float>(table->yStrikeoutSize) * unit;
        }
    }
    hb_blob_destroy(data);
}

Font::~Font() {
    // The face goes first, as the shaper holds the bytes it reads.
    if (face) FT_Done_Face(face);
    if (shaper) hb_font_destroy(shaper);
}

bool Font::isItalic() const { return face && face->style_flags & FT_STYLE_FLAG_ITALIC; }

std::uint32_t Font::glyphOf(char32_t character) const {
    hb_codepoint_t glyph = 0;
    // Glyph 0 is what fonts keep for missing characters, so `has` can take it as a no.
    return shaper && hb_font_get_nominal_glyph(shaper, character, &glyph) ? glyph : 0;
}

bool Font::hasPictures() const { return face && FT_HAS_COLOR(face) && face->num_fixed_sizes > 0; }

std::shared_ptr<Texture> Font::pictureOf(std::uint32_t glyph) const {
    if (FT_Select_Size(face, 0) != 0 || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0) return nullptr;
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0 || bitmap.rows == 0) return nullptr;
    auto picture = std::make_shared<Texture>(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
    Color32* out = picture->pixels().data();
    // Runs from the last row up, so the bitmap's bottom row comes first in the texture.
    for (int y = picture->height() - 1; y >= 0; --y)
        for (int x = 0; x < picture->width(); ++x) {
            const std::uint8_t* const texel = bitmap.buffer + y * bitmap.pitch + x * 4;  // multiplied with its alpha
            // Undoes that multiplication: 64 at alpha 128 gives 64 * 255 / 128 = 127. The floor of
            // 1 keeps a clear texel from dividing by 0.
            const auto plain = [&](int i) {
                return static_cast<std::uint8_t>(texel[i] * 255 / std::max<int>(texel[3], 1));
            };
            *out++ = {plain(2), plain(1), plain(0), texel[3]};
        }
    return picture;
}

Fonts::Fonts(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    for (const std::string& folder : folders) {
        std::error_code error;
        for (fs::recursive_directory_iterator at(folder, fs::directory_options::skip_permission_denied, error), end;
             !error && at != end; at.increment(error)) {
            const std::string kind = plainName(at->path().extension().string());
            if (kind == ".ttf" || kind == ".otf" || kind == ".ttc")
                files.emplace(plainName(at->path().stem().string()), at->path().string());
        }
    }
}

Fonts::~Fonts() = default;

Fonts& Fonts::shared() {
    // Never destroyed: texts that outlive `main` would still look at it.
    static Fonts& fonts =
        *new Fonts({"/usr/share/fonts/truetype/noto", "/usr/share/fonts/opentype/noto",
                    "/usr/share/fonts/truetype/dejavu", "/usr/share/fonts/truetype/manrope",
                    "/usr/share/fonts/truetype/vollkorn", "/usr/share/fonts/truetype/material-design-icons-iconfont"});
    return fonts;
}

void Fonts::define(std::string_view name, const FontFamily& family) {
    for (const bool bold : {false, true}) {
        // Bold takes the regular file when it has none of its own; both names then share one Font.
        // The measures are set on that Font, so whoever reaches it under the file's name sees them
        // too.
        Font* const font = load(plainName(bold && !family.bold.empty() ? family.bold : family.regular));
        if (!font) continue;
        if (family.ascent > 0) {
            font->ascent = family.ascent;
            font->descent = family.descent;
        }
        font->wordSpacing = family.wordSpacing;
        font->scale = family.scale;
        font->drop = family.drop;
        font->isHeavy = true;
        // Entered as if a file had this name, so loadStyle finds it: "My Title" in bold is
        // "mytitle-bold".
        byName[plainName(name) + (bold ? "-bold" : "-regular")] = font;
    }
}

void Fonts::nameIcons(std::string_view table) {
    if (!icons.empty()) return;  // an earlier run has read it
    while (!table.empty()) {
        const std::string_view line = table.substr(0, table.find('\n'));
        // Cut off before any `continue`, so that skipped lines can't hold up the loop. The last
        // line may lack its line break, hence the `min`.
        table.remove_prefix(std::min(line.size() + 1, table.size()));
        const std::size_t blank = line.find(' ');
        std::uint32_t code = 0;
        if (blank == line.npos || line.starts_with('#')) continue;
        // A line "home e88a" gives 0xE88A. Without a readable number the code stays 0, which
        // iconCode gives for unknown names too.
        std::from_chars(line.data() + blank + 1, line.data() + line.size(), code, 16);
        icons.emplace(line.substr(0, blank), code);
    }
}

char32_t Fonts::iconCode(const std::string& name) const {
    const auto found = icons.find(name);
    return found == icons.end() ? 0 : found->second;
}

Font* Fonts::load(const std::string& name) {
    // The null entered first marks the name as tried: a missing or damaged file isn't looked for
    // again.
    const auto [known, isNew] = byName.emplace(name, nullptr);
    if (!isNew) return known->second;
    const auto file = files.find(name);
    if (file == files.end()) return nullptr;
    // A collection of East Asian fonts holds one face a country; the third has the simplified Chinese forms.
    const int faceIndex = name.starts_with("notosanscjk") || name.starts_with("notoserifcjk") ? 2 : 0;
    // The id has to equal the font's place in `loaded`, by which `at` finds it; a damaged font is
    // dropped before it takes a place.
    auto font = std::make_unique<Font>(file->second, faceIndex, static_cast<std::uint32_t>(loaded.size()));
    if (!font->isLoaded()) {
        logWarning("Damaged font " + file->second);
        return nullptr;
    }
    loaded.push_back(std::move(font));
    return known->second = loaded.back().get();
}

// Gives up the slant before the weight: bold italic tries "-bolditalic", "-bold", "-italic",
// "-regular", then the bare name.
Font* Fonts::loadStyle(const std::string& family, bool bold, bool italic) {
    if (bold && italic)
        if (Font* font = load(family + "-bolditalic")) return font;
    if (bold)
        if (Font* font = load(family + "-bold")) return font;
    if (italic)
        if (Font* font = load(family + "-italic")) return font;
    if (Font* font = load(family + "-regular")) return font;
    return load(family);
}

Font& Fonts::find(std::string_view family, bool bold, bool italic) {
    if (family.empty()) family = usualFamily;
    const std::string key = std::string(family) + (bold ? "|b" : "|") + (italic ? "i" : "");
    if (const auto known = families.find(key); known != families.end()) return *known->second;

    Font* font = loadStyle(plainName(family), bold, italic);
    const bool isUsual = family == usualFamily;
    if (!font) {
        if (families.size() > 1000) return find({}, bold, italic);  // names come from texts too: don't collect them all
        logWarning("There is no font \"" + std::string(family) +
                   (isUsual ? "\": boxes stand for the characters" : "\""));
        // With no family left to fall back on, a Font without a file takes the place; it has no
        // characters, and the atlas draws boxes for it.
        if (isUsual) {
            loaded.push_back(std::make_unique<Font>("", 0, static_cast<std::uint32_t>(loaded.size())));
            font = loaded.back().get();
        } else {
            font = &find({}, bold, italic);
        }
    }
    families.emplace(key, font);
    return *font;
}

Font& Fonts::fontFor(char32_t character, Font& wanted, bool bold) {
    if (wanted.has(character)) return wanted;
    bold |= wanted.isHeavy;
    auto& known = fallbacks[bold];
    const auto found = known.find(character);
    Font* font = found != known.end() ? found->second : searchFallback(character, bold);
    // Null is remembered too, so that a character no font has isn't searched for again while the
    // map has room.
    if (found == known.end() && known.size() < mostRemembered) known.emplace(character, font);
    return font ? *font : wanted;
}

Font* Fonts::searchFallback(char32_t character, bool bold) {
    const auto type = u_charType(static_cast<UChar32>(character));
    // Private codes mean something else in each font and the other two kinds have no shape to
    // show, so a search through the files is spared.
    if (type == U_UNASSIGNED || type == U_PRIVATE_USE_CHAR || type == U_CONTROL_CHAR) return nullptr;
    const auto tryFamily = [&](const std::string& family) {
        Font* const font = family.empty() ? nullptr : loadStyle(family, bold, false);
        return font && font->has(character) ? font : nullptr;
    };
    if (Font* font = tryFamily(familyOfScript(character))) return font;
    for (const char* family :
         {"notosans", "notosanssymbols", "notosanssymbols2", "notosansmath", "notosanscjk", "notomusic", "dejavusans"})
        if (Font* font = tryFamily(family)) return font;
    // Scripts whose font has another name, and single characters that only a neighbouring script's font holds.
    for (const auto& [name, file] : files) {
        // Regular faces serve here even for bold. What `load` opens stays open, so one rare
        // character can leave many fonts in memory.
        if (!name.starts_with("notosans") || !name.ends_with("-regular")) continue;
        if (Font* font = load(name); font && font->has(character)) return font;
    }
    return nullptr;
}
