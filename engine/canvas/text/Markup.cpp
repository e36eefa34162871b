/*
 * Turns tagged UTF-8 text into plain characters and, beside them, lists that point into these by
 * position: style spans, pen jumps and pictures. One pass over the text does it. A tag that is
 * understood changes the open switches and stacks, from which the style of what follows is worked
 * out anew; a tag that is refused goes in character by character like other text. The lists grow
 * only at their end, so they are in order of position, which the shaping and the layout count on.
 */
#include "engine/canvas/text/Markup.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/canvas/text/Fonts.h"
#include "engine/data/Utf.h"

namespace {

constexpr std::size_t longestTag = 128;  // bounds the search for the end of a tag
constexpr float largestSize = 4096;

std::string lowered(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    return result;
}

std::string_view unquoted(std::string_view text) {
    // Two characters at least: a lone quote would otherwise count as its own partner.
    const bool quoted =
        text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front();
    return quoted ? text.substr(1, text.size() - 2) : text;
}

struct Length {
    float value = 0;
    bool isPercent = false;
};

// "80%" gives 80 and isPercent, "24px" and "24" both give 24. The number must fill what is left,
// so "12abc" is refused.
std::optional<Length> readLength(std::string_view text) {
    Length result;
    text = unquoted(text);
    if (text.ends_with('%')) {
        result.isPercent = true;
        text.remove_suffix(1);
    } else if (text.ends_with("px")) {
        text.remove_suffix(2);
    }
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result.value);
    // "inf" and "nan" are numbers to from_chars, hence the look at isfinite.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(result.value)) return {};
    return result;
}

class Parser {
public:
    explicit Parser(std::string_view text) : text(text) { result.characters.reserve(text.size()); }

    MarkedText parse(bool withTags) {
        result.spans.push_back({});
        for (std::size_t at = 0; at < text.size();) {
            if (withTags && text[at] == '<') {
                const std::size_t end = text.substr(at, longestTag).find('>');
                // `end` counts from the opening bracket: for a plain b tag it is 2, so the inside
                // is one character and three are skipped. When a tag is refused only the bracket
                // is added, so a good tag later in the same stretch still gets its turn.
                if (end != std::string_view::npos && takeTag(text.substr(at + 1, end - 1))) {
                    at += end + 1;
                    continue;
                }
            }
            std::string_view rest = text.substr(at);
            add(takeCharacter(rest));
            at = text.size() - rest.size();
        }
        return std::move(result);
    }

private:
    // A '\r' with a '\n' behind it becomes one line break: the '\r' adds it, and the '\n' is
    // dropped because `previous` holds the character as it came, not what it was turned into.
    void add(char32_t c) {
        const bool endsLineAgain = c == '\n' && previous == '\r';
        previous = c;
        if (endsLineAgain) return;
        if (c == '\r' || c == 0x2028 || c == 0x2029 || c == 0x85) c = '\n';
        if (c < ' ' && c != '\n' && c != '\t') return;
        result.characters += c;
    }

    std::uint32_t here() const { return static_cast<std::uint32_t>(result.characters.size()); }

    void styleChanged() {
        SpanStyle style;
        style.bold = bold > 0;
        style.italic = italic > 0;
        style.struck = struck > 0;
        style.raised = raised > 0;
        style.color = colors.empty() ? std::optional<Color32>() : colors.back();
        style.sizeFactor = sizes.empty() ? 1 : sizes.back().factor;
        style.fixedSize = sizes.empty() ? 0 : sizes.back().fixed;
        style.font = fonts.empty() ? 0 : fonts.back();
        if (style == result.spans.back().style) return;
        // A span that would stay empty is overwritten: a b tag and an i tag at the very beginning
        // leave one span at 0, both bold and italic.
        if (result.spans.back().begin != here()) result.spans.push_back({here(), {}});
        result.spans.back().style = style;
    }

    // False when it is no known tag with a sound value.
    bool takeTag(std::string_view tag) {
        const bool closes = tag.starts_with('/');
        if (closes) tag.remove_prefix(1);
        const std::string_view name = tag.substr(0, tag.find_first_of("= "));
        std::string_view value = tag.substr(name.size());
        if (value.starts_with('=')) value.remove_prefix(1);
        const std::string known = lowered(name);
        // A refused tag must leave the state as it was, since it is shown as text; so values are
        // checked before anything is pushed.
        if (closes ? !value.empty() || !end(known) : !begin(known, value)) return false;
        styleChanged();
        return true;
    }

