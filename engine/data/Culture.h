// How a language and region write numbers and dates, order texts and change letter case.
#pragma once
#include <memory>
#include <string>
#include <string_view>

struct LocalDate;

class Culture {
public:
    // Cultures stay for the whole run; all of this works on any thread.
    static const Culture& invariant();  // 1,234.5 whatever the player's language: for logs, files and the server
    static const Culture& device();
    static const Culture& current();  // the game's language; the device's until the game has chosen one
    static void setCurrent(const Culture& culture);
    // By a tag such as "pt-BR"; an unknown one gives the nearest that there is.
    static const Culture& find(std::string_view tag);

    const std::string& tag() const { return name; }  // empty for the invariant one

    struct Numbers {
        std::string decimalPoint = ".", groupSeparator = ",", minus = "-";
        std::string percentPrefix, percentSuffix = " %";
        int lastGroup = 3, otherGroups = 3;  // digits; India writes 12,34,567
    };
    const Numbers& numbers() const { return numberForms; }

    std::string shortDate(const LocalDate& date) const;  // 3/5/2024, 05/03/2024, 2024/3/5

    std::string toUpper(std::string_view text) const;
    std::string toLower(std::string_view text) const;
    // Below, at or above 0, in the order of the language's dictionary.
    int compare(std::string_view a, std::string_view b) const;

    explicit Culture(std::string_view tag);
    ~Culture();

private:
    struct Tools;
    std::string name;
    Numbers numberForms;
    std::unique_ptr<Tools> tools;
};

// By the invariant culture: for names and keys.
std::string toUpper(std::string_view text);
std::string toLower(std::string_view text);
bool equalIgnoringCase(std::string_view a, std::string_view b);
