/*
 * Cuts off a text's first character, whole even when UTF-8 gives it several bytes, so that its
 * case can be changed by the current culture's rules while the rest stays as it is.
 */
#include "game/core/text/StringExtensions.h"

#include "engine/data/Culture.h"
#include "engine/data/Utf.h"

std::string_view firstCharacter(std::string_view text) {
    std::string_view rest = text;
    if (!rest.empty()) takeCharacter(rest);
    // The result points into the given text, so it must not outlive it; an empty text gives an
    // empty view.
    return text.substr(0, text.size() - rest.size());
}

std::string ToUpperCaseFirstChar(std::string_view text) {
    const std::string_view first = firstCharacter(text);
    return Culture::current().toUpper(first) + std::string(text.substr(first.size()));
}

std::string insideSentence(std::string_view name) {
    const std::string language = Culture::current().tag().substr(0, 2);
    if (language == "en" || language == "de") return std::string(name);
    const std::string_view first = firstCharacter(name);
    return Culture::current().toLower(first) + std::string(name.substr(first.size()));
}
