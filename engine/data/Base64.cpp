#include "engine/data/Base64.h"

#include "engine/base/Exception.h"

namespace {

constexpr std::string_view standard = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view forAddresses = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

std::string encode(ByteView data, std::string_view letters, bool isPadded) {
    std::string text;
    text.reserve((data.size() + 2) / 3 * 4);
    uint32_t bits = 0;
    int count = 0;
    for (const uint8_t byte : data) {
        bits = bits << 8 | byte;
        for (count += 8; count >= 6; count -= 6) text += letters[bits >> (count - 6) & 63];
    }
    if (count > 0) text += letters[bits << (6 - count) & 63];
    while (isPadded && text.size() % 4 != 0) text += '=';
    return text;
}

Bytes decode(std::string_view text, std::string_view letters, bool isPadded) {
    Bytes data;
    data.reserve(text.size() / 4 * 3);
    uint32_t bits = 0;
    size_t signs = 0, ends = 0;
    for (const char c : text) {
        if (c == ' ' || c == '\n' || c == '\r' || c == '\t') continue;
        if (c == '=') {
            ++ends;
            continue;
        }
        const size_t value = letters.find(c);
        if (value == std::string_view::npos || ends > 0) throw Exception("Not a Base64 text");
        bits = bits << 6 | static_cast<uint32_t>(value);
        if (++signs % 4 != 1) data.push_back(static_cast<uint8_t>(bits >> (6 - (signs - 1) % 4 * 2)));
    }
    const size_t missing = (4 - signs % 4) % 4;
    if (missing == 3 || (ends != missing && (isPadded || ends > 0))) throw Exception("A Base64 text is cut short");
    return data;
}

}  // namespace

std::string base64(ByteView data) { return encode(data, standard, true); }
Bytes fromBase64(std::string_view text) { return decode(text, standard, true); }
std::string base64Url(ByteView data) { return encode(data, forAddresses, false); }
Bytes fromBase64Url(std::string_view text) { return decode(text, forAddresses, false); }
