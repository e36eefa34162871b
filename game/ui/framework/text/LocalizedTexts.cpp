/*
 * Puts translated words into texts and input fields. A key and its replacement values are stored
 * first, and a translate step then looks the words up through LocManager and writes them.
 * LocalizedTextField remembers the last words it wrote, so that a language change can tell them
 * from text that somebody else has set. RandomLoadingMessages gathers its numbered tips once, then
 * hands them to a routine that shows them one by one.
 */
#include "game/ui/framework/text/LocalizedTexts.h"

#include "engine/base/Random.h"
#include "engine/canvas/InputField.h"
#include "engine/data/Culture.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/ToolkitUtil.h"

void LocalizedTextField::describe(TypeDescription<LocalizedTextField>& type) {
    type.name("LocalizedTextField")
        .base<Text>()
        .field("customFile", &LocalizedTextField::customFile)
        .field("customKey", &LocalizedTextField::customKey)
        .field("immediatelyTranslate", &LocalizedTextField::immediatelyTranslate)
        .operation("translate", &LocalizedTextField::translate);
}

// A key that code has set by now counts: views are filled in the frame in which they are made.
void LocalizedTextField::onFirstFrame() {
    if (customFile.empty() || customKey.empty() || !locKeyId.empty()) return;
    setLocKeyWithoutTranslation(customFile, customKey);
    // `translated` has a value here if translate() ran before this frame, with the template's key.
    // The text is then renewed even without `immediatelyTranslate`, and picks up replacements
    // added since.
    if (immediatelyTranslate || translated) translate();
}

void LocalizedTextField::setLocKey(std::string file, std::string id, std::optional<Replacements> replace) {
    setLocKeyWithoutTranslation(std::move(file), std::move(id), std::move(replace));
    translate();
}

void LocalizedTextField::setLocKeyWithoutTranslation(std::string file, std::string id,
                                                     std::optional<Replacements> replace) {
    locKeyFile = std::move(file);
    locKeyId = std::move(id);
    // Without a list in the call the earlier values stay and serve the new key; a list that is
    // present but empty clears them.
    if (replace) replacements = std::move(*replace);
}

void LocalizedTextField::translate() {
    // Until the first frame the template's key may not have been taken over yet. The id alone
    // decides, so file and id come from the same pair.
    const bool isOwn = !locKeyId.empty();
    translated =
        localized(LocManager::getKey(isOwn ? locKeyFile : customFile, isOwn ? locKeyId : customKey), replacements);
    setText(*translated);
}

void LocalizedTextField::localizeText() {
    // An empty optional equals no string: a field that was never translated keeps its text, and so
    // does one whose text was overwritten after the last translation.
    if (translated == text()) translate();
}

void LocalizedTextField::setReplacement(const std::string& name, std::string value) {
    removeReplacement(name);
    replacements.emplace_back(name, std::move(value));
}

void LocalizedTextField::setReplacements(const Replacements& replace) {
    // Merges instead of replacing the list: a=1, b=2 with a call for b=3 gives a=1, b=3.
    for (const auto& [name, value] : replace) setReplacement(name, value);
}

void LocalizedTextField::setReplacementsAndTranslate(const Replacements& replace) {
    setReplacements(replace);
    translate();
}

void LocalizedTextField::removeReplacement(const std::string& name) {
    std::erase_if(replacements, [&](const auto& replacement) { return replacement.first == name; });
}

void LocalizedTextField::removeReplacements(const std::vector<std::string>& names) {
    for (const std::string& name : names) removeReplacement(name);
}

void LocLabel::describe(TypeDescription<LocLabel>& type) {
    type.name("LocLabel")
        .base<Component>()
        .field("file", &LocLabel::file)
        .field("key", &LocLabel::key)
        .field("allCaps", &LocLabel::allCaps);
}

void LocLabel::setLocKey(std::string newFile, std::string newKey) {
    file = std::move(newFile);
    key = std::move(newKey);
    localizeText();
}

void LocLabel::localizeText() {
    // onWake comes here too, when no key may be set yet. The object then keeps the words it has.
    if (LocManager::instanceInvalid() || key.empty()) return;
    const std::string words = LocManager::instance()->translate(file, key);
    const std::string shown = allCaps ? Culture::current().toUpper(words) : words;
    if (Text* const label = getComponent<Text>()) label->setText(shown);
    if (InputField* const field = getComponent<InputField>()) field->setText(shown);
}

void RandomLoadingMessages::describe(TypeDescription<RandomLoadingMessages>& type) {
    type.name("RandomLoadingMessages")
        .base<Component>()
        .field("label", &RandomLoadingMessages::label, required)
        .field("section", &RandomLoadingMessages::section)
        .field("keyPrefix", &RandomLoadingMessages::keyPrefix)
        .field("nextMessageTime", &RandomLoadingMessages::nextMessageTime)
        .field("onRefresh", &RandomLoadingMessages::onRefresh)
        .operation("initialize", &RandomLoadingMessages::initialize)
        .operation("cleanup", &RandomLoadingMessages::cleanup);
}

void RandomLoadingMessages::initialize() {
    // Without this a second call would leave two cycles writing to the same label.
    cleanup();
    LocManager* const texts = LocManager::instance();
    std::vector<std::string> tips;
    // The numbers must run from 0 without a gap: with tips 0, 1 and 3 the search ends at 2, and
    // tip 3 is never shown.
    for (int i = 0; texts && texts->hasTranslation(section, keyPrefix + std::to_string(i)); ++i)
        tips.push_back(texts->translate(section, keyPrefix + std::to_string(i)));
    if (!tips.empty()) startRoutine(cycle(std::move(tips)));
}

Routine RandomLoadingMessages::cycle(std::vector<std::string> tips) {
    while (!tips.empty()) {
        const auto tip = tips.begin() + looksRandom().range(0, static_cast<int>(tips.size()));
        onRefresh.raise();
        co_yield nextFrame();
        label->setText(*tip);
        // Erasing makes `tip` invalid, so it comes after the text is set. Across the wait above
        // the iterator holds, because the routine owns its list.
        tips.erase(tip);
        co_yield seconds(nextMessageTime);
    }
}
