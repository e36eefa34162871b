/*
 * Turns the text of a family into its member files in two steps. membersOfFamily first reads all
 * lines and gathers the lists of values and the file patterns; then expand takes each pattern
 * through the lists and puts the rows into copies of its path and text. The result holds paths and
 * texts only; nothing is read from or written to disk here.
 */
#include "engine/scene/FileFamily.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <sstream>

#include "engine/base/Exception.h"

namespace {

using Words = std::vector<std::string>;

struct List {
    Words names;  // with their brackets
    std::vector<Words> rows;
};

Words wordsOf(const std::string& line) {
    std::istringstream words(line);
    return {std::istream_iterator<std::string>(words), {}};
}

// With `=`, each value becomes a row that repeats it for all names: `each a b = x y` gives the
// rows {x, x} and {y, y}. Without it, the rows stay empty until indented lines add them.
List readList(const Words& words) {
    List list;
    const auto values = std::ranges::find(words, "=");
    for (auto name = words.begin() + 1; name != values; ++name) list.names.push_back('<' + *name + '>');
    if (values != words.end())
        for (auto value = values + 1; value != words.end(); ++value) list.rows.emplace_back(list.names.size(), *value);
    return list;
}

void fillIn(std::string& text, const Words& names, const Words& row) {
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string value = row[i] == "-" ? "" : row[i];
        // Going on behind the inserted value keeps the search from looping forever when a value
        // contains its own placeholder.
        for (std::size_t at = 0; (at = text.find(names[i], at)) != text.npos; at += value.size())
            text.replace(at, names[i].size(), value);
    }
}

void expand(const FamilyMember& pattern, std::span<const List> lists, std::vector<FamilyMember>& members) {
    if (lists.empty()) return members.push_back(pattern);
    const List& list = lists.front();
    const auto isInPath = [&](const std::string& name) { return pattern.path.find(name) != name.npos; };
    // A list that the path doesn't name is passed over, as its rows would only give several
    // members with the same path.
    if (std::ranges::none_of(list.names, isInPath)) return expand(pattern, lists.subspan(1), members);
    for (const Words& row : list.rows) {
        FamilyMember member = pattern;
        fillIn(member.path, list.names, row);
        fillIn(member.text, list.names, row);
        expand(member, lists.subspan(1), members);
    }
}

}  // namespace

std::vector<FamilyMember> membersOfFamily(std::string_view text, const std::string& file) {
    std::vector<List> lists;
    std::vector<FamilyMember> patterns;
    bool isInFile = false;
    std::istringstream lines{std::string(text)};
    int number = 0;
    const auto mistake = [&](const char* what) { return Exception(file + ':' + std::to_string(number) + ": " + what); };
    for (std::string line; ++number, std::getline(lines, line);) {
        if (line.find_first_not_of(' ') == line.npos || line.starts_with('#')) continue;
        if (line.starts_with("  ") && isInFile) {
            patterns.back().text += line.substr(2) + '\n';
            continue;
        }
        const Words words = wordsOf(line);
        isInFile = line.starts_with("file ") && words.size() == 2;
        if (isInFile)
            patterns.push_back({words[1], ""});
        else if (line.starts_with("each "))
            lists.push_back(readList(words));
        else if (line.starts_with(' ') && !lists.empty())
            lists.back().rows.push_back(words);
        else
            throw mistake("expected `each NAMES` or `file PATH`");
        if (!isInFile && !lists.back().rows.empty() && lists.back().rows.back().size() != lists.back().names.size())
            throw mistake("a row needs one value for each name of its list");
    }
    std::vector<FamilyMember> members;
    // Expanded only after the last line, so a list also counts for a `file` line above it.
    for (const FamilyMember& pattern : patterns) expand(pattern, lists, members);
    return members;
}
