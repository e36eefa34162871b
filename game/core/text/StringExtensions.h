// The beginnings of texts.
#pragma once
#include <string>
#include <string_view>

std::string_view firstCharacter(std::string_view text);
std::string ToUpperCaseFirstChar(std::string_view text);
// The name of a thing as it stands inside a sentence: "Monedas", but "Faltan monedas". English and German keep the
// capital.
std::string insideSentence(std::string_view name);
