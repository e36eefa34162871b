// The server's content with other words in some of its files.
#pragma once
#include <filesystem>

#include "engine/data/Files.h"
#include "server/core/ServerSettings.h"
#include "tests/support/RealServer.h"

// The copy has to lie one level below the scratch folder, since the folders linked here are
// siblings of the original content folder and must be siblings of `folder` too. `change()`
// replaces only the first place where the words occur. Words that don't occur make
// `std::string::replace` throw, so a test can't go on with unchanged content.
class ContentCopy : ScratchFolder {
public:
    ContentCopy() {
        const std::string original = server::standardSettings().contentFolder;
        std::filesystem::copy(original, folder, std::filesystem::copy_options::recursive);
        for (const char* content : {"art", "Images", "PoolTables"})
            std::filesystem::create_directory_symlink(original + "/../" + content, path + "/" + content);
    }

    void change(const std::string& file, const std::string& from, const std::string& to) const {
        const std::string changed = folder + "/" + file + ".json";
        std::string text = readFile(changed);
        writeFile(changed, text.replace(text.find(from), from.size(), to));
    }

    const std::string folder = path + "/server";  // for `ServerSettings::contentFolder`
};
