// Reads the parameters of links that open the game.
#pragma once
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

class UrlHelper {
public:
    // "game://shop?item=7&item=8;new" gives item: "7,8" and new: "". Percent signs stay as they are.
    static OrderedMap<std::string, std::string> decodeQueryParameters(std::string_view uri);
};
