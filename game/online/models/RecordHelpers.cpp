#include "game/online/models/RecordHelpers.h"

#include "engine/base/PerRun.h"
#include "engine/data/NumberText.h"
#include "engine/types/Json.h"
#include "game/core/collections/Collections.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/ImageCdn.h"

std::string recordText(const std::string& section, const std::string& key,
                       const std::vector<std::pair<std::string, std::string>>& replacements) {
    return LocManager::instance()->translate(section, key, replacements);
}

bool hasRecordText(const std::string& section, const std::string& key) {
    return LocManager::instance()->hasTranslation(section, key);
}

std::string textInLanguage(const std::string& text) {
    return LocManager::getStringFromJson(text);
}

std::string idBaseOf(const std::string& id) { return id.substr(0, id.find("_***_")); }

bool isBlank(std::string_view text) { return text.find_first_not_of(" \t\n\v\f\r") == text.npos; }

Color htmlColor(std::string_view text) { return parseColor(text).value_or(Color::clear()); }

namespace {
PerRun<std::string> imageBaseUrl;
}

void ImageCdn::setBaseUrl(std::string url) { *imageBaseUrl = std::move(url); }

std::string ImageCdn::urlOf(const std::string& path) {
    return path.empty() || path.starts_with("http") ? path : *imageBaseUrl + path;
}
