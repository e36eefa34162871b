// Labels that know their key. A plain one needs none of them: `text=@section.key`.
#pragma once
#include <optional>

#include "engine/async/Routine.h"
#include "engine/canvas/Text.h"
#include "game/core/text/LocManager.h"

// A text with a key and values for its placeholders. Once translated, it follows the language.
class LocalizedTextField : public Text, public ILocalization {
public:
    static void describe(TypeDescription<LocalizedTextField>& type);
    using Replacements = LocManager::Replacements;

    // With replacements, these take the place of all earlier ones.
    void setLocKey(std::string file, std::string id, std::optional<Replacements> replace = {});
    void setLocKeyWithoutTranslation(std::string file, std::string id, std::optional<Replacements> replace = {});
    void translate();

    void setReplacement(const std::string& name, std::string value);
    void setReplacement(const std::string& name, std::int64_t value) { setReplacement(name, std::to_string(value)); }
    template<class Value>
    void setReplacementAndTranslate(const std::string& name, Value value) {
        setReplacement(name, std::move(value));
        translate();
    }
    void setReplacements(const Replacements& replace);
    void setReplacementsAndTranslate(const Replacements& replace);
    void removeReplacement(const std::string& name);
    void removeReplacements(const std::vector<std::string>& names);
    void clearReplacements() { replacements.clear(); }

    void localizeText() override;

protected:
    void onFirstFrame() override;

private:
    std::string customFile, customKey;  // from the template
    bool immediatelyTranslate = false;
    std::string locKeyFile, locKeyId;
    Replacements replacements;
    std::optional<std::string> translated;
};

// Gives the text, or the input field, on its object the words of a key.
class LocLabel : public Component, public ILocalization {
public:
    static void describe(TypeDescription<LocLabel>& type);

    void setLocKey(std::string newFile, std::string newKey);
    void localizeText() override;

protected:
    void onWake() override { localizeText(); }

private:
    std::string file, key;
    bool allCaps = false;
};

// Shows the tips "loading-screen.tip-0", "tip-1" and so on, each once, in a random order.
class RandomLoadingMessages : public Component {
public:
    static void describe(TypeDescription<RandomLoadingMessages>& type);

    Event<> onRefresh;  // a frame before each tip

    void initialize();
    void cleanup() { stopAllRoutines(); }

private:
    Routine cycle(std::vector<std::string> tips);

    Ref<Text> label;
    std::string section = "loading-screen", keyPrefix = "tip-";
    float nextMessageTime = 1;
};
