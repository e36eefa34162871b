// Texts are UTF-8. The server and the screens count and cut them in UTF-16 units, as these do.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Takes the first character off the text; U+FFFD for bytes that are none. The text may not be empty.
char32_t takeCharacter(std::string_view& text);
void appendCharacter(std::string& text, char32_t character);

size_t utf16Length(std::string_view text);
// At most so many units from the start, or `count` units from unit `first` on. A character that would be cut in two is
// left out.
std::string_view utf16Prefix(std::string_view text, size_t count);
std::string_view utf16Part(std::string_view text, size_t first, size_t count = std::string_view::npos);

std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);
std::string toUtf8(std::u32string_view characters);
// The same text with U+FFFD for whatever isn't UTF-8.
std::string cleanUtf8(std::string_view text);
// A to Z count as a to z, other letters only as themselves.
bool equalWithoutCase(std::string_view a, std::string_view b);
