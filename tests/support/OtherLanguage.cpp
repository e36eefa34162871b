/*
 * Swaps the words of live texts for those of another language and puts the old ones back on
 * destruction. The constructor looks a text up by its key and otherwise hands its English words to
 * a Dictionary, which knows whole phrases, patterns with placeholders, and pieces between
 * separators. What it replaces goes into `changed`, from which the destructor restores it.
 * Matching starts from English, so one object has to be gone before the next is made for another
 * language.
 */
#include "tests/support/OtherLanguage.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <map>
#include <optional>

#include "engine/base/OrderedMap.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Resources.h"
#include "engine/types/Json.h"

namespace {

using Words = std::map<std::string, std::string, std::less<>>;

// Joins the files of one language into one map. The file's path below the language's folder
// becomes the prefix of its keys: the key "title" in "texts/de/menu" is found as "menu.title". A
// language without files gives an empty map.
Words wordsOf(const std::string& language) {
    const std::string folder = "texts/" + language + '/';
    Words words;
    for (const std::string& path : resources().list<TextFile>()) {
        if (!path.starts_with(folder)) continue;
        const std::string section = path.substr(folder.size()) + '.';
        const auto file = resources().load<TextFile>(path);
        for (const auto& [key, text] : fromJson<OrderedMap<std::string, std::string>>(file->text))
            words[section + key] = text;
    }
    return words;
}

class Dictionary {
public:
    // Pairs the two languages by key. A key that the foreign files lack is left out, so its
    // English words stay as they are.
    explicit Dictionary(const std::string& language) : words(wordsOf(language)) {
        for (const auto& [key, english] : wordsOf("en")) {
            const auto foreign = words.find(key);
            if (foreign == words.end()) continue;
            if (english.find('{') != english.npos) patterns.emplace_back(english, foreign->second);
            // Several keys can share the same English words but differ in the other language; then
            // the longest in bytes wins, whatever the order of the keys.
            std::string& longest = phrases[english];  // the one that needs the most room
            if (longest.size() < foreign->second.size()) longest = foreign->second;
        }
    }

    // Tries the whole phrase first, then the pattern with the most letters outside its
    // placeholders, and last the pieces. The values of a pattern are translated too. That
    // recursion ends because a value is shorter than the text it was cut from.
    std::string translate(const std::string& english) const {
        if (const auto phrase = phrases.find(english); phrase != phrases.end()) return phrase->second;
        std::string best = english;
        // A pattern needs at least three fixed letters. Otherwise one like "{0}: {1}" would claim
        // nearly anything with a colon.
        std::size_t mostLetters = 2;
        for (const auto& [pattern, foreign] : patterns) {
            std::size_t letters = 0;
            const std::optional<Words> values = match(pattern, english, letters);
            if (!values || letters <= mostLetters) continue;
            mostLetters = letters;
            best = foreign;
            for (const auto& [name, value] : *values)
                for (std::size_t at = 0; (at = best.find(name, at)) != best.npos;) {
                    const std::string inner = translate(value);
                    best.replace(at, name.size(), inner);
                    // Going on behind the inserted value keeps a value that itself contains the
                    // placeholder from being replaced without end.
                    at += inner.size();
                }
        }
        return mostLetters > 2 ? best : translateParts(english);
    }

