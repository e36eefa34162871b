// The numbers in a campaign id: "campaign-3-2-7" is level 3, sub-level 2, challenge 7.
#pragma once
#include <string_view>

namespace CampaignUtils {

constexpr char DELIMITER = '-';

// Counted from 0; -1 when there aren't so many.
int getNthDelimiterIndex(std::string_view id, int n);
// -1 for an empty id, or a field that is no number. Throws when the id has no such field.
int parseId(std::string_view id, int category);
inline int getLevel(std::string_view id) { return parseId(id, 1); }
inline int getSubLevel(std::string_view id) { return parseId(id, 2); }
inline int getChallenge(std::string_view id) { return parseId(id, 3); }

}  // namespace CampaignUtils
