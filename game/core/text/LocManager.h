// The game's texts in the player's language. They stand in content/texts/, one file a section.
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"

class LocManager : public ComponentSingleton<LocManager> {
public:
    using Replacements = std::vector<std::pair<std::string, std::string>>;

    // The key itself where there is no text. `{name}` in a text is replaced by the value of that name.
    std::string translate(const std::string& section, const std::string& key, const Replacements& replacements = {});
    std::string translate(const std::string& section, const std::string& key, const std::string& name,
                          const std::string& value) {
        return translate(section, key, {{name, value}});
    }
    const std::string* find(const std::string& section, const std::string& key);  // null where there is none

protected:
    void onWake() override;

private:
    using Section = OrderedMap<std::string, std::string>;
    std::unordered_map<std::string, Section> sections;
};
