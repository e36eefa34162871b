// Under `./check --texts FILE` every screen that would leave a picture is looked through in all languages instead, and a
// line is appended for each text that is wider than its place, sticks out of the window or covers its neighbour.
#pragma once
#include <string_view>

namespace TextFit {

bool isWanted();
void inspect(std::string_view screen);

}  // namespace TextFit
