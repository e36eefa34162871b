#pragma once
#include <string>

// Those of the key, or where there is no touch screen those of "<key>-mouse", if there are any.
std::string wordsForDevice(const std::string& key);
