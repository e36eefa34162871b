// What happens only once to the player who is logged in, kept among his settings.
#pragma once
#include <string>

bool hasOwnFlag(const std::string& flag);
// Adds the flag and saves. False when it was there already.
bool raiseOwnFlag(const std::string& flag);
