/*
 * Chooses the player's language, holds the table of its texts and turns keys into finished words.
 * Setting a language picks the stored table from the server or else the built-in one, and an
 * update from the server replaces either; both then go through tableChanged, which rebuilds the
 * replacements before readers ask again. A lookup takes the raw text, applies markup and shared
 * fragments, and fills in the caller's values last. Before the manager wakes, templates get their
 * words from a separate built-in table.
 */
#include "game/core/text/LocManager.h"

#include "engine/app/Application.h"
#include "engine/async/Routine.h"
#include "engine/base/Log.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/data/NumberText.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/FirstTexts.h"

namespace {

using Table = OrderedMap<std::string, std::string>;

constexpr std::string_view languagePreference = "user.language", fragmentPrefix = "base.";

// Translators write a little HTML.
const LocManager::Replacements markupReplacements = {
    {"<span>", ""},  {"</span>", ""}, {"<p>", ""},     {"</p>", "\n"},  {"<br />", "\n"},
    {"<br/>", "\n"}, {"<br>", "\n"},  {"</br>", "\n"}, {"<em>", "<b>"}, {"</em>", "</b>"}};

// The member says which part of a Language is compared. The pointer stays valid, as it leads into
// a static list that doesn't change.
const LocManager::Language* findLanguage(std::string_view value, std::string_view LocManager::Language::* member) {
    const auto& all = LocManager::supportedLanguages();
    const auto found = std::ranges::find(all, value, member);
    return found == all.end() ? nullptr : &*found;
}

// English, if the game doesn't speak the device's.
std::string_view deviceLanguage() {
    // Drops the region: "pt-BR" and "pt_BR" both give "pt", which is found as the language with
    // the code "br". Without a separator the whole tag is compared.
    const std::string& tag = application().facts.language;
    const LocManager::Language* const known =
        findLanguage(std::string_view(tag).substr(0, tag.find_first_of("-_")), &LocManager::Language::systemLanguage);
    return (known ? *known : LocManager::supportedLanguages().front()).code;
}

// The rest of the path after the folder is the section: "texts/en/store" with the key "price"
// gives "store.price".
void addSections(Table& table, std::string_view code) {
    const std::string folder = "texts/" + std::string(code) + '/';
    for (const std::string& path : resources().list<TextFile>()) {
        if (!path.starts_with(folder)) continue;
        const std::string section = path.substr(folder.size());
        const auto file = resources().load<TextFile>(path);
        for (const auto& [key, text] : fromJson<Table>(file->text, JsonSettings::standard, path + ".json"))
            table.set(LocManager::getKey(section, key), text);
    }
}

// The search goes on behind each inserted value, so a value that holds its own pattern isn't
// replaced again. An empty pattern would match without end; the markup has none, and fragments
// bring their braces.
void replaceEvery(std::string& text, const std::string& pattern, const std::string& value) {
    for (std::size_t at = 0; (at = text.find(pattern, at)) != text.npos; at += value.size())
        text.replace(at, pattern.size(), value);
}

// In one pass: what a value holds is never taken for a placeholder, and values may be the words of other players.
std::string fillPlaceholders(std::string text, const LocManager::Replacements& replacements) {
    for (std::size_t at = 0; (at = text.find('{', at)) != text.npos;) {
        const std::size_t end = text.find('}', at);
        if (end == text.npos) break;
        const auto found =
            std::ranges::find(replacements, text.substr(at + 1, end - at - 1), &LocManager::Replacement::first);
        if (found == replacements.end()) {
            // Steps over this one brace, not to the closing one, so that a placeholder further in
            // is still found: "{ {name}" with "Ann" for "name" becomes "{ Ann".
            ++at;
        } else {
            text.replace(at, end + 1 - at, found->second);
            at += found->second.size();
        }
    }
    return text;
}

}  // namespace

void LocFileData::describe(TypeDescription<LocFileData>& type) {
    type.field("locData", &LocFileData::locData).field("hashCode", &LocFileData::hashCode);
}

// ---- the language and its table ----

const std::vector<LocManager::Language>& LocManager::supportedLanguages() {
    // The code names the folder of the built-in texts, the stored file and the preference; the
    // system language is matched against the device's tag, and the culture sets the formats. They
    // differ for "br", so they can't stand in for each other.
    static const std::vector<Language> all = {{"en", "en", "en"}, {"fr", "fr", "fr"}, {"it", "it", "it"},
                                              {"de", "de", "de"}, {"es", "es", "es"}, {"br", "pt", "pt-BR"}};
    return all;
}

Table LocManager::builtInTable(std::string_view code) {
    Table table;
    // English goes in first and the other language over it, so keys that only English has keep
    // their words.
    addSections(table, "en");
    if (code != "en") addSections(table, code);
    return table;
}

void lendBuiltInTexts() {
    const std::string code = preferences().getString(languagePreference, std::string(deviceLanguage()));
    // The function owns its table, since the local one ends with this call. onWake sets another
    // function that asks the manager.
    setTemplateTexts([table = LocManager::builtInTable(code)](std::string_view key) -> std::optional<std::string> {
        const std::string* const text = table.find(std::string(key));
        return text ? std::optional(*text) : std::nullopt;
    });
    Text::translateAll();
}

