// For what a player types to find something: neither case nor accents count.
#pragma once
#include <string_view>

bool containsLoosely(std::string_view text, std::string_view wanted);