    const Words words;

private:
    // The values of the pattern's placeholders, and how many letters stand between them.
    static std::optional<Words> match(std::string_view pattern, std::string_view text, std::size_t& letters) {
        // Each round takes the fixed text before the next placeholder and finds it in what is
        // left; what lies before it is the value of the placeholder from the round before. "Level
        // {0} of {1}" against "Level 3 of 10" gives {0} = "3", {1} = "10" and 7 letters.
        Words values;
        std::string name;
        while (true) {
            const std::size_t open = pattern.find('{');
            const std::string_view plain = pattern.substr(0, open);
            // The last fixed piece is sought at the end, so that an earlier occurrence of the same
            // words doesn't cut the value short. With an empty last piece the value is the whole
            // rest.
            const std::size_t at = open == pattern.npos && !name.empty() && text.size() >= plain.size()
                                       ? text.size() - plain.size()
                                       : text.find(plain);
            // The text has to begin with the pattern's first piece, and a value can't be empty.
            // Two placeholders without anything between them therefore match nothing.
            if (at == text.npos || !text.substr(at).starts_with(plain) || (name.empty() ? at != 0 : at == 0)) return {};
            if (!name.empty()) values[name] = text.substr(0, at);
            for (const char c : plain) letters += std::isalpha(static_cast<unsigned char>(c)) != 0;
            text.remove_prefix(at + plain.size());
            if (open == pattern.npos) return text.empty() ? std::optional(values) : std::nullopt;
            const std::size_t close = pattern.find('}', open);
            if (close == pattern.npos) return {};
            name = pattern.substr(open, close + 1 - open);
            pattern.remove_prefix(close + 1);
        }
    }

    std::string translateParts(const std::string& english) const {
        // The order of the borders counts, not their place in the text: a text with a line break
        // and a comma is split at the line break first, and the comma's turn comes when the pieces
        // go through `translate` again.
        for (const std::string_view border : {"\n", " · ", ", ", "> ", ">"})
            if (const std::size_t at = english.find(border); at != english.npos) {
                const std::size_t rest = at + border.size();
                return translate(english.substr(0, at)) + std::string(border) + translate(english.substr(rest));
            }
        return english;
    }

    Words phrases;
    std::vector<std::pair<std::string, std::string>> patterns;
};

// The device's sheets escape all that they say.
std::string withoutIsolation(std::string text) {
    constexpr std::string_view start = "\u2068", end = "\u2069";
    // Unwraps only a text that is one isolated run as a whole. If the first end mark stands before
    // the end, or is missing, the text stays as it is.
    if (!text.starts_with(start) || text.find(end) != text.size() - end.size()) return text;
    return text.substr(start.size(), text.size() - start.size() - end.size());
}

}  // namespace

std::set<std::string> OtherLanguage::all() {
    constexpr std::string_view folder = "texts/";
    std::set<std::string> codes;
    // Two slashes mean a file inside a language's folder: "texts/de/menu" gives "de", while a file
    // directly in "texts/" gives nothing.
    for (const std::string& path : resources().list<TextFile>())
        if (path.starts_with(folder) && std::ranges::count(path, '/') > 1)
            codes.insert(path.substr(folder.size(), path.find('/', folder.size()) - folder.size()));
    return codes;
}

std::set<std::string> OtherLanguage::wanted() {
    const char* const code = std::getenv("PICTURE_LANGUAGE");
    if (!code) return {"en"};
    return code == std::string_view("all") ? all() : std::set<std::string>{code};
}

OtherLanguage::OtherLanguage(const std::string& code) {
    if (code == "en") return;
    // Kept until the program ends, so the files of a language are read once, however many pictures
    // are taken.
    static std::map<std::string, Dictionary> known;
    const Dictionary& dictionary = known.try_emplace(code, code).first->second;
    for (Text* const text : std::vector(Text::all())) {
        if (!text->isAlive() || !text->object().isActive() || text->isLiteral()) continue;
        // A known key gives the foreign words directly; texts without one are matched by what they
        // show.
        const auto keyed = dictionary.words.find(text->textKey());
        const std::string english = withoutIsolation(text->text());
        const std::string foreign = keyed != dictionary.words.end() ? keyed->second : dictionary.translate(english);
        if (foreign == english) continue;
        // Has to come before `setText`, as it saves the words and the key that are about to be
        // replaced. The words are saved with their isolation marks.
        changed.push_back({text, text->text(), text->textKey()});
        text->setText(foreign);
    }
}

OtherLanguage::~OtherLanguage() {
    for (const auto& [text, words, key] : changed) {
        if (!text) continue;
        // A text that had a key gets the key back and not just its words, so that it is again a
        // keyed text.
        if (key.empty())
            text->setText(words);
        else
            text->setTextKey(key);
    }
}
