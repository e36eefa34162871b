// Lists of texts, whose keys count from 1.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "game/core/text/LocManager.h"

// The texts of "<keyStart>1", "<keyStart>2" and on, up to the first that is missing.
inline std::vector<std::string> localizedList(const std::string& keyStart) {
    std::vector<std::string> texts;
    for (int n = 1; LocManager::instance()->hasTranslation(keyStart + std::to_string(n)); ++n)
        texts.push_back(localized(keyStart + std::to_string(n)));
    return texts;
}

// A text, or one of the other ways to say it: "<key>-or-1", "<key>-or-2" and on.
inline std::string localizedInAnyWords(const std::string& key) {
    std::vector<std::string> wordings = localizedList(key + "-or-");
    wordings.push_back(localized(key));
    return wordings[sharedRandom().range(0, static_cast<int>(wordings.size()))];
}