// The table is there from the start, so that the splash screen has words too.
void LocManager::onWake() {
    ComponentSingleton::onWake();
    // Captures no manager but looks for the instance at each call, so it can outlast this one.
    // Asking hasTranslation first gives a template none for an unknown key, without raising
    // onMissingKey.
    setTemplateTexts([](std::string_view key) -> std::optional<std::string> {
        if (instanceInvalid()) return std::string(key);  // during a reload
        if (!instance()->hasTranslation(std::string(key))) return std::nullopt;
        return instance()->defaultTranslate(std::string(key));
    });
    // Must be known before setLanguage runs, which falls back on it for an unsupported code.
    defaultLanguage = deviceLanguage();
    setLanguage(preferences().getString(languagePreference, defaultLanguage));

    if (auto* const initializers = StartupInitializerManager::instance())
        initializers->addInitializer<ServiceLocator>(*this, &LocManager::initialize);
}

Routine LocManager::initialize() {
    onStartupComplete();
    co_return;
}

void LocManager::setLanguage(const std::string& code) {
    logInfo("LocManager: Set Language '" + code + "'");
    const Language* chosen = findLanguage(code, &Language::code);
    if (!chosen) {
        logError("Language " + code + " is not supported, setting to default " + defaultLanguage);
        // This search succeeds, because deviceLanguage gives only codes from the list.
        chosen = findLanguage(defaultLanguage, &Language::code);
    }
    // Set before the table is looked for: the path of the stored file is built from it. The
    // preference below gets this code too, not an unsupported one that was asked for.
    language = chosen->code;
    Culture::setCurrent(Culture::find(chosen->culture));
    std::optional<LocFileData> stored = readStoredTable();
    // A built-in table keeps the hash code 0, so an update with another hash code replaces it.
    localizationFile = stored ? std::move(*stored) : LocFileData{builtInTable(language)};
    preferences().setString(languagePreference, language);
    tableChanged();
}

std::string_view LocManager::currentSystemLanguage() const {
    // Counts on setLanguage having run, which leaves only codes from the list in this field.
    return findLanguage(language, &Language::code)->systemLanguage;
}

void LocManager::applyCurrentUpdatedLocData(const LocFileData* updated) {
    // With none, the table stays and readers are still told to read again. With the hash code that
    // is already in use, nothing happens at all.
    if (updated) {
        if (updated->hashCode == localizationFile.hashCode) return;
        localizationFile = *updated;
        // The file is named after the current language, so the update has to be in that language.
        storeTable();
    }
    tableChanged();
}

std::string LocManager::storedTablePath() const {
    return application().settings.dataFolder + "/Localization/" + language + ".lang";
}

// Only the server's tables count: a stored copy of a built-in one would hide the texts of a newer client.
std::optional<LocFileData> LocManager::readStoredTable() const {
    // A damaged file counts as none after a warning, and setLanguage goes on with the built-in
    // table.
    try {
        const std::optional<std::string> text = readFileIfPresent(storedTablePath());
        if (!text) return std::nullopt;
        LocFileData stored = fromJson<LocFileData>(*text);
        if (stored.hashCode != 0 && !stored.locData.empty()) return stored;
    } catch (const Exception& damage) {
        logWarning("The stored texts can't be read: " + damage.message());
    }
    return std::nullopt;
}

// A failure is only logged: the table in memory serves on, but the next setLanguage won't find it
// on the device.
void LocManager::storeTable() const {
    try {
        writeFile(storedTablePath(), toJson(localizationFile));
    } catch (const std::exception& failure) {
        logWarning(std::string("The texts can't be stored: ") + failure.what());
    }
}

void LocManager::tableChanged() {
    // Comes before the readers are told, as they translate at once. It starts afresh so that
    // fragments of the former table don't linger. These patterns carry their braces, unlike the
    // names that callers pass, because replaceEvery looks for plain text.
    defaultReplacements = markupReplacements;
    for (const auto& [key, text] : localizationFile.locData)
        if (key.starts_with(fragmentPrefix))
            defaultReplacements.emplace_back('{' + key.substr(fragmentPrefix.size()) + '}', text);

    Text::translateAll();
    onLocalizationUpdated.raise();
    for (ILocalization* const reader : findAll<ILocalization>(true)) reader->localizeText();
}

// ---- texts ----

std::string LocManager::defaultTranslate(const std::string& locKey) {
    const std::string* const found = localizationFile.locData.find(locKey);
    if (!found) {
        onMissingKey.raise(locKey);
        return locKey;
    }
    std::string text = *found;
    // Every pattern begins with one of these two characters, so texts without them skip the whole
    // list.
    if (text.find_first_of("<{") != text.npos)
        for (const auto& [pattern, value] : defaultReplacements) replaceEvery(text, pattern, value);
    return text;
}

std::string LocManager::translate(const std::string& locKey, const Replacements& replacements) {
    // The caller's values go in last, so "{coins}" or "<p>" inside a value stays as it was
    // written. It also means that a fragment wins over a caller's name spelled alike.
    return fillPlaceholders(defaultTranslate(locKey), replacements);
}

std::string LocManager::localizeNumber(std::int64_t number) { return formatNumber(number, "N0"); }

std::string LocManager::getStringFromJson(const std::string& text) {
    const std::size_t first = text.find_first_not_of(" \t\r\n");
    // Plain words leave here without being parsed. If the parse fails, or neither language is in
    // the object, the whole text is returned as it came.
    if (first == text.npos || text[first] != '{') return text;
    try {
        const Table byLanguage = fromJson<Table>(text);
        for (const std::string& code : {instanceValid() ? instance()->language : "en", std::string("en")})
            if (const std::string* const found = byLanguage.find(code)) return *found;
    } catch (const Exception&) {  // words that only begin with a brace
    }
    return text;
}

std::string localized(const std::string& locKey, const LocManager::Replacements& replacements) {
    return LocManager::instanceValid() ? LocManager::instance()->translate(locKey, replacements) : locKey;
}
