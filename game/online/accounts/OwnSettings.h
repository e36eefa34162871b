// Changing the settings of the player who is logged in. Nobody waits for the server to have them.
#pragma once
#include <string>

#include "game/online/models/ClientSettings.h"

ClientSettings& ownSettings();
void saveOwnSettings();
// Adds the flag and saves. False when it was there already.
bool raiseOwnFlag(const std::string& flag);
