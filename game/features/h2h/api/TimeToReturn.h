// How long a match still waits for the player who is cut off from it.
#pragma once
#include <string>

// The text, with that countdown as one more line while there is one.
std::string withTimeToReturn(std::string text);
