// The steps of the tutorial that point at a button of the menus, and end with a tap on it.
#pragma once

class TavButton;

bool isTutorialStepDue(const char* stepId);
// False when the player has that step behind him.
bool pointTutorialAt(TavButton& button, const char* stepId);
