/*
 * Turns a text into glyphs whose measures are shares of the font size. Construction goes through
 * fixed steps: the markup is parsed, then the direction levels and the places for line breaks are
 * found, and last the characters are cut into runs, each shaped as soon as it ends. Runs are
 * stored in reading order and the glyphs within a run from left to right, while widths are added
 * up by character. shapeText keeps shaped texts for reuse. That store, the break iterator and the
 * HarfBuzz buffer are shared without a lock, so calls must not overlap.
 */
#include "engine/canvas/text/ShapedText.h"

#include <algorithm>
#include <fribidi.h>
#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unordered_map>

#include "engine/canvas/text/Emojis.h"
#include "engine/canvas/text/Fonts.h"
#include "engine/data/Utf.h"

namespace {

// Long runs are cut, best at a blank: shaping a run of marks without end takes the square of its length.
constexpr std::uint32_t longRun = 256, longestRun = 512;
constexpr float tabWidth = 4;  // blanks

TextPictureFinder pictureFinder;

// Texts shaped lately, in two ages: what isn't asked for while the young one fills up is dropped with the old one.
using ShapedTexts = std::unordered_map<std::string, std::shared_ptr<const ShapedText>>;
ShapedTexts youngTexts, oldTexts;

bool isBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// Characters that belong to the one before them, whatever font would suit them alone.
bool clings(char32_t c) {
    // A blank clings so that a word gap doesn't end a run in a substitute font. The others are the
    // no-break space, zero-width characters and the variation selectors.
    if (c == ' ' || c == 0xA0 || (c >= 0x200B && c <= 0x200F) || (c >= 0xFE00 && c <= 0xFE0F)) return true;
    if (c < 0x300) return false;
    const hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
}

bool isEmoji(std::u32string_view text, std::size_t at) {
    constexpr char32_t firstEmoji = 0x231A, asEmoji = 0xFE0F;
    // U+FE0F asks for the colourful form of the character before it: the heart U+2764 counts as an
    // emoji with it and not without. Nothing below U+231A is an emoji by itself.
    return (at + 1 < text.size() && text[at + 1] == asEmoji) ||
           (text[at] >= firstEmoji && u_hasBinaryProperty(static_cast<UChar32>(text[at]), UCHAR_EMOJI_PRESENTATION));
}

// Letters of these scripts are joined; a gap would tear words apart.
bool isJoined(hb_script_t script) {
    return script == HB_SCRIPT_ARABIC || script == HB_SCRIPT_SYRIAC || script == HB_SCRIPT_MONGOLIAN ||
           script == HB_SCRIPT_NKO || script == HB_SCRIPT_DEVANAGARI || script == HB_SCRIPT_BENGALI ||
           script == HB_SCRIPT_GURMUKHI;
}

// Whether the character belongs to the one before it, and is shown by its font.
bool continues(const GlyphRun& run, char32_t character, std::uint32_t span) {
    if (!run.font || !clings(character)) return false;
    // An emoji font keeps joiners and variation selectors, so that a sequence is shaped as one,
    // but not the blank or U+A0. Another font must have the character itself, and a new span ends
    // its claim because it may ask for another font.
    return run.font->hasPictures() ? character > 0xFF : run.span == span && run.font->has(character);
}

Font& fontFor(std::u32string_view text, std::size_t at, Font& usual, bool isBold) {
    Fonts& fonts = Fonts::shared();
    Font* const emoji = isEmoji(text, at) ? fonts.emoji() : nullptr;
    return emoji && emoji->has(text[at]) ? *emoji : fonts.fontFor(text[at], usual, isBold);
}

}  // namespace

// What clings to an emoji goes with it, except a blank: of a keycap, the digit, U+FE0F and U+20E3
// all vanish.
std::string withoutEmojis(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += takeCharacter(text);
    std::string rest;
    for (std::size_t at = 0; at < characters.size(); ++at) {
        if (!isEmoji(characters, at)) {
            appendCharacter(rest, characters[at]);
            continue;
        }
        while (at + 1 < characters.size() && characters[at + 1] != ' ' && clings(characters[at + 1])) ++at;
    }
    return rest;
}

