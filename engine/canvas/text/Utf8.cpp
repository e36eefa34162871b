#include "engine/canvas/text/Utf8.h"

static constexpr char32_t replacement = 0xFFFD;

char32_t nextCodePoint(std::string_view utf8, std::size_t& at) {
    const unsigned char first = utf8[at++];
    if (first < 0x80) return first;
    const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4) return replacement;
    char32_t result = first & (0x3F >> following);
    const std::size_t start = at;
    for (int i = 0; i < following; ++i) {
        if (at >= utf8.size() || (utf8[at] & 0xC0) != 0x80) return replacement;  // goes on with the byte that broke it
        result = result << 6 | (utf8[at++] & 0x3F);
    }
    static constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    const bool surrogate = result >= 0xD800 && result < 0xE000;
    if (result >= smallest[following] && result <= 0x10FFFF && !surrogate) return result;
    at = start;
    return replacement;
}

std::string toUtf8(std::u32string_view codePoints) {
    std::string result;
    result.reserve(codePoints.size());
    for (const char32_t c : codePoints) {
        if (c < 0x80) {
            result += static_cast<char>(c);
            continue;
        }
        const int following = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        static constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
        result += static_cast<char>(lead[following] | c >> (6 * following));
        for (int i = following - 1; i >= 0; --i) result += static_cast<char>(0x80 | (c >> (6 * i) & 0x3F));
    }
    return result;
}
