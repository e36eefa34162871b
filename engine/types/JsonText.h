// Shared by the JSON reader and writer: which bytes of a text need care.
#pragma once
#include <cstdint>
#include <cstring>

// Eight characters that stand in JSON as they are: no quote, backslash, control character or part of a longer one.
inline bool isPlainText8(const char* text) {
    constexpr std::uint64_t ones = 0x0101010101010101, high = ones * 0x80;
    std::uint64_t all;
    std::memcpy(&all, text, 8);
    const std::uint64_t quote = all ^ (ones * '"'), backslash = all ^ (ones * '\\');
    return ((all | (all - ones * ' ') | (quote - ones) | (backslash - ones)) & high) == 0;
}
inline bool isPlainText(char c) { return static_cast<signed char>(c) >= ' ' && c != '"' && c != '\\'; }

// The length of the UTF-8 character that begins here with a byte above 0x7F; 0 if it is broken.
inline int utf8Length(const char* text, const char* end) {
    const auto byte = [&](int i) { return static_cast<unsigned char>(text[i]); };
    const auto follows = [&](int i) { return (byte(i) & 0xC0) == 0x80; };
    const auto left = end - text;
    const unsigned char first = byte(0);
    if (first >= 0xC2 && first <= 0xDF) return left >= 2 && follows(1) ? 2 : 0;
    if ((first & 0xF0) == 0xE0) {
        if (left < 3 || !follows(1) || !follows(2)) return 0;
        if (first == 0xE0 && byte(1) < 0xA0) return 0;  // longer than needed
        if (first == 0xED && byte(1) > 0x9F) return 0;  // half of a pair
        return 3;
    }
    if (first >= 0xF0 && first <= 0xF4) {
        if (left < 4 || !follows(1) || !follows(2) || !follows(3)) return 0;
        if ((first == 0xF0 && byte(1) < 0x90) || (first == 0xF4 && byte(1) > 0x8F)) return 0;
        return 4;
    }
    return 0;
}
