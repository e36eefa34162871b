// Text as code points, whatever the bytes are: broken UTF-8 becomes U+FFFD.
#pragma once
#include <string>
#include <string_view>

// Reads one code point at `at` and moves past it. Never reads beyond the end.
char32_t nextCodePoint(std::string_view utf8, std::size_t& at);

std::string toUtf8(std::u32string_view codePoints);