void setTextPictureFinder(TextPictureFinder finder) {
    pictureFinder = std::move(finder);
    youngTexts.clear();  // their pictures may have other sizes now
    oldTexts.clear();
}

std::optional<TextPicture> findTextPicture(const std::string& name) {
    return pictureFinder ? pictureFinder(name) : std::optional<TextPicture>();
}

ShapedText::ShapedText(std::string_view text, const ShapingFormat& format)
    : marked(format.markup ? parseMarkup(text) : withoutMarkup(text)),
      font(&Fonts::shared().find(format.font, format.bold, format.italic)),
      spacing(format.characterSpacing / 100),
      isTabular(format.tabular) {
    // One character must become exactly one, since spans, jumps and pictures point at positions.
    // u_toupper maps singly and leaves ß as it is, hence the exception.
    if (format.capitals)
        for (char32_t& c : marked.characters) c = c == U'ß' ? U'ẞ' : u_toupper(static_cast<UChar32>(c));
    const std::size_t count = marked.characters.size();
    characters.resize(count);
    if (count == 0) return;
    findLevels();
    findBreaks();
    findRuns(format);
}

// Each paragraph reads in the direction of its first letter.
void ShapedText::findLevels() {
    const std::u32string& text = marked.characters;
    levels.resize(text.size());
    // Below U+0590 nothing reads from right to left, so the levels stay 0 and FriBidi is spared.
    if (std::none_of(text.begin(), text.end(), [](char32_t c) { return c >= 0x590; })) return;
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiBracketType> brackets;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find(U'\n', begin), text.size());
        const auto length = static_cast<FriBidiStrIndex>(end - begin);
        const auto* const codes = reinterpret_cast<const FriBidiChar*>(text.data() + begin);
        types.resize(length);
        brackets.resize(length);
        fribidi_get_bidi_types(codes, length, types.data());
        fribidi_get_bracket_types(codes, length, types.data(), brackets.data());
        // Neutral on the way in lets FriBidi decide; the direction it found comes back in the same
        // variable.
        FriBidiParType direction = FRIBIDI_PAR_ON;
        const bool known = length > 0 && fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length,
                                                                             &direction, &levels[begin]) > 0;
        // FriBidi reports a failure as 0; the paragraph then reads from left to right.
        if (!known) std::fill(levels.begin() + begin, levels.begin() + end, 0);
        for (std::size_t i = begin; i < end; ++i) characters[i].inRightToLeftParagraph = FRIBIDI_IS_RTL(direction);
        begin = end + 1;
    }
}

void ShapedText::findBreaks() {
    const std::u32string& text = marked.characters;
    static const std::unique_ptr<icu::BreakIterator> iterator = [] {
        UErrorCode status = U_ZERO_ERROR;
        return std::unique_ptr<icu::BreakIterator>(
            icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), status));
    }();
    if (!iterator) {  // ICU's data is missing
        for (std::size_t i = 1; i < text.size(); ++i)
            characters[i].mayBreak = isBlank(text[i - 1]) && !isBlank(text[i]);
        return;
    }
    icu::UnicodeString units;
    // ICU counts UTF-16 units, and a character above U+FFFF takes two: an emoji followed by "a"
    // gives 0, 0, 1, so both halves lead to the same character.
    std::vector<std::uint32_t> characterAt;  // by unit
    characterAt.reserve(text.size() + 1);
    for (std::uint32_t i = 0; i < text.size(); ++i) {
        units.append(static_cast<UChar32>(text[i]));
        characterAt.resize(units.length(), i);
    }
    iterator->setText(units);
    // The end of the text is a boundary too but has no character behind it, so it is left out. The
    // one at 0 is marked, and the layout passes over it.
    for (int at = iterator->first(); at != icu::BreakIterator::DONE; at = iterator->next())
        if (at < units.length()) characters[characterAt[at]].mayBreak = true;
    for (std::size_t i = 2; i < text.size(); ++i)  // "8-ball" stays whole
        if (text[i - 1] == U'-' && text[i - 2] >= U'0' && text[i - 2] <= U'9') characters[i].mayBreak = false;
}