    bool begin(const std::string& name, std::string_view value) {
        if (int* depth = switchOf(name)) return value.empty() && ++*depth;
        if (name == "br" && value.empty()) return add('\n'), true;
        if (name == "lt" && value.empty()) return add('<'), true;
        if (name.starts_with('#') && value.empty()) return beginColor(name);
        if (name == "color") return beginColor(unquoted(value));
        if (name == "size") return beginSize(value);
        if (name == "pos") return jump(value);
        if (name == "font") return beginFont(unquoted(value));
        if (name == "sprite") return addPicture(value);
        if (name == "icon") return addIcon(unquoted(value));
        return false;
    }

    bool end(const std::string& name) {
        // An end without a beginning is accepted too, and so disappears from the text.
        const auto drop = [](auto& stack) {
            if (!stack.empty()) stack.pop_back();
            return true;
        };
        // Not below 0, or a stray end tag would swallow the next beginning.
        if (int* depth = switchOf(name)) return *depth = std::max(*depth - 1, 0), true;
        if (name == "color" || name.starts_with('#')) return drop(colors);
        if (name == "size") return drop(sizes);
        if (name == "font") return drop(fonts);
        return name == "pos" || name == "sprite";
    }

    int* switchOf(const std::string& name) {
        if (name == "b") return &bold;
        if (name == "i") return &italic;
        if (name == "s") return &struck;
        return name == "sup" ? &raised : nullptr;
    }

    bool beginColor(std::string_view value) {
        const std::optional<Color> color = parseColor(value);
        if (color) colors.push_back(toColor32(*color));
        return color.has_value();
    }

    bool beginSize(std::string_view value) {
        const std::optional<Length> length = readLength(value);
        if (!length) return false;
        if (length->isPercent) {
            // Sizes don't multiply: 50% inside 50% is still half the text's size, as only the
            // innermost counts.
            sizes.push_back({std::clamp(length->value / 100, 0.f, 100.f), 0});
        } else {
            // 0 stands for no fixed size, so the least is 0.01.
            sizes.push_back({1, std::clamp(length->value, 0.01f, largestSize)});
        }
        return true;
    }

    bool jump(std::string_view value) {
        const std::optional<Length> length = readLength(value);
        if (!length) return false;
        const float offset = length->isPercent ? length->value / 100 : length->value;
        result.jumps.push_back({here(), std::clamp(offset, -largestSize, largestSize), length->isPercent});
        return true;
    }

    bool beginFont(std::string_view name) {
        auto known = std::find(result.fonts.begin(), result.fonts.end(), name);
        // A handful of fonts is plenty; further ones would make the search slow, so they are the text's own.
        if (known == result.fonts.end() && result.fonts.size() < 16) known = result.fonts.emplace(known, name);
        // A font beyond the limit is pushed as 0 all the same, so that its end tag takes off its
        // own entry and not an outer one.
        fonts.push_back(known == result.fonts.end() ? 0 : static_cast<std::int32_t>(known - result.fonts.begin()) + 1);
        return true;
    }

    bool addIcon(std::string_view name) {
        const char32_t code = Fonts::shared().iconCode(std::string(name));
        if (!code) return false;
        // The font is open for this one character. styleChanged must come before add, so that the
        // span begins at the icon; takeTag calls it again afterwards and ends the span.
        beginFont(Fonts::iconFamily);
        styleChanged();
        add(code);
        fonts.pop_back();
        return true;
    }

    // <sprite=5>, <sprite name="coins">, <sprite index=5>
    bool addPicture(std::string_view value) {
        while (value.starts_with(' ')) value.remove_prefix(1);
        const std::size_t equals = value.find('=');
        if (equals != std::string_view::npos) {
            const std::string key = lowered(value.substr(0, equals));
            if (key != "name" && key != "index") return false;
            value.remove_prefix(equals + 1);
        }
        // The position is taken before U+FFFC is added, so it points at that character.
        result.pictures.push_back({here(), std::string(unquoted(value))});
        result.characters += U'\uFFFC';
        return true;
    }

    struct Size {
        float factor = 1, fixed = 0;
    };

    std::string_view text;
    MarkedText result;
    char32_t previous = 0;
    int bold = 0, italic = 0, struck = 0, raised = 0;
    std::vector<Color32> colors;
    std::vector<Size> sizes;
    std::vector<std::int32_t> fonts;
};

}  // namespace

MarkedText parseMarkup(std::string_view text) { return Parser(text).parse(true); }
MarkedText withoutMarkup(std::string_view text) { return Parser(text).parse(false); }

// No byte of a longer UTF-8 character equals the opening bracket, so going by bytes is enough. The
// closing one needs no care, as it means nothing by itself.
std::string escapeMarkup(std::string_view text) {
    std::string result;
    for (const char c : text) c == '<' ? result += "<lt>" : result += c;
    return result;
}
