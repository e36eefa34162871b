// Shortens the names of players to what fits on a screen. Lengths are in UTF-16 units, as the server counts them.
#pragma once
#include <string>
#include <string_view>

class NameUtil {
public:
    static constexpr int defaultMaxLength = 14;

    // Cuts with "...", but not for a single character, nor right after a point. Line breaks become blanks.
    static std::string trimToLength(std::string_view name, int maxLength = defaultMaxLength);
    // "Ann Marie Lee" becomes "Ann L.", "Ann M.", "A. Marie Lee", "Marie Lee", "Ann". One word stays as it is.
    static std::string toAbbrLastNameFormat(std::string_view fullName, int maxLength = defaultMaxLength);
    static std::string toAbbrSecondNameFormat(std::string_view fullName, int maxLength = defaultMaxLength);
    static std::string toAbbrFirstNameFormat(std::string_view fullName, int maxLength = defaultMaxLength);
    static std::string toLastNameOnlyFormat(std::string_view fullName, int maxLength = defaultMaxLength);
    static std::string toFirstNameOnlyFormat(std::string_view fullName, int maxLength = defaultMaxLength);
};
