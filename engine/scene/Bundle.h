// Files of the content that come apart from the program, packed into one. While a bundle is mounted, `Resources` finds
// its files before those of the content folder, so templates in it name each other as they always do.
//
// On disk: "CVB1", then one gzip stream, whose checksum tells damage. In it, for each file: its name below content/, a
// line break, its length in decimal digits, a line break, its bytes.
#pragma once
#include <map>
#include <unordered_map>

#include "engine/scene/Resources.h"

class Bundle {
public:
    using Files = std::map<std::string, std::string>;  // their bytes by their names

    static std::string pack(const Files& files);
    // None when the file is missing or damaged; afterwards it isn't needed. Works on any thread.
    static std::shared_ptr<Bundle> open(const std::string& file);
    // For as long as somebody holds it. What was loaded from it lives on with its own holders.
    static void mount(const std::shared_ptr<Bundle>& bundle);
    // In the bundle that was mounted last of those that have it. The key is the name in lower case, without the ending.
    static std::optional<ResourceFile> findMounted(const ResourceLoader& loader, const std::string& key);

private:
    struct Entry {
        std::string name;
        std::shared_ptr<const std::string> bytes;
    };
    void unpack(std::string_view packed);
    std::optional<ResourceFile> find(const ResourceLoader& loader, const std::string& key) const;

    std::string file;
    std::unordered_map<std::string, std::vector<Entry>> entries;  // by their keys
};
