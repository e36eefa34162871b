#include "game/core/text/StringExtensions.h"

#include "engine/data/Culture.h"
#include "engine/data/Utf.h"

std::string_view firstCharacter(std::string_view text) {
    std::string_view rest = text;
    if (!rest.empty()) takeCharacter(rest);
    return text.substr(0, text.size() - rest.size());
}

std::string ToUpperCaseFirstChar(std::string_view text) {
    const std::string_view first = firstCharacter(text);
    return Culture::current().toUpper(first) + std::string(text.substr(first.size()));
}