void ShapedText::findRuns(const ShapingFormat& format) {
    Fonts& fonts = Fonts::shared();
    const std::u32string& text = marked.characters;
    std::vector<Font*> spanFonts;
    for (const StyleSpan& span : marked.spans) {
        const std::string& family = span.style.font ? marked.fonts[span.style.font - 1] : format.font;
        spanFonts.push_back(&fonts.find(family, format.bold || span.style.bold, format.italic || span.style.italic));
    }

    hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    std::uint32_t span = 0;
    std::size_t picture = 0;
    GlyphRun run;
    hb_script_t runScript = HB_SCRIPT_COMMON;
    // Closes the open run at `end` and begins the next one there. A run without a font holds
    // nothing yet and isn't stored, which is the case after a line break or a picture.
    const auto finish = [&](std::uint32_t end) {
        run.end = end;
        if (run.font && run.end > run.begin) {
            shape(run, runScript);
            runs.push_back(run);
        }
        run.begin = end;
        run.font = nullptr;
        runScript = HB_SCRIPT_COMMON;
    };
    for (std::uint32_t i = 0; i < text.size(); ++i) {
        while (span + 1 < marked.spans.size() && marked.spans[span + 1].begin <= i) ++span;
        const bool isPicture = picture < marked.pictures.size() && marked.pictures[picture].character == i;
        // Neither belongs to a run shaped with a font: the next run begins behind it. A picture
        // gets a run of its own if it is known.
        if (text[i] == '\n' || isPicture) {
            finish(i);
            if (isPicture) {
                run.span = span;
                run.level = static_cast<std::uint8_t>(levels[i]);
                placePicture(run, marked.pictures[picture++]);
            }
            characters[i].startsGlyph = true;
            run.begin = i + 1;
            continue;
        }
        const SpanStyle& style = marked.spans[span].style;
        const auto level = static_cast<std::uint8_t>(levels[i]);
        Font* const wanted =
            continues(run, text[i], span) ? run.font : &fontFor(text, i, *spanFonts[span], format.bold || style.bold);
        const hb_script_t own = hb_unicode_script(unicode, text[i]);
        const bool isNeutral = own == HB_SCRIPT_COMMON || own == HB_SCRIPT_INHERITED || own == HB_SCRIPT_UNKNOWN;
        // Digits, punctuation and marks fit any script, so "12 abc" is one run. Only a second real
        // script ends it.
        const bool changesScript = !isNeutral && runScript != HB_SCRIPT_COMMON && own != runScript;
        const std::uint32_t length = i - run.begin;
        const bool isLong = length >= longestRun || (length >= longRun && isBlank(text[i]));
        if (!run.font || run.font != wanted || run.span != span || run.level != level || changesScript || isLong) {
            finish(i);
            run.span = span;
            run.font = wanted;
            run.level = level;
            run.slanted = (format.italic || style.italic) && !wanted->isItalic();
        }
        // Must come after finish, which resets the script for the new run.
        if (!isNeutral) runScript = own;
    }
    finish(static_cast<std::uint32_t>(text.size()));
}

// A character may have several glyphs, so widths add up. size(1) is the size in a text of size 1:
// with a share of 0.5, a tag of 80% adds 0.4 to width, and a fixed size of 20 adds 10 to
// fixedWidth.
void ShapedText::addWidth(std::uint32_t character, const SpanStyle& style, float share) {
    CharacterInfo& info = characters[character];
    (style.fixedSize > 0 ? info.fixedWidth : info.width) += share * style.size(1);
    info.startsGlyph = true;
}

void ShapedText::placePicture(GlyphRun& run, const InlinePicture& picture) {
    const std::optional<TextPicture> found = findTextPicture(picture.name);
    // An unknown picture gets no run and no width; its character stays, so positions still hold.
    if (!found) return;
    GlyphRun own = run;
    own.begin = picture.character;
    own.end = own.begin + 1;
    own.font = nullptr;
    own.firstGlyph = static_cast<std::uint32_t>(glyphs.size());
    glyphs.push_back({0, picture.character, found->width + spacing, {}});
    own.lastGlyph = own.firstGlyph + 1;
    addWidth(picture.character, marked.spans[run.span].style, found->width + spacing);
    runs.push_back(own);
}

