/*
 * Compares the texts of every supported language with the English ones. The files of a language
 * are gathered into one table whose keys also name the file, so the same text has the same key in
 * each language. Then both directions are checked: what English has must be there with the same
 * marks, and what English lacks must not.
 */
#include <algorithm>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Resources.h"
#include "engine/types/Json.h"
#include "game/core/text/LocManager.h"
#include "tests/support/HeadlessTest.h"

namespace {

using Texts = OrderedMap<std::string, std::string>;

Texts textsOf(const std::string& language) {
    Texts texts;
    const std::string folder = "texts/" + language + '/';
    for (const std::string& path : resources().list<TextFile>()) {
        // The slash at the end of the folder keeps out a language whose code merely begins with
        // this one.
        if (!path.starts_with(folder)) continue;
        const auto file = resources().load<TextFile>(path);
        for (const auto& [key, text] : fromJson<Texts>(file->text, {}, path))
            texts.set(path.substr(folder.size()) + ".json: " + key, text);
    }
    return texts;
}

// `{name}` and `<tag>`, in any order.
std::vector<std::string> marksIn(const std::string& text) {
    std::vector<std::string> marks;
    for (std::size_t at = 0; (at = text.find_first_of("{<", at)) != text.npos;) {
        const std::size_t end = text.find(text[at] == '{' ? '}' : '>', at);
        // A bracket that is never closed is plain text, and ends the search.
        if (end == text.npos) break;
        marks.push_back(text.substr(at, end + 1 - at));
        at = end;
    }
    // A translation may change the order of words. Repeated marks stay in the list, so a lost
    // second one still shows.
    std::ranges::sort(marks);
    return marks;
}

TEST(LanguagesTest, EachHasAllTextsWithTheSamePlaceholdersAndTags) {
    Headless headless;
    const Texts english = textsOf("en");
    // An empty listing would let both loops below pass without a single comparison.
    ASSERT_GT(english.size(), 1000u);
    for (const LocManager::Language& language : LocManager::supportedLanguages()) {
        const std::string folder = "content/texts/" + std::string(language.code) + '/';
        const Texts texts = textsOf(std::string(language.code));
        for (const auto& [key, text] : english) {
            const std::string* const translated = texts.find(key);
            // A text may be empty only where the English one is empty too.
            if (!translated || translated->empty() != text.empty())
                ADD_FAILURE() << folder << key << " is missing";
            else
                EXPECT_EQ(marksIn(*translated), marksIn(text)) << folder << key;
        }
        for (const auto& [key, text] : texts)
            EXPECT_TRUE(english.contains(key)) << folder << key << " is unknown in English";
    }
}

}  // namespace
