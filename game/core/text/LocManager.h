// The game's texts in the player's language: one table from "section.key" to words. The built-in one is joined from
// content/texts/<language>/<section>.json; a newer one from the server replaces it and is kept on the device.
//
//     label->setText(localized("store.price", {{"amount", localizedNumber(1200)}}));
#pragma once
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"

class Routine;

struct LocFileData {
    OrderedMap<std::string, std::string> locData;
    std::int64_t hashCode = 0;  // its version on the server; 0 for a built-in table
    static void describe(TypeDescription<LocFileData>& type);
};

// Components that read their texts again when the table has changed.
class ILocalization {
public:
    virtual ~ILocalization() = default;
    virtual void localizeText() = 0;
};

class LocManager : public ComponentSingleton<LocManager> {
public:
    using Replacement = std::pair<std::string, std::string>;  // a name without its braces, and its value
    using Replacements = std::vector<Replacement>;
    struct Language {
        std::string_view code, systemLanguage, culture;
    };

    static const std::vector<Language>& supportedLanguages();  // English first
    // English stands in for the texts that the language lacks.
    static OrderedMap<std::string, std::string> builtInTable(std::string_view code);
    static std::string getKey(const std::string& file, const std::string& key) { return file + '.' + key; }

    bool hasTranslation(const std::string& locKey) const { return localizationFile.locData.contains(locKey); }
    bool hasTranslation(const std::string& file, const std::string& key) const {
        return hasTranslation(getKey(file, key));
    }

    // The full key where there is no text. A `{name}` without a value stays as it is.
    std::string translate(const std::string& locKey, const Replacements& replacements = {});
    std::string translate(const std::string& locKey, std::initializer_list<Replacement> replacements) {
        return translate(locKey, Replacements(replacements));
    }
    std::string translate(const std::string& file, const std::string& key, const Replacements& replacements = {}) {
        return translate(getKey(file, key), replacements);
    }
    std::string translate(const std::string& file, const std::string& key, const std::string& name,
                          const std::string& value) {
        return translate(getKey(file, key), Replacements{{name, value}});
    }
    // With the markup and the shared fragments alone: "{coins}" reads as the text "base.coins".
    std::string defaultTranslate(const std::string& locKey);
    std::string defaultTranslate(const std::string& file, const std::string& key) {
        return defaultTranslate(getKey(file, key));
    }

    static std::string localizeNumber(std::int64_t number);
    // A server's text such as {"en": "Hello", "fr": "Salut"} in the current language, else in English; other texts as
    // they are.
    static std::string getStringFromJson(const std::string& text);

    const std::string& currentLanguage() const { return language; }
    std::string_view currentSystemLanguage() const;
    bool isArabic() const { return language == "ar-ae"; }
    void setLanguage(const std::string& code);  // an unsupported one gives the device's

    std::int64_t currentLocState() const { return localizationFile.hashCode; }
    void applyCurrentUpdatedLocData(const LocFileData* updated);  // a whole table, or none

    Event<> onLocalizationUpdated;
    Event<std::string> onMissingKey;

protected:
    void onWake() override;
    virtual void onStartupComplete() {}

private:
    Routine initialize();
    std::string storedTablePath() const;
    std::optional<LocFileData> readStoredTable() const;
    void storeTable() const;
    void tableChanged();

    LocFileData localizationFile;
    Replacements defaultReplacements;
    std::string language, defaultLanguage;
};

// The short forms. Without a manager a text is its key.
std::string localized(const std::string& locKey, const LocManager::Replacements& replacements = {});
inline std::string localizedNumber(std::int64_t number) { return LocManager::localizeNumber(number); }
