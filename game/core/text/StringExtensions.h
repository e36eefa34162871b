// The beginnings of texts.
#pragma once
#include <string>
#include <string_view>

std::string_view firstCharacter(std::string_view text);
std::string ToUpperCaseFirstChar(std::string_view text);
