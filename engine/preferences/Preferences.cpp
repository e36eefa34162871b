/*
 * Keeps values of three kinds by key in memory and carries them to and from a JSON file. `open`
 * fills the map, the getters and setters work on the map alone, and `save` writes the whole of it
 * when something was marked as changed. The file has a separate map for each kind, so a value
 * comes back as the kind it was; a bare JSON number wouldn't tell an integer 1 from a float 1.
 */
#include "engine/preferences/Preferences.h"

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/data/Files.h"
#include "engine/types/Json.h"

namespace {

// The file. A key has one kind only.
struct Saved {
    static void describe(TypeDescription<Saved>& type) {
        type.field("texts", &Saved::texts).field("integers", &Saved::integers).field("numbers", &Saved::numbers);
    }
    std::map<std::string, std::string> texts;
    std::map<std::string, int> integers;
    std::map<std::string, float> numbers;
};

// A full disk keeps nobody from playing.
bool writeOrLog(const std::string& path, const std::string& text) try {
    writeFile(path, text);
    return true;
} catch (const Exception& failure) {
    logError(failure.message());
    return false;
}

}  // namespace

Preferences& preferences() {
    static PerRun<Preferences> all;
    return *all;
}

// Drops all that was held before, unsaved changes too. With an empty folder `file` stays empty as
// well, which makes `save` do nothing.
void Preferences::open(const std::string& folder) {
    *this = {};
    if (folder.empty()) return;
    file = folder + "/preferences.json";
    const std::optional<std::string> text = readFileIfPresent(file);
    if (!text) return;
    try {
        const auto saved = fromJson<Saved>(*text, JsonSettings::standard, file);
        // `insert` doesn't overwrite, so if a file has a key under two kinds, the text wins over
        // the integer and the integer over the number.
        values.insert(saved.texts.begin(), saved.texts.end());
        values.insert(saved.integers.begin(), saved.integers.end());
        values.insert(saved.numbers.begin(), saved.numbers.end());
    } catch (const Exception& broken) {
        // The parsing failed before the first insert, so the map is still empty. The old text is
        // set aside at once because the next `save` writes over the file.
        logError("The preferences start anew, the old file is kept as preferences.broken: " + broken.message());
        writeOrLog(folder + "/preferences.broken", *text);
    }
}

template<class V>
V Preferences::get(std::string_view key, V fallback) const {
    const auto found = values.find(key);
    // `get_if` gives null for another kind and doesn't convert: a key set to the integer 3 gives
    // `getFloat` its fallback, not 3.
    const V* const value = found == values.end() ? nullptr : std::get_if<V>(&found->second);
    return value ? *value : fallback;
}

std::string Preferences::getString(std::string_view key, std::string_view fallback) const {
    return get(key, std::string(fallback));
}
int Preferences::getInt(std::string_view key, int fallback) const { return get(key, fallback); }
float Preferences::getFloat(std::string_view key, float fallback) const { return get(key, fallback); }

// The new value replaces the old one whatever its kind, so a key never ends up in two of the saved
// maps. Setting an equal value marks a change too.
void Preferences::set(std::string_view key, Value value) {
    values[std::string(key)] = std::move(value);
    isChanged = true;
}
void Preferences::setString(std::string_view key, std::string value) { set(key, std::move(value)); }
void Preferences::setInt(std::string_view key, int value) { set(key, value); }
void Preferences::setFloat(std::string_view key, float value) { set(key, value); }

bool Preferences::has(std::string_view key) const { return values.contains(key); }

void Preferences::deleteKey(std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    isChanged = true;
}

void Preferences::deleteKeysThatBeginWith(std::string_view prefix) {
    // `|=` keeps the mark of an earlier unsaved change when no key matches here. An empty prefix
    // matches every key.
    isChanged |= std::erase_if(values, [&](const auto& entry) { return entry.first.starts_with(prefix); }) > 0;
}

void Preferences::deleteAll() {
    values.clear();
    isChanged = true;
}

void Preferences::save() {
    if (!isChanged || file.empty()) return;
    Saved saved;
    for (const auto& [key, value] : values) {
        // A variant holds one kind at a time, so just one of these three lines applies to a value.
        if (const auto* text = std::get_if<std::string>(&value)) saved.texts[key] = *text;
        if (const auto* integer = std::get_if<int>(&value)) saved.integers[key] = *integer;
        if (const auto* number = std::get_if<float>(&value)) saved.numbers[key] = *number;
    }
    // After a failed write the mark stays, so the next `save` tries again.
    isChanged = !writeOrLog(file, toJson(saved));
}
