// Lists of texts, whose keys count from 1.
#pragma once
#include <string>
#include <vector>

#include "game/core/text/LocManager.h"

// The texts of "<keyStart>1", "<keyStart>2" and on, up to the first that is missing.
inline std::vector<std::string> localizedList(const std::string& keyStart) {
    std::vector<std::string> texts;
    for (int n = 1; LocManager::instance()->hasTranslation(keyStart + std::to_string(n)); ++n)
        texts.push_back(localized(keyStart + std::to_string(n)));
    return texts;
}
