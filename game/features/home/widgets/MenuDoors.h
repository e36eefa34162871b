// How the menus lead to features. A door whose view this build lacks tells the player so, and stays shut.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "engine/base/Box.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"

namespace MenuDoors {

bool exists(const std::string& path);
bool isOpenOrTell(const std::string& path);

// Each says whether the door opened.
bool toScreen(const std::string& path, Box data = {});
bool toModal(const std::string& path, Box data = {});
bool toHub(const std::string& path);  // a screen that begins a new history

std::string gamesUntilText(CueSchoolUnlock feature);
// Resolves when the player has closed the explanation.
Promise<> explainLock(CueSchoolUnlock feature);

}  // namespace MenuDoors
