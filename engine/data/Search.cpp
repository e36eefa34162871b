/*
 * Looks for one text in another after both have lost their case and accents.
 */
#include "engine/data/Search.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

static icu::UnicodeString withoutCaseAndAccents(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString letters =
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size()))).foldCase();
    // Splits an accented letter into the bare one and its marks, which the loop can then drop.
    letters = icu::Normalizer2::getNFDInstance(error)->normalize(letters, error);
    icu::UnicodeString bare;
    // Steps by whole characters, so that surrogate pairs stay together.
    for (int32_t i = 0; i < letters.length(); i = letters.moveIndex32(i, 1))
        if (const UChar32 letter = letters.char32At(i); u_charType(letter) != U_NON_SPACING_MARK) bare.append(letter);
    return bare;
}

bool containsLoosely(std::string_view text, std::string_view wanted) {
    // A wanted text of accents alone gets empty here and is found everywhere.
    const icu::UnicodeString pattern = withoutCaseAndAccents(wanted);
    return pattern.isEmpty() || withoutCaseAndAccents(text).indexOf(pattern) >= 0;  // which finds nothing empty
}
