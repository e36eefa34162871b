// Whether a text can be an e-mail address: "name" or a quoted text, then a domain of two parts or more in small
// letters.
#pragma once
#include <string_view>

class EmailAddressValidator {
public:
    static bool isValid(std::string_view emailAddress);
};
