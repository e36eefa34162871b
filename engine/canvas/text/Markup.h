// Texts with tags: <b> <i> <s> <sup> <br> <color=red> <#ff8800> <size=80%> <pos=90%> <font="Noto Serif"> <sprite=5>
// <sprite name="coins"> <icon=lock>, and </...> to end them. What is no known tag is shown as it stands; no text ever
// fails.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

// How a stretch of characters differs from the rest of its text.
struct SpanStyle {
    static constexpr float raisedSize = 0.6f;  // of raised characters, as a share of the others'

    bool bold = false, italic = false, struck = false, raised = false;
    std::optional<Color32> color = {};
    float sizeFactor = 1;   // of the text's own size
    float fixedSize = 0;    // instead of it, unless 0
    std::int32_t font = 0;  // 0 is the text's own, n the name at n - 1 of `fonts`

    bool operator==(const SpanStyle&) const = default;
    // The size of its characters in a text of this size.
    float size(float textSize) const {
        return (fixedSize > 0 ? fixedSize : sizeFactor * textSize) * (raised ? raisedSize : 1);
    }
};

struct StyleSpan {
    std::uint32_t begin = 0;  // runs to the next span's begin
    SpanStyle style;
};

// A place in the line to which the pen jumps.
struct PenJump {
    std::uint32_t character = 0;
    float offset = 0;  // in units, or as a share of the line's width
    bool isShare = false;
};

struct InlinePicture {
    std::uint32_t character = 0;  // stands there as U+FFFC
    std::string name;             // or its number, in digits
};

struct MarkedText {
    std::u32string characters;     // what is left without the tags
    std::vector<StyleSpan> spans;  // the first begins at 0
    std::vector<std::string> fonts;
    std::vector<PenJump> jumps;
    std::vector<InlinePicture> pictures;
};

MarkedText parseMarkup(std::string_view text);
MarkedText withoutMarkup(std::string_view text);

// The text as markup that shows exactly these characters: for words of other players inside a sentence.
std::string escapeMarkup(std::string_view text);
