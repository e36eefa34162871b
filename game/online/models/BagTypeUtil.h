// The names of the kinds of cases.
#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/online/models/ModelEnums.h"

namespace BagTypeUtil {

std::string getBagTypeDisplayName(BagType bagType);
// Only the text's letters count, in either case. Where they name no kind, `bagType` becomes bronze.
bool tryGetBagType(std::string_view text, BagType& bagType);
const std::vector<std::pair<std::string, BagType>>& getAllBagTypes();

}  // namespace BagTypeUtil
