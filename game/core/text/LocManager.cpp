#include "game/core/text/LocManager.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"

void LocManager::onWake() {
    ComponentSingleton::onWake();
    setTemplateTexts([](std::string_view key) -> std::optional<std::string> {
        const std::size_t dot = key.find('.');
        if (!instanceValid() || dot == key.npos) return std::nullopt;
        const std::string* const text =
            instance()->find(std::string(key.substr(0, dot)), std::string(key.substr(dot + 1)));
        return text ? std::optional(*text) : std::nullopt;
    });
}

const std::string* LocManager::find(const std::string& section, const std::string& key) {
    auto known = sections.find(section);
    if (known == sections.end()) {
        const auto file = resources().load<TextFile>("texts/en/" + section);
        known = sections
                    .emplace(section, file ? fromJson<Section>(file->text, JsonSettings::standard, section + ".json")
                                           : Section())
                    .first;
    }
    return known->second.find(key);
}

std::string LocManager::translate(const std::string& section, const std::string& key,
                                  const Replacements& replacements) {
    const std::string* const found = find(section, key);
    std::string text = found ? *found : key;
    for (const auto& [name, value] : replacements) {
        const std::string place = '{' + name + '}';
        for (std::size_t at = 0; (at = text.find(place, at)) != text.npos; at += value.size())
            text.replace(at, place.size(), value);
    }
    return text;
}
