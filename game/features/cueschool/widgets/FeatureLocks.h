// What the menus say of features that the cue school hasn't opened yet.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"

std::string gamesUntilText(CueSchoolUnlock feature);
// Resolves when the player has closed the explanation.
Promise<> explainLock(CueSchoolUnlock feature);
