// Files that are sent to many at once: each is held in memory once, and only while somebody is taking it.
#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/data/Files.h"

namespace server {

class SharedFiles {
public:
    // Null if it is missing.
    std::shared_ptr<const std::string> read(const std::string& path) {
        std::weak_ptr<const std::string>& known = held[path];
        if (const auto bytes = known.lock()) return bytes;
        auto text = readFileIfPresent(path);
        const auto bytes = text ? std::make_shared<const std::string>(std::move(*text)) : nullptr;
        known = bytes;
        return bytes;
    }

private:
    std::map<std::string, std::weak_ptr<const std::string>> held;
};

}  // namespace server