void ShapedText::shape(GlyphRun& run, std::uint32_t script) {
    const std::u32string& text = marked.characters;
    const SpanStyle& style = marked.spans[run.span].style;
    run.firstGlyph = static_cast<std::uint32_t>(glyphs.size());
    // Until the font is there, each character gets a rough width, with glyph 0 for blanks and 1
    // for the others. From right to left the order is turned around: in a run from 3 to 6, the
    // first glyph belongs to character 5.
    if (!run.font->isLoaded()) {
        for (std::uint32_t i = run.begin; i < run.end; ++i) {
            const std::uint32_t character = run.level & 1 ? run.begin + run.end - 1 - i : i;
            const float width = 0.56f + spacing;
            glyphs.push_back({isBlank(text[character]) ? 0u : 1u, character, width, {}});
            addWidth(character, style, width);
        }
        run.lastGlyph = static_cast<std::uint32_t>(glyphs.size());
        return;
    }

    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the run's place in it, so that letters can join across a
    // cut between runs. It also makes each cluster an index into the whole text, which is used as
    // the character below.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), static_cast<int>(text.size()),
                        run.begin, static_cast<int>(run.end - run.begin));
    hb_buffer_set_direction(buffer, run.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, static_cast<hb_script_t>(script));
    const std::string& language = Fonts::shared().language();
    if (!language.empty())
        hb_buffer_set_language(buffer, hb_language_from_string(language.c_str(), static_cast<int>(language.size())));
    // Without optional ligatures every letter can be coloured and moved alone.
    const hb_feature_t features[] = {
        {HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('t', 'n', 'u', 'm'), isTabular, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
    hb_shape(run.font->shaper, buffer, features, std::size(features));

    unsigned count = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
    constexpr float unit = 1.f / Font::shaperScale;
    const float gap = isJoined(static_cast<hb_script_t>(script)) ? 0 : spacing;
    for (unsigned i = 0; i < count; ++i) {
        const std::uint32_t character = infos[i].cluster;
        float advance = static_cast<float>(places[i].x_advance) * unit * run.font->scale;
        if (text[character] == ' ') advance += run.font->wordSpacing;
        if (text[character] == '\t') advance *= tabWidth;
        // The gap comes once per character, behind its last glyph: a letter with a separate accent
        // glyph is still spaced as one.
        if (i + 1 == count || infos[i + 1].cluster != character) advance += gap;
        // The offset leaves out the font's scale, unlike the advance, because the layout
        // multiplies it by a size already scaled.
        const Vec2 offset{static_cast<float>(places[i].x_offset) * unit, static_cast<float>(places[i].y_offset) * unit};
        glyphs.push_back({infos[i].codepoint, character, advance, offset});
        addWidth(character, style, advance);
    }
    run.lastGlyph = static_cast<std::uint32_t>(glyphs.size());
}

std::shared_ptr<const ShapedText> shapeText(std::string_view text, const ShapingFormat& format) {
    static std::size_t youngSize = 0;
    constexpr std::size_t mostCharacters = 200'000;

    // The key joins text, format and language, as each of them changes the glyphs. The zero byte
    // keeps the end of the text apart from the font's name.
    std::string key(text);
    key += '\0';
    key += format.font;
    // Five switches in one character, each its own bit: bold with markup is 1 + 4, which gives
    // '5'.
    key += static_cast<char>('0' + format.bold + 2 * format.italic + 4 * format.markup + 8 * format.capitals +
                             16 * format.tabular);
    key += std::to_string(format.characterSpacing);
    key += Fonts::shared().language();
    if (const auto known = youngTexts.find(key); known != youngTexts.end()) return known->second;
    std::shared_ptr<const ShapedText> shaped;
    // A text found in the old map goes into the young one again, and so survives the next change.
    if (const auto known = oldTexts.find(key); known != oldTexts.end()) shaped = known->second;
    if (!shaped) shaped = std::make_shared<ShapedText>(text, format);
    // Each entry counts its bytes and 32 more, so that many short texts are bounded too: of texts
    // of 68 bytes the young map takes 2000 before it becomes the old one.
    youngSize += text.size() + 32;
    if (youngSize > mostCharacters) {
        oldTexts = std::move(youngTexts);
        youngTexts.clear();
        youngSize = text.size() + 32;
    }
    youngTexts.emplace(std::move(key), shaped);
    return shaped;
}
