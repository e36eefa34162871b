/*
 * Lists, reads and writes table layouts kept as JSON files in one folder, with the campaign
 * service as second source. Reading and writing both get their path from pathOf, so a bad name
 * throws before a file is touched. A read prefers the file and asks the service just when there is
 * none.
 */
#include "game/features/campaign/editor/LayoutFiles.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Folders.h"
#include "engine/types/Json.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/screens/CampaignWords.h"

std::string LayoutFiles::usualFolder() { return contentFolder() + "/server/layouts"; }

bool LayoutFiles::isValidName(const std::string& name) {
    constexpr std::size_t longest = 64;
    const auto isPlain = [](unsigned char c) {
        // The test against 128 comes first, so bytes of accented letters are refused whatever the
        // locale makes of isalnum.
        return c < 128 && (std::isalnum(c) || c == '_' || c == '-' || c == ' ');
    };
    return name.find_first_not_of(' ') != name.npos && name.size() <= longest && std::ranges::all_of(name, isPlain);
}

std::string LayoutFiles::pathOf(const std::string& name) const {
    if (!isValidName(name)) throw Exception("\"" + name + "\" is no name for a layout");
    return folder + "/" + name + ".json";
}

// The designer's own come first.
std::vector<std::string> LayoutFiles::names() const {
    std::set<std::string> own;
    // Given an error code, the iterator treats a missing folder as an empty one instead of
    // throwing.
    std::error_code noFolder;
    for (const auto& file : std::filesystem::directory_iterator(folder, noFolder))
        if (file.path().extension() == ".json" && isValidName(file.path().stem())) own.insert(file.path().stem());
    std::vector<std::string> all;
    for (const auto& challenge : campaignService().getCampaignChallenges()) {
        // A name in both sources stays in the campaign's part: files a and b with campaign layouts
        // b and c give a, b, c.
        own.erase(challenge->rules.ballGroupPrefab);
        all.push_back(challenge->rules.ballGroupPrefab);
    }
    all.insert(all.begin(), own.begin(), own.end());
    return all;
}

// Takes its strings by value, since the coroutine can outlive the arguments of read().
static Task<GameLayout> fetch(std::string name, std::string path) {
    std::optional<GameLayout> layout;
    if (const auto text = readFileIfPresent(path))
        layout = fromJson<GameLayout>(*text);
    else
        layout = co_await campaignService().getLayout(name);
    if (!layout || layout->mPoolBalls.empty() || layout->mPoolBalls.front().id != 0)
        throw Exception("There is no layout " + name + " that begins with a cue ball");
    co_return layout->setLayoutName(name);
}

Task<GameLayout> LayoutFiles::read(const std::string& name) const { return fetch(name, pathOf(name)); }
void LayoutFiles::write(const GameLayout& layout) const { writeFile(pathOf(layout.name), toJson(layout) + "\n"); }
