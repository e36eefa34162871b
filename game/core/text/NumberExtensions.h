// Numbers as the player reads them, and as files and servers do.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// 1,234   12.3K   1.99M: cut, never rounded up. `format` is for numbers below 1000.
std::string toBigRounded(int64_t num, std::string_view format = "N0");
std::string toBigRoundedF(float num, std::string_view format);

std::string toOrdinal(int num, std::string_view format = "N0");        // 21st, 21., 21e; 0 and less without it
std::string toOrdinalSuffix(int num, std::string_view format = "N0");  // st; the number itself for 0 and less

// "one hundred and fifteen"; with a blank at the end after a last hundred, thousand or million.
std::string NumberToWords(int number);

// The same for every player: 1234.5.
std::string toCulturalInvariantString(float num);
std::string toCulturalInvariantString(double num);
// The double that is written like the float: 0.1 and not 0.10000000149.
double toCulturalInvariantDouble(float value);
float parseWithCulturalInvariance(std::string_view text);  // throws for what is no number

constexpr bool bitIsBitSet(int field, int flag) { return (field & flag) > 0; }
constexpr int bitSet(int field, int flag) { return field | flag; }
constexpr int bitClear(int field, int flag) { return field & ~flag; }
