// Ids that nobody else makes.
#pragma once
#include <string>

std::string newGuid();  // 5f0c1c9e-7a52-4b0e-9d53-0a4d5c2f6b11
