/*
 * Builds the short forms of a name. Each form splits the name at blanks, joins the pieces it needs
 * and goes through trimToLength last, so the limit covers initials and points too.
 */
#include "game/core/text/NameUtil.h"

#include <algorithm>

#include "engine/data/Utf.h"
#include "game/core/text/StringExtensions.h"

namespace {

// Splits at the first blank only; without one, the second part is empty. Both views point into the
// text given, which must outlive them.
struct Name {
    explicit Name(std::string_view full) {
        const size_t blank = full.find(' ');
        first = full.substr(0, blank);
        if (blank != std::string_view::npos) others = full.substr(blank + 1);
    }
    std::string_view first, others;
};

std::string withInitial(std::string_view name, std::string_view word) {
    const std::string initial(firstCharacter(word));
    return std::string(name) + (initial.empty() ? "" : " " + initial + ".");
}

}  // namespace

std::string NameUtil::trimToLength(std::string_view wholeName, int maxLength) {
    std::string name(wholeName);
    // Compared as unsigned, the bytes of longer UTF-8 characters lie above the blank and stay
    // whole.
    std::ranges::replace_if(name, [](unsigned char letter) { return letter < ' '; }, ' ');
    // A limit of 0 or less means none. With 14, a name of 15 units stays, and one of 16 becomes 14
    // and the dots.
    if (maxLength <= 0 || utf16Length(name) <= static_cast<size_t>(maxLength) + 1) return name;
    const std::string start(utf16Prefix(name, maxLength));
    return start.ends_with('.') ? name : start + "...";
}

std::string NameUtil::toAbbrLastNameFormat(std::string_view fullName, int maxLength) {
    const Name name(fullName);
    // Without a blank, npos + 1 wraps to 0, so a single other word is taken whole.
    return trimToLength(withInitial(name.first, name.others.substr(name.others.rfind(' ') + 1)), maxLength);
}

std::string NameUtil::toAbbrSecondNameFormat(std::string_view fullName, int maxLength) {
    const Name name(fullName);
    return trimToLength(withInitial(name.first, Name(name.others).first), maxLength);
}

std::string NameUtil::toAbbrFirstNameFormat(std::string_view fullName, int maxLength) {
    const Name name(fullName);
    if (name.first.empty() || name.others.empty()) return trimToLength(fullName, maxLength);
    return trimToLength(std::string(firstCharacter(name.first)) + ". " + std::string(name.others), maxLength);
}

std::string NameUtil::toLastNameOnlyFormat(std::string_view fullName, int maxLength) {
    const Name name(fullName);
    return trimToLength(name.others.empty() ? name.first : name.others, maxLength);
}

std::string NameUtil::toFirstNameOnlyFormat(std::string_view fullName, int maxLength) {
    return trimToLength(Name(fullName).first, maxLength);
}
