#include "game/online/models/RecordHelpers.h"

#include "engine/base/PerRun.h"
#include "game/online/models/ImageCdn.h"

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
